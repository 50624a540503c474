// Checks what the page does around the game: tools/web/boot.js and src/engine/web/page.js.
const { deepEqual, equal, notEqual, ok } = require('assert');

// Opens the page without the game: it downloads its files, but its program never starts.
const openShell = (web, { before = [], ...options } = {}) =>
  web.open('page', { ...options, starts: false, before: [() => (WebAssembly.compileStreaming = () => new Promise(() => {})), ...before] });
const hasLock = tab => tab.page.waitForFunction(() => boot.disk);

// Opens the page for a new player, and waits for the game's first question. Its button is at this place.
const button = [422, 283];
const isGreen = ([red, green, blue]) => green > red + 50 && green > blue + 50;
const seeQuestion = async tab => {
  while (!isGreen(await tab.draw(1, 0.42, 0.27)));
  await tab.draw(40); // the question reacts only when it has its full size
};
const openQuestion = async (web, options) => {
  const tab = await web.open('page', options);
  await seeQuestion(tab);
  return tab;
};
const isClosed = () => logged.some(line => line.includes('popupClose'));

// In Safari, a window opens only during a tap, or in a frame that was requested during one.
function trustAsSafari() {
  const { open, requestAnimationFrame } = window;
  let isTrusted = false;
  window.open = (...address) => isTrusted && open(...address);
  window.requestAnimationFrame = turn => {
    const isTapped = isTrusted;
    return requestAnimationFrame(time => {
      isTrusted = isTapped;
      turn(time);
      isTrusted = false;
    });
  };
  const tapped = () => {
    isTrusted = true;
    setTimeout(() => (isTrusted = false));
  };
  addEventListener('touchend', tapped, true);
  // Safari sends "mouseleave" before "mouseup", even to an element that has captured the pointer.
  addEventListener('mouseup', event => $('canvas').dispatchEvent(new MouseEvent('mouseleave', event)), true);
}

module.exports = {
  async 'a browser that is too old shows a message, also on a phone held upright'(web) {
    // Simulates two old browsers. In the first one, the page's script fails at its start, because `memo` is declared twice. The second one
    // can't decompress files.
    for (const age of ['let memo', 'delete window.DecompressionStream']) {
      const { page } = await web.open('page', { before: [age], size: { width: 390, height: 844 }, starts: false }),
        seen = await page.$eval('#tell', tell => {
          const { x, y, width, height } = tell.getBoundingClientRect();
          return document.elementFromPoint(x + width / 2, y + height / 2) == tell && tell.textContent;
        });
      ok(seen && seen.includes('Cloverbay'), `${age}: ${seen}`);
    }
  },
  async 'the page shows a message if a phone has too little memory for the program'(web) {
    const fail = () => (WebAssembly.instantiate = () => Promise.reject(RangeError('no memory'))),
      { page } = await web.open('page', { before: [fail], starts: false });
    await page.waitForFunction(() => boot.failed);
  },
  async 'the server replies with 404 to an invalid address, and goes on'(web) {
    const address = await web.serve('page'),
      replies = [await fetch(address + '%'), await fetch(address)];
    deepEqual(
      replies.map(reply => reply.status),
      [404, 200],
    );
  },
  async 'a link may contain a name and a password'(web) {
    const address = await web.serve('page'),
      { page } = await openShell(web, { address: address.replace('//', '//friend:password@') });
    await page.waitForFunction(() => boot.here.size); // fetch() refuses an address with a password
  },
  async 'a second tab asks which of the two should play, and if the player chooses it, the first one stops'(web) {
    const first = await openShell(web);
    await hasLock(first);
    const isOld = () => delete AbortSignal.timeout, // Chromium before version 103 doesn't have this function
      second = await openShell(web, { before: [isOld] });
    await second.page.waitForFunction(() => !$('act').hidden);
    ok(await second.page.evaluate(() => $('tell').textContent == say('otherTab')));
    await second.page.click('#act');
    await hasLock(second);
    await first.page.waitForFunction(() => boot.failed, { polling: 100 }); // a tab behind another one gets no frames
  },
  async "a browser that forbids storage doesn't claim that another tab is playing"(web) {
    const forbid = () => (LockManager.prototype.request = () => Promise.reject(new DOMException('', 'SecurityError')));
    await hasLock(await openShell(web, { before: [forbid] }));
  },
  async 'players are warned that saves may be lost, but not if a game server has them; each kind of browser gets its own message'(web) {
    const tab = await openShell(web);
    await hasLock(tab);
    const seen = await tab.page.evaluate(async () => {
      const seen = [];
      boot.hear('synced', true);
      await boot.hear('rest');
      seen.push($('note').hidden);
      await boot.askToKeep(); // Chromium keeps the saves
      seen.push($('note').hidden);
      boot.hasAsked = false;
      window.mozInnerScreenX = 0; // as in Firefox
      navigator.storage.persist = async () => seen.push('asks');
      await boot.askToKeep();
      seen.push($('note').firstChild.textContent == say('mayClear'));
      $('note').lastChild.click();
      navigator.storage.getDirectory = () => Promise.reject(new DOMException('', 'SecurityError'));
      await boot.tellOfForgetting();
      seen.push($('note').firstChild.textContent == say('keepsNothing'));
      boot.disk.isKept = false;
      await boot.tellOfForgetting();
      seen.push($('note').firstChild.textContent == say('noCookies'));
      return seen;
    });
    deepEqual(seen, [true, true, true, 'asks', true, true]);
  },
  async 'if a phone held sideways is turned over, the game learns that its notch is now at the other side'(web) {
    const { page, wire } = await web.open('page');
    await page.evaluate(() => {
      const { inset } = Module.page;
      Module.page.inset = side => (window['notch' + side] = inset(side));
    });
    for (const left of [47, 0]) {
      await wire.send('Emulation.setSafeAreaInsetsOverride', { insets: { left, right: 47 - left } });
      await page.waitForFunction(left => window.notchLeft == left * devicePixelRatio, {}, left);
    }
  },
  async 'in Russian, the page shows the Russian logo'(web) {
    const { page } = await openShell(web);
    await page.waitForFunction(() => getComputedStyle($('wait').firstElementChild).backgroundImage != 'none');
    const [russian, english] = await page.evaluate(() =>
      ['ru', 'en'].map(language => {
        boot.hear('language', language);
        return getComputedStyle($('wait').firstElementChild).backgroundPosition;
      }),
    );
    notEqual(russian, english);
  },
  async 'on an upright phone, the page shows the logo as wide as the game does'(web) {
    const { page } = await openShell(web, { size: { width: 390, height: 844 } });
    equal(await page.$eval('h1', logo => logo.offsetWidth), 351);
  },

  async 'the first question has its button even if the connection breaks before the levels have arrived'(web) {
    const tab = await web.open('page', { starts: false, address: 'about:blank' });
    await tab.wire.send('Network.setBlockedURLs', { urls: ['*/levels-*'] });
    await tab.page.goto(await web.serve('page'));
    await tab.page.waitForFunction(() => $('wait').hidden);
    await seeQuestion(tab);
    equal(await tab.page.evaluate(() => boot.hasLevels), false);
    await tab.wire.send('Network.setBlockedURLs', { urls: [] });
    await tab.page.waitForFunction(() => boot.hasLevels);
  },
  async 'a tap opens the terms of use, also in Safari'(web) {
    const tab = await openQuestion(web, { before: [trustAsSafari] }),
      opens = new Promise(done => tab.page.once('popup', done));
    await tab.page.touchscreen.tap(420, 160);
    await opens;
  },
  async 'a mouse click presses a button, also in Safari, but a touch that the system cancels does not'(web) {
    const tab = await openQuestion(web, { before: [trustAsSafari] });
    await tab.touch('touchStart', ...button);
    await tab.draw(2);
    await tab.touch('touchCancel');
    await tab.draw(40);
    equal(await tab.page.evaluate(isClosed), false);
    for (const [i, button] of ['left', 'right'].entries()) {
      await tab.wire.send('Input.dispatchMouseEvent', { type: 'mousePressed', x: 10, y: 10, button, buttons: i + 1, clickCount: 1 });
      // Simulates a button that is released while another tab is in front: the game's page gets no event.
      await (await tab.page.browserContext().newPage()).close();
      await tab.page.bringToFront();
      await tab.draw(2); // on a busy machine, the page learns late that the tabs have changed
    }
    await tab.page.mouse.click(...button, { delay: 200 });
    await tab.page.waitForFunction(isClosed);
  },
  async 'the mouse pointer is a hand over a button'(web) {
    const tab = await openQuestion(web);
    for (const [place, cursor] of [
      [button, 'pointer'],
      [[10, 10], 'default'],
    ]) {
      await tab.page.mouse.move(...place);
      await tab.page.waitForFunction(cursor => $('canvas').style.cursor == cursor, {}, cursor);
    }
  },
  async 'lifting a pen can start full screen, although its events are those of a mouse'(web) {
    const tab = await web.open('page'),
      pen = { x: 10, y: 10, button: 'left', clickCount: 1, pointerType: 'pen' };
    await tab.wire.send('Input.dispatchMouseEvent', { type: 'mousePressed', buttons: 1, ...pen });
    await tab.page.evaluate(() => Module.page.asFingerGoes(() => (window.isPenHeard = true)));
    await tab.wire.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...pen });
    ok(await tab.page.evaluate(() => window.isPenHeard));
  },
  async "the game takes neither the browser's own shortcuts nor clicks on the page's buttons"(web) {
    const { page } = await web.open('page'),
      taken = await page.evaluate(() => {
        const keys = [
          { key: 'F5' },
          { key: 'r', ctrlKey: true },
          { key: '+', ctrlKey: true },
          { key: 'ArrowLeft', altKey: true },
          { key: 'ArrowLeft' },
          { key: 'ы', code: 'KeyS', keyCode: 83, ctrlKey: true }, // Ctrl+S on a Russian keyboard
          { key: 'S', code: 'KeyS', keyCode: 83, ctrlKey: true }, // Ctrl+S with Caps Lock on
        ];
        const press = key => new KeyboardEvent('keydown', { code: key.key, bubbles: true, cancelable: true, ...key });
        return keys.filter(key => !$('canvas').dispatchEvent(press(key))).map(({ key }) => key);
      });
    deepEqual(taken, ['ArrowLeft', 'ы', 'S']);
    await page.evaluate(() => boot.note('A note', 'OK'));
    await (await page.$('#note button')).click();
    ok(await page.evaluate(() => $('note').hidden));
  },

  async 'after WebGL has lost its context, the game is drawn again and takes touches, and no file is downloaded again'(web) {
    const tab = await openQuestion(web);
    await tab.page.evaluate(async () => {
      const card = $('canvas').getContext('webgl').getExtension('WEBGL_lose_context'),
        here = new Set(boot.here),
        { fetch } = window;
      window.again = [];
      window.fetch = (name, how) => {
        if (here.has(name)) again.push(name);
        return fetch(name, how);
      };
      card.loseContext();
      await new Promise(done => setTimeout(done, 500));
      card.restoreContext();
    });
    await seeQuestion(tab);
    await tab.page.touchscreen.tap(...button);
    await tab.page.waitForFunction(isClosed);
    deepEqual(await tab.page.evaluate(() => again), []);
  },
  async 'enlarged on a high-density screen, the game shows a blue sky until the larger pictures have arrived'(web) {
    const tab = await web.open('page');
    await tab.page.evaluate(() => (Module.page.hasPicture = () => false)); // simulates pictures that never arrive
    await tab.page.setViewport({ ...tab.page.viewport(), width: 1470, height: 956, deviceScaleFactor: 2 });
    const isResized = () => $('canvas').width > 2000;
    await tab.page.waitForFunction(isResized);
    const sky = await tab.draw(2, 1, 1);
    ok(sky[2] > Math.max(100, sky[0]), `the colour is ${sky}`);
  },
  async 'after the page has changed its size, the very next frame is drawn, because the browser has cleared the canvas'(web) {
    const { page } = await web.open('page'),
      isDrawn = await page.evaluate(
        () =>
          new Promise(done => {
            const later = performance.now() + 1000;
            performance.now = () => later; // time stands still, so after one more frame, the game would skip all others to save battery
            Module.page.endTurn = () => {
              Module.page.endTurn = () => done(true);
              dispatchEvent(new Event('resize'));
              let frames = 10;
              const count = () => (--frames ? requestAnimationFrame(count) : done(false));
              count();
            };
          }),
      );
    ok(isDrawn);
  },
  async 'a phone that lies on the table with a popup open gets only every second frame'(web) {
    const { page } = await web.open('page'),
      counts = await page.evaluate(async () => {
        const { endTurn } = Module.page,
          counts = [];
        let time = performance.now(),
          turns = 0,
          requests = [];
        // Neither the browser's frames nor the clock go on by themselves, so it doesn't matter how fast or busy the machine is.
        performance.now = () => time;
        window.requestAnimationFrame = turn => requests.push(turn);
        while (!requests.length) await new Promise(done => setTimeout(done, 10));
        Module.page.endTurn = function () {
          ++turns;
          endTurn.call(this);
        };
        for (const untouched of [1000, 16000]) {
          time += untouched;
          turns = 0;
          for (let frames = 0; frames < 20; ++frames) {
            for (const turn of requests.splice(0)) turn(time);
            time += 1000 / 60;
          }
          counts.push(turns);
        }
        return counts;
      });
    deepEqual(counts, [20, 10]);
  },
  async "the game fills the page even if its size isn't a whole number of pixels"(web) {
    const tab = await web.open('page', { size: { width: 1001, height: 577, deviceScaleFactor: 1.25 } }),
      corner = await tab.draw(1, 1, 1);
    ok(Math.max(...corner) > 0, `the corner's colour is ${corner}`);
  },

  async 'the browser stores files with their time, and of the live events only the list'(web) {
    const { page } = await web.open('page'),
      [time, stored] = await page.evaluate(() => {
        Module.page.keep('/kept', { files: new Map([['old', 'some']]), timeOf: () => 1e12 }, () => true);
        FS.mkdirTree('/player/BundleEventCache');
        for (const name of ['events.json', 'pictures']) FS.writeFile('/player/BundleEventCache/' + name, 'some');
        return [FS.stat('/kept/old').mtime.getTime(), Object.keys(localStorage).filter(key => key.includes('BundleEventCache'))];
      });
    equal(time, 1e12);
    deepEqual(stored, ['cloverbay/BundleEventCache/events.json']);
  },

  async "only the program's own errors stop the game, and a script of the page's owner receives them with their stack"(web) {
    const { page } = await web.open('page'),
      [stops, log] = await page.evaluate(async () => {
        const stops = [];
        boot.stopped = text => stops.push(text);
        // Simulates two browsers. If an app shows the page, Safari reports the app's errors as if they came from the page's address.
        // Firefox reports the game's own errors without an address.
        dispatchEvent(new ErrorEvent('error', { filename: location.href, message: "the app's", error: Error() }));
        Object.defineProperty(ErrorEvent.prototype, 'filename', { value: '' });
        // Simulates a faulty listener of the page's owner: this function throws, because it expects files, not an event.
        addEventListener('cloverbay', Module.page.add);
        Module.page.endTurn = () => {
          boot.hear('log', '');
          throw Error("the game's");
        };
        while (!String(stops).includes("game's")) await new Promise(done => setTimeout(done, 100));
        return [stops, logged.filter(line => line.startsWith('ERROR'))];
      });
    deepEqual(stops, ["Uncaught Error: the game's"]);
    ok(/the game's\n[^]*wasm-function/.test(log), `the log contains ${log}`);
  },
  async 'the terms of use replace the game only in browsers that never open a second window'(web) {
    const { page } = await web.open('page', { before: [trustAsSafari] }),
      goes = page.waitForNavigation();
    await page.evaluate(() => {
      Module.page.grant = null; // ends the 60 frames after a tap in which new windows are allowed
      opensWindows = false;
      window.open('legal/terms.en.html'); // refused, because there was no tap
      opensWindows = true;
      window.open('legal/privacy.en.html');
    });
    const address = (await goes).url();
    ok(address.endsWith('terms.en.html'), address);
  },
};
