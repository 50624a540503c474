// node check.js MODULES BUILD WAYS MAKE…
// Plays the page in Chromium like a person with a phone, and checks that the replays end as on the desktop.
// MODULES  the folder of the npm packages
// BUILD    the folder of the web build
// WAYS     names of playthroughs in tests/scenarios, such as "shop tour"; if not empty, only these are played, and pictures are
//          saved in shots/web
// MAKE…    the command that makes the files of the page, for tools/web/serve.js
const [, , modules, build, ways, ...make] = process.argv;
// The limit for the start is high, because test machines can be busy or small, and have no GPU.
const limits = { startBytes: 4e6, fileBytes: 4e5, startSeconds: 60 };
module.paths.push(modules);
const puppeteer = require('puppeteer-core'),
  fs = require('fs'),
  os = require('os'),
  path = require('path'),
  { execFile, execFileSync, spawn } = require('child_process'),
  checkDisk = require('./disk.js');
const root = path.join(__dirname, '..', '..'),
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cloverbay-web-')),
  shots = path.join(root, 'shots', 'web');
let failed = 0;
const check = (isTrue, text) => {
  console.log((isTrue ? 'ok      ' : 'FAILED  ') + text);
  failed += !isTrue;
};
const soon = ms => new Promise(done => setTimeout(done, ms));
const patience = 120000; // ms for anything that must happen, however busy or small the machine is

async function checkReplays() {
  const files = ['level', 'moves'].map(name => path.join(folder, name));
  for (const file of fs.readdirSync(path.join(root, 'content/replays'))) {
    const [level, rest] = fs.readFileSync(path.join(root, 'content/replays', file), 'utf8').split('\nplay\n'),
      at = rest.lastIndexOf('\nhash ');
    fs.writeFileSync(files[0], level + '\n');
    fs.writeFileSync(files[1], rest.slice(0, at + 1));
    const played = await new Promise(done =>
      execFile('node', [path.join(build, 'bin/board.js'), 'play', ...files, '--seed', '1'], (error, said) => done(said)),
    );
    check(played.endsWith(rest.slice(at + 1)), file);
  }
}

// Opens a tab that records errors and downloaded files, and carries out the touches of the scripted player in the page (PageHand.cpp).
async function openTab(window, address, way) {
  const page = await window.newPage(),
    wire = await page.createCDPSession(),
    tab = { page, wire, errors: [], fetched: [] };
  page.setDefaultTimeout(patience);
  const isTool = ['console', 'designer'].includes(way), // tools need a large window
    size = isTool ? { width: 1920, height: 1080 } : { width: 844, height: 390 };
  await page.setViewport({ ...size, deviceScaleFactor: 1, hasTouch: true, isMobile: true });
  page
    .on('console', message => {
      // the servers of some playthroughs are at port 9, where nothing answers
      if (message.type() == 'error' && !message.text().includes('127.0.0.1:9/')) tab.errors.push(message.text());
    })
    .on('pageerror', error => tab.errors.push(String(error)))
    .on('popup', other => other.close()); // a link has opened it; the game would get no frames while another window covers its own
  await wire.send('Network.enable');
  await wire.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 40,
    downloadThroughput: 20e6 / 8,
    uploadThroughput: 5e6 / 8,
  });
  const addresses = {};
  wire.on('Network.responseReceived', event => (addresses[event.requestId] = event.response.url));
  wire.on('Network.loadingFinished', event => {
    // files from the browser's own cache have no length
    if (event.encodedDataLength > 2000 && addresses[event.requestId] != address) tab.fetched.push(addresses[event.requestId]);
  });
  let picture = 0;
  await page.exposeFunction('touchPage', async (type, x, y) => {
    if (!tab.hasMouse) return wire.send('Input.dispatchTouchEvent', { type, touchPoints: type == 'touchEnd' ? [] : [{ x, y }] });
    if (type != 'touchEnd') await page.mouse.move(x, y);
    if (type != 'touchMove') await page.mouse[type == 'touchEnd' ? 'up' : 'down']();
  });
  await page.exposeFunction('showPage', moment => {
    const name = `${way}-${String(++picture).padStart(2, 0)}-${moment.replaceAll(/\W+/g, '-')}.png`;
    return ways && page.screenshot({ path: path.join(shots, name) });
  });
  await page.evaluateOnNewDocument(() => {
    window.heard = { loudest: 0, seconds: 0, latest: 0 }; // latest: the longest delay of a sound that began while others were playing
    const start = AudioBufferSourceNode.prototype.start;
    AudioBufferSourceNode.prototype.start = function (at, skipped) {
      const samples = this.buffer.getChannelData(0);
      heard.loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), heard.loudest);
      if (at < heard.seconds - 0.001) heard.latest = Math.max(heard.latest, at - this.context.currentTime);
      heard.seconds = Math.max(heard.seconds, at + this.buffer.duration - skipped);
      start.call(this, at, skipped);
    };
    const plain = WebAssembly.instantiate;
    WebAssembly.instantiate = (module, imports) => {
      for (const group of Object.values(imports))
        for (const name in group)
          if (['WaitForFrame', 'TouchPage', 'ShowPage'].includes(group[name].name)) group[name] = new WebAssembly.Suspending(group[name]);
      return plain(module, imports);
    };
  });
  tab.start = async () => {
    await page.goto(address);
    await page.waitForFunction(() => boot.failed || ($('wait').hidden && boot.hasLevels));
  };
  tab.play = name =>
    page.evaluate(async name => {
      // Before its first call, _PlayInPage is a JavaScript placeholder, which WebAssembly.promising doesn't accept.
      Module._PlayInPage(0);
      return UTF8ToString(await WebAssembly.promising(Module._PlayInPage)(stringToNewUTF8(name)));
    }, name);
  tab.check = name => {
    const twice = tab.fetched.filter((file, i) => tab.fetched.indexOf(file) < i),
      faults = [...tab.errors, ...twice.map(file => `twice: ${file}`)];
    check(!faults.length, `${name}: no errors, and no file is downloaded twice ${faults.slice(0, 5).join('\n')}`);
  };
  return tab;
}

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

async function openPage(window, address) {
  const old = await window.newPage();
  old.setDefaultTimeout(patience);
  await old.setViewport({ width: 390, height: 844, hasTouch: true, isMobile: true });
  // Simulates two old browsers. In the first one, the page's script fails at its start, because `memo` is declared twice. The
  // second one can't decompress files.
  for (const age of ['let memo', 'delete window.DecompressionStream']) {
    const { identifier } = await old.evaluateOnNewDocument(age);
    await old.goto(address);
    const seen = await old.$eval('#tell', tell => {
      const { x, y, width, height } = tell.getBoundingClientRect();
      return document.elementFromPoint(x + width / 2, y + height / 2) == tell && tell.textContent;
    });
    check(seen && seen.includes('Cloverbay'), `a browser that is too old shows a message, also on a phone held upright: ${age}`);
    await old.removeScriptToEvaluateOnNewDocument(identifier);
  }
  await old.close();

  const tab = await openTab(window, address);
  await tab.page.evaluateOnNewDocument(trustAsSafari);
  await tab.page.evaluateOnNewDocument(() => {
    NavigatorUAData.prototype.getHighEntropyValues = async () => (window.isMachineAsked = true);
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (...how) {
      window.cardAskedAt ??= performance.now();
      return getContext.apply(this, how);
    };
  });
  check((await fetch(address + '%')).status == 404, 'the server replies with 404 to an invalid address, and goes on');
  await tab.start();
  const [seconds, files] = await tab.page.evaluate(() => {
    const { startTime } = performance.getEntriesByName('shown')[0],
      files = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return [startTime / 1000, files.filter(file => file.startTime < startTime).map(file => file.toJSON())];
  });
  const bytes = files.reduce((sum, file) => sum + file.transferSize, 0),
    [slowest] = files.filter(file => !file.name.startsWith('blob:')).sort((a, b) => b.duration - a.duration),
    said = `the start screen appears soon enough: after ${seconds.toFixed(1)} s and ${(bytes / 1e6).toFixed(1)} MB`;
  check(
    seconds < limits.startSeconds && bytes < limits.startBytes,
    `${said}; the slowest file took ${(slowest.duration / 1000).toFixed(1)} s: ${slowest.name}`,
  );
  const longest = Math.max(...files.map(file => file.transferSize));
  check(longest < limits.fileBytes, `every file is small enough for a weak connection: at most ${longest / 1000} KB`);
  const cardAskedAt = await tab.page.evaluate(() => cardAskedAt),
    isUnderWay = files.some(file => file.name.includes('/cloverbay-') && file.startTime < cardAskedAt);
  check(isUnderWay, 'the download of the program starts before WebGL is initialised, which may take long');
  const isLoading = (file, other) => file.startTime >= other.startTime && file.startTime < other.startTime + other.duration,
    atOnce = files.filter(file => files.some(other => other != file && other.name == file.name && isLoading(file, other)));
  check(
    !atOnce.length,
    `until the start screen, no file is requested again while it is being downloaded: ${atOnce.map(file => file.name)}`,
  );
  tab.check('the start');
  const names = files.map(file => file.name).filter(name => /\.\w+$/.test(name)),
    types = execFileSync(make[0], ['-m', 'mimetypes', ...names], { encoding: 'utf8' }),
    unknown = types.split('\n').filter(type => type.includes("don't know"));
  check(!unknown.length, `web servers know the type of every file by its ending: ${unknown}`);
  check(
    !(await tab.page.evaluate(() => window.isMachineAsked)),
    "without a server for reports, the game doesn't ask the browser about the device",
  );
  return tab;
}

async function usePage(tab, address) {
  let isOpen = false;
  tab.page.once('popup', () => (isOpen = true));
  for (let taps = 0; !isOpen && taps < 20; ++taps) {
    await tab.page.touchscreen.tap(420, 160); // repeated, because the game's popup may open later
    await soon(1000);
  }
  check(isOpen, 'a tap opens the terms of use, also in Safari');
  await tab.page.bringToFront();
  const closes = tab.page.evaluate(
    () => new Promise(done => addEventListener('cloverbay', ({ detail }) => /popupClose/.test(detail.data) && done(true))),
  );
  await tab.wire.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 422, y: 283 }] });
  await soon(500);
  await tab.wire.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  check(!(await Promise.race([closes, soon(5000)])), 'a touch that the system cancels presses no button');
  for (const [i, button] of ['left', 'right'].entries()) {
    await tab.wire.send('Input.dispatchMouseEvent', { type: 'mousePressed', x: 10, y: 10, button, buttons: i + 1, clickCount: 1 });
    // Simulates a button that is released while another tab is in front: the game's page gets no event.
    await (await tab.page.browserContext().newPage()).close();
    await tab.page.bringToFront();
  }
  await tab.page.mouse.click(422, 283, { delay: 200 });
  check(await Promise.race([closes, soon(patience)]), 'a mouse click presses a button, also in Safari');
  const pen = { x: 10, y: 10, button: 'left', clickCount: 1, pointerType: 'pen' };
  await tab.wire.send('Input.dispatchMouseEvent', { type: 'mousePressed', buttons: 1, ...pen });
  await tab.page.evaluate(() => Module.page.asFingerGoes(() => (window.isPenHeard = true)));
  await tab.wire.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...pen });
  check(await tab.page.evaluate(() => window.isPenHeard), 'lifting a pen can start full screen, although its events are those of a mouse');
  for (const part of [checkLine, checkStore, checkScreen, checkBrowser]) await part(tab.page);

  await tab.page.evaluateOnNewDocument(() => (WebAssembly.instantiate = () => Promise.reject(RangeError('no memory'))));
  await tab.page.goto(address);
  const isTold = tab.page.waitForFunction(() => boot.failed).catch(() => {});
  check(await isTold, 'the page shows a message if a phone has too little memory for the program');
  await tab.page.close();
}

// Returns the colour at a place of the page. x and y are fractions of the page's size, from the lower left corner. The colour can be read
// only before the browser takes over the drawn frame.
const colourAt = (page, x, y) =>
  page.evaluate(
    (x, y) =>
      new Promise(done => {
        const { endTurn } = Module.page;
        Module.page.endTurn = () => {
          Module.page.endTurn = endTurn;
          const card = $('canvas').getContext('webgl'),
            colour = new Uint8Array(4),
            at = (part, size) => Math.min(Math.floor(part * size), size - 1);
          card.readPixels(at(x, card.drawingBufferWidth), at(y, card.drawingBufferHeight), 1, 1, card.RGBA, card.UNSIGNED_BYTE, colour);
          done([...colour.slice(0, 3)]);
          endTurn.call(Module.page);
        };
      }),
    x,
    y,
  );

async function checkLine(page) {
  const late = path.join(build, 'page', 'late.txt');
  const comes = page.evaluate(() => boot.insist('late.txt', 'auto', reply => reply.text()));
  await soon(300);
  fs.writeFileSync(late, 'here');
  check((await Promise.race([comes, soon(10000)])) == 'here', 'a file that was missing for a moment is requested again');
  fs.rmSync(late);
  const offered = await page.evaluate(async () => {
    const { fetch } = window,
      { note } = boot,
      offered = [];
    const hosts = {
      'a new page': () => new Response('new'),
      'a proxy that keeps the old page for this link': name => new Response(new Request(name).url == location.href ? FILES.release : 'new'),
      'a folder that is empty for a moment': () => new Response('not found', { status: 404 }),
    };
    history.replaceState(null, '', '?from=mail');
    for (const host in hosts) {
      boot.note = () => offered.push(host);
      window.fetch = async name => hosts[host](name);
      const asks = boot.askForRelease();
      window.fetch = fetch; // restored immediately, because the page is also loading other files
      await asks;
    }
    boot.note = note;
    return String(offered);
  });
  check(offered == 'a new page', `the page offers to reload only if there is a new release: ${offered}`);
  const steps = page.evaluate(async () => {
    const steps = [];
    boot.askForRelease = () => steps.push('asks');
    await boot.insist('index.html', 'auto', () => {
      if (steps.push('takes') == 1) throw Error('no good');
    });
    return String(steps);
  });
  const answer = await Promise.race([steps, soon(10000)]);
  check(
    answer == 'takes,asks,takes',
    `an HTML reply means a missing file, and maybe a new release, only if its content is damaged: ${answer}`,
  );

  const [longest, seconds] = await page.evaluate(async () => {
    const { fetch, setTimeout, setInterval } = window;
    let tries = 0,
      longest = 0,
      seconds = 0,
      listen;
    window.fetch = (name, how) => {
      // The first nine requests for this file fail. All others, such as those for prefetched files, succeed.
      if (name != 'NOTICES.txt' || ++tries > 9) return fetch(name, how);
      // The ninth request gets no reply. The page would call `listen` each second while it waits, until it cancels the request.
      for (; tries == 9 && !how.signal.aborted; ++seconds) listen();
      return Promise.reject(Error('no line'));
    };
    window.setTimeout = (act, ms) => {
      longest = Math.max(longest, ms);
      return setTimeout(act);
    };
    window.setInterval = (act, ms) => setInterval((listen = act), ms);
    await boot.insist('NOTICES.txt', 'auto', reply => reply.text());
    Object.assign(window, { fetch, setTimeout, setInterval });
    return [longest, seconds];
  });
  check(longest <= 4000, `after a network error, the next try begins within 4 s: ${longest / 1000} s`);
  check(seconds < 30, `a request that gets no reply is repeated within 30 s, however many tries have failed: ${seconds} s`);

  const asked = await page.evaluate(async () => {
    const { fetch, setTimeout, setInterval } = window;
    let asked = 0;
    window.fetch = (name, how) => {
      const reply = fetch(name, how),
        begun = performance.now();
      if (name != 'NOTICES.txt') return reply; // other files, which the page prefetches, load as usual
      ++asked;
      while (performance.now() < begun + 3000); // the page is busy for 3 s, which count as 15 s because the timers run five times as fast
      return reply;
    };
    window.setTimeout = (act, ms) => setTimeout(act, ms / 5);
    window.setInterval = (act, ms) => setInterval(act, ms / 5);
    await boot.insist('NOTICES.txt', 'auto', reply => reply.text());
    Object.assign(window, { fetch, setTimeout, setInterval });
    return asked;
  });
  check(asked == 1, `a file that arrives while the page is busy is requested only once: ${asked}`);

  const atOnce = await page.evaluate(async () => {
    const { fetch, setTimeout } = window,
      tries = {};
    let running = 0,
      most = 0;
    window.fetch = async (name, how) => {
      if (!name.startsWith('NOTICES.txt')) return fetch(name, how);
      tries[name] = (tries[name] || 0) + 1;
      if (tries[name] < 3) throw Error('no line');
      most = Math.max(most, ++running);
      const text = await (await fetch(name, how)).text();
      --running;
      return new Response(text);
    };
    window.setTimeout = act => setTimeout(act);
    await Promise.all([1, 2, 3].map(i => boot.insist('NOTICES.txt?' + i, 'auto', reply => reply.text())));
    Object.assign(window, { fetch, setTimeout });
    return most;
  });
  check(atOnce == 1, `files that have failed twice are downloaded one after the other: ${atOnce} at the same time`);

  const [cutAt, stores] = await page.evaluate(async () => {
    const { fetch, setInterval } = window,
      stores = [];
    const fallSilent = ({ signal }) =>
      new ReadableStream({
        start(out) {
          out.enqueue(new Uint8Array(9));
          signal.onabort = () => out.error(signal.reason);
        },
      });
    const broken = new ReadableStream({ start: out => out.enqueue(new Uint8Array(9)), pull: out => out.error(Error('no line')) });
    window.fetch = async (name, how) => {
      const tries = name == 'NOTICES.txt' && stores.push(how.cache);
      return tries == 1 ? new Response(fallSilent(how)) : tries == 2 ? new Response(broken) : fetch(name, how);
    };
    window.setInterval = (act, ms) => setInterval(act, ms / 20);
    boot.cutAt = performance.now();
    boot.wanted.add('NOTICES.txt'); // stops prefetching: any file that arrives would count as a restored connection
    let comes;
    await new Promise(done => (comes = boot.insist('NOTICES.txt', 'auto', reply => reply.text(), length => length && done())));
    const { cutAt } = boot;
    await comes;
    boot.wanted.delete('NOTICES.txt');
    Object.assign(window, { fetch, setInterval });
    return [cutAt, String(stores)];
  });
  check(cutAt == 0, 'the connection counts as restored as soon as something arrives');
  const isKept = stores == 'force-cache,force-cache,force-cache';
  check(isKept, `after a time-out or a broken connection, the browser's cache may still be used: ${stores}`);

  const order = await page.evaluate(async () => {
    const { fetch, setTimeout, setInterval } = window,
      order = [],
      soon = ms => new Promise(done => setTimeout(done, ms)),
      slow = new ReadableStream({
        async pull(out) {
          await soon(50);
          if (++parts < 40) out.enqueue(new Uint8Array(9));
          else {
            order.push('here');
            out.close();
          }
        },
      });
    let parts = 0,
      comes = null;
    window.fetch = async (name, how) => {
      if (!name.startsWith('NOTICES.txt')) return fetch(name, how);
      order.push(name.slice(12));
      if (name.endsWith('lost')) return new Response('', { status: 503 });
      if (name.endsWith('first')) return new Response(slow);
      if (name.endsWith('queued')) await Promise.race([comes, new Promise((_, stop) => (how.signal.onabort = stop))]);
      return new Response('here'); // not from the server: with timers 20 times as fast, a slow reply would count as lost
    };
    window.setTimeout = (act, ms) => setTimeout(act, ms / 20);
    window.setInterval = (act, ms) => setInterval(act, ms / 20);
    const lost = boot.want('NOTICES.txt?lost');
    comes = boot.want('NOTICES.txt?first');
    const ahead = boot.load('NOTICES.txt?ahead', 'low'),
      queued = boot.want('NOTICES.txt?queued'); // simulates a request that waits: browsers send only six at a time
    await Promise.all([queued, ahead]);
    Object.assign(window, { fetch, setTimeout, setInterval });
    await lost; // otherwise this file would arrive during the next check, in which nothing may arrive
    return order.filter(name => name != 'lost').join();
  });
  check(
    order == 'first,queued,here,ahead',
    `on a slow connection, the files that the game waits for are loaded first, and none is requested twice: ${order}`,
  );

  const [isTold, triedInVain] = await page.evaluate(async () => {
    const { fetch, setTimeout } = window,
      asked = new Set(),
      list = ['lost1', 'lost2', 'lost3', 'here'].map(name => 'NOTICES.txt?ahead-' + name);
    let isDown = false;
    window.fetch = async (name, how) => {
      if (!name.includes('?ahead-')) return fetch(name, how);
      if (isDown) asked.add(name);
      if (isDown || name.includes('lost')) throw Error('blocked');
      return fetch(name, how);
    };
    window.setTimeout = (act, ms) => setTimeout(act, ms / 20);
    boot.ahead = [0, 1].map(() => [[], list]);
    boot.want(list[0]);
    boot.fetchAhead();
    const isHere = () => boot.here.has('NOTICES.txt?ahead-here');
    for (let tries = 0; tries < 100 && !isHere(); ++tries) await new Promise(done => setTimeout(done, 100));
    const isTold = isHere() && boot.cutAt > 0;
    isDown = true;
    for (let i = 0; i < 50; ++i) list.push('NOTICES.txt?ahead-' + i);
    boot.fetchAhead();
    await new Promise(done => setTimeout(done, 3000)); // a minute on the page's clock
    Object.assign(window, { fetch, setTimeout });
    return [isTold, asked.size];
  });
  check(isTold, "a file that can't be loaded doesn't stop the prefetching of others, and the game learns that the connection is cut");
  check(triedInVain < 12, `while the connection is down, only a few files are requested: ${triedInVain}`);
}

async function checkStore(page) {
  const events = await page.evaluate(() => {
    FS.mkdirTree('/player/BundleEventCache');
    for (const name of ['events.json', 'pictures']) FS.writeFile('/player/BundleEventCache/' + name, 'some');
    return Object.keys(localStorage).filter(key => key.includes('BundleEventCache'));
  });
  check(events.join() == 'cloverbay/BundleEventCache/events.json', `of the live events, the browser stores only the list: ${events}`);
  const written = await page.evaluate(() => {
    Module.page.keep('/kept', { files: new Map([['old', 'some']]), timeOf: () => 1e12 }, () => true);
    return FS.stat('/kept/old').mtime.getTime();
  });
  check(written == 1e12, `a stored file keeps its time: ${written}`);
}

async function checkScreen(page) {
  await page.evaluate(() => (Module.page.hasPicture = () => false)); // simulates pictures that never arrive
  await page.setViewport({ ...page.viewport(), width: 1470, height: 956, deviceScaleFactor: 2 });
  await soon(500);
  const sky = await colourAt(page, 1, 1);
  check(
    sky[2] > Math.max(100, sky[0]),
    `enlarged on a high-density screen, the game shows a blue sky until the larger pictures have arrived: ${sky}`,
  );

  await page.setViewport({ ...page.viewport(), width: 1001, height: 577, deviceScaleFactor: 1.25 });
  await soon(500);
  const corner = await colourAt(page, 1, 1);
  check(Math.max(...corner) > 0, "the game fills the page even if its size isn't a whole number of pixels");
}

// Simulates other browsers, and apps that show web pages, and checks how the page reacts to them.
async function checkBrowser(page) {
  const said = await page.evaluate(async () => {
    const said = [];
    boot.hear('synced', true);
    await boot.hear('rest');
    said.push($('note').hidden);
    window.mozInnerScreenX = 0; // as in Firefox
    navigator.storage.persist = async () => said.push('asks');
    await boot.askToKeep();
    said.push($('note').firstChild.textContent == say('mayClear'));
    $('note').lastChild.click();
    navigator.storage.getDirectory = () => Promise.reject(new DOMException('', 'SecurityError'));
    await boot.tellOfForgetting();
    said.push($('note').firstChild.textContent == say('keepsNothing'));
    boot.disk.isKept = false;
    await boot.tellOfForgetting();
    said.push($('note').firstChild.textContent == say('noCookies'));
    return String(said);
  });
  check(
    said == 'true,true,asks,true,true',
    `players are warned that saves may be lost, but not if a game server has them; each kind of browser gets its own message: ${said}`,
  );

  const logos = await page.evaluate(() =>
    ['ru', 'en'].map(language => {
      boot.hear('language', language);
      return getComputedStyle($('wait').firstElementChild).backgroundPosition;
    }),
  );
  check(logos[0] != logos[1], 'in Russian, the page shows the Russian logo');

  const isFree = await page.evaluate(() => {
    LockManager.prototype.request = () => Promise.reject(new DOMException('', 'SecurityError'));
    return hold({ ifAvailable: true });
  });
  check(isFree, "a browser that forbids storage doesn't claim that another tab is playing");

  const [stops, isLogged] = await page.evaluate(async () => {
    const stops = [],
      log = [];
    boot.stopped = text => stops.push(text);
    addEventListener('cloverbay', ({ detail }) => log.push(detail.data));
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
    for (let tries = 0; tries < 100 && !String(stops).includes("game's"); ++tries) await new Promise(done => setTimeout(done, 100));
    return [String(stops), log.some(line => /^ERROR .*the game's\n[^]*wasm-function/.test(line))];
  });
  check(
    stops == "Uncaught Error: the game's",
    `only the program's own errors stop the game, not those of other scripts or of event listeners: ${stops}`,
  );
  check(isLogged, "a script of the page's owner receives the program's error with its stack");

  const goes = page.waitForNavigation().catch(() => {});
  await page.evaluate(() => {
    Module.page.grant = null; // ends the 60 frames after a tap in which new windows are allowed
    opensWindows = false;
    window.open('legal/terms.en.html'); // refused, because there was no tap
    opensWindows = true;
    window.open('legal/privacy.en.html');
  });
  const place = (await goes)?.url();
  check(place?.endsWith('terms.en.html'), `the terms of use replace the game only in browsers that never open a second window: ${place}`);
}

// The connection breaks when the progress bar is full: the first question can be shown, but the levels haven't arrived yet.
async function startOnBrokenLine(tab, address) {
  const { page, wire } = tab;
  await wire.send('Network.setBlockedURLs', { urls: ['*/levels-*'] });
  await page.goto(address);
  await page.waitForFunction(() => boot.failed || $('wait').hidden);
  const isButton = ([red, green, blue]) => green > red + 50 && green > blue + 50;
  let colour;
  for (let tries = 0; tries < 30; ++tries) {
    colour = await colourAt(page, 0.42, 0.27);
    if (isButton(colour)) break;
    await soon(500); // repeated, because the question may appear later
  }
  check(isButton(colour), `the first question has its button even if the connection breaks before the levels have arrived: ${colour}`);
  await wire.send('Network.setBlockedURLs', { urls: [] });
  await page.waitForFunction(() => boot.hasLevels);
  tab.errors = tab.errors.filter(error => !error.includes('ERR_BLOCKED')); // each try has logged this error
}

async function playFirstHour(window, address) {
  const tab = await openTab(window, address);
  await startOnBrokenLine(tab, address);
  let said = await tab.play('first-level');
  check(said == '1 levels won', `a new player wins the first level and reaches the town: ${said}`);

  const { loudest, seconds, latest } = await tab.page.evaluate(() => heard);
  check(
    loudest > 0.1 && seconds > 10 && latest < 0.1,
    `sound is played, and no sound starts 0.1 s late: ${seconds.toFixed()} s of sound, longest delay ${latest.toFixed(3)} s`,
  );
  const taken = await tab.page.evaluate(() => {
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
  check(taken == 'ArrowLeft,ы,S', `the game doesn't take the browser's own shortcuts, only ${taken}`);
  said = await tab.play('wheel');
  check(said == '2 to the right, -1 up', `a mouse wheel scrolls by the same steps sideways as up and down: ${said}`);
  await tab.page.evaluate(() => boot.note('A note', 'OK'));
  await (await tab.page.$('#note button')).click();
  check(await tab.page.evaluate(() => $('note').hidden), 'a mouse click presses a button that the page shows on top of the game');

  const second = await openTab(window, address);
  await second.page.evaluateOnNewDocument(() => delete AbortSignal.timeout); // Chromium before version 103 doesn't have this function
  await second.page.goto(address);
  await second.page.waitForFunction(() => !$('act').hidden);
  check(await second.page.evaluate(() => $('tell').textContent == say('otherTab')), 'a second tab asks which of the two should play');
  await second.page.close();
  await tab.page.bringToFront();

  await tab.start();
  await tab.page.evaluate(() => {
    // Simulates a connection that was lost a minute ago. The town's files have already arrived, but take ten seconds to unpack.
    // The simulation begins when the page has read the files, which can take a while on a busy machine.
    const isFetched = Module.page.isFetched.bind(Module.page),
      now = performance.now.bind(performance),
      files = [];
    let asked = 0;
    Module.page.isFetched = file => files.push(file) && isFetched(file);
    performance.now = () => now() + (asked && 10000);
    const isDown = () => files.length && files.every(isFetched) && asked++ < 10;
    Object.defineProperty(boot, 'cutAt', { get: () => isDown() && performance.now() - 60000, set() {} });
  });
  said = await tab.play('map');
  check(
    /^1 levels won, a sign after (0\.[3-9]|[1-4]\.\d) s$/.test(said),
    `after a restart the win is still there, and a popup that waits for its pictures shows a loading sign: ${said}`,
  );
  const again = await tab.page.evaluate(async () => {
    const card = $('canvas').getContext('webgl').getExtension('WEBGL_lose_context'),
      here = new Set(boot.here),
      again = [],
      { fetch } = window;
    window.fetch = (name, how) => {
      if (here.has(name)) again.push(name);
      return fetch(name, how);
    };
    card.loseContext();
    await new Promise(done => setTimeout(done, 500));
    card.restoreContext();
    await new Promise(done => setTimeout(done, 3000));
    window.fetch = fetch;
    return again;
  });
  let drawn = 0; // size of the screenshot in bytes
  for (let tries = 0; tries < 100 && drawn < 100000; ++tries) drawn = (await tab.page.screenshot()).length;
  check(drawn > 100000, 'the town is drawn again after WebGL has lost its context');
  check(!again.length, `no file is downloaded again after WebGL has lost its context: ${again.slice(0, 3)}`);
  tab.check('the first level');
  await writeName(tab);
}

async function playWay(window, address, way) {
  const tab = await openTab(window, address, way);
  await tab.start();
  const said = await tab.play(way);
  check(!said.startsWith('failed'), said);
  tab.check(way);
  await tab.page.close();
}

async function leaveLevel(window, address) {
  const tab = await openTab(window, address);
  await tab.page.evaluateOnNewDocument(() => delete window.AudioContext); // simulates a browser that forbids sound
  await tab.start();
  const said = await tab.play('level');
  check(said == '0 levels won', `the curtain before a level shows no card without its picture: ${said}`);
  const asks = new Promise(done => tab.page.once('dialog', question => done(question.dismiss())));
  await tab.page.evaluate(() => history.back());
  check(await Promise.race([asks.then(() => true), soon(patience)]), 'the browser asks before it leaves a level');

  // The level is complete. If the page is closed during the fireworks, the game still saves the whole win, so the browser doesn't ask.
  const before = await tab.play('fireworks');
  await tab.start();
  const after = await tab.play('progress');
  const isKept = before == '0 levels won' && after == '1 levels won';
  check(isKept, `a win is saved even if the page is closed during the fireworks: ${before}, then ${after}`);

  const isTold = new Promise(done => tab.page.on('console', line => line.text().includes('Town did not arrive') && done(true)));
  await tab.wire.send('Network.setBlockedURLs', { urls: ['*/levels-*'] });
  await tab.page.goto(address);
  check(
    await Promise.race([isTold, soon(patience)]),
    'if the connection breaks before the levels have arrived, the game logs that the town is missing',
  );
  await tab.page.close();
}

// Most phone keyboards compose a word, and may still change it before they commit it. On a computer, accents and languages such as Chinese
// are typed like that. Until the word is committed, the game gets no key events.
async function writeName(tab) {
  const keyboard = await tab.page.createCDPSession(),
    compose = text => keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }),
    finish = text => keyboard.send('Input.insertText', { text }),
    press = async (key, text) => {
      await keyboard.send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', text, ...key });
      await keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
    };
  await tab.play('name');
  for (const text of ['K', 'Kta', 'Katja']) await compose(text);
  tab.hasMouse = true;
  let name = await tab.play('name');
  check(name == 'Katja', `a phone's keyboard types a name letter by letter: ${name}`);

  const field = await tab.page.$('input'),
    { x, y, height } = await field.boundingBox();
  await tab.page.mouse.click(x + 5, y + height / 2);
  check(await field.evaluate(field => field == document.activeElement), 'a click places the caret, and the text field keeps the focus');
  await tab.page.keyboard.press('End');
  await tab.page.keyboard.type(' Zoe');
  await finish('👩‍🍳'); // the game's font doesn't contain this character
  await tab.page.keyboard.press('Backspace');
  await press({ code: 'Numpad7', key: '7', windowsVirtualKeyCode: 103 }, '7');
  await compose('´');
  await finish('é');
  await tab.page.keyboard.press('ArrowLeft');
  await compose('ni');
  // The input method handles this Backspace itself, in its list of suggestions. The game must not delete a letter.
  await press({ code: 'Backspace', key: 'Process', windowsVirtualKeyCode: 229 });
  name = await tab.play('name');
  check(name == 'Katja Zo7nié', `a computer's keyboard types digits and accents, and a click keeps an unfinished word: ${name}`);
}

const servers = [];
function serve(page) {
  const server = spawn('node', [path.join(root, 'tools/web/serve.js'), path.join(build, page), '[]', ...make], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, PORT: '0' },
  });
  servers.push(server);
  return new Promise(done => server.stdout.once('data', data => done(String(data).trim())));
}

(async () => {
  const address = await serve(ways ? 'ways' : 'played');
  const browser = await puppeteer.launch({
    executablePath: execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim(),
    headless: 'new',
    userDataDir: path.join(folder, 'profile'),
    protocolTimeout: ways ? 0 : 540000, // in ms; no limit (0) for chosen playthroughs, because some are long
    args: [
      '--no-sandbox', // the sandbox isn't available to root or in containers; the browser sees only our own page
      '--use-gl=angle',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--ignore-gpu-blocklist',
      '--disable-quic',
      '--no-first-run',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
    ],
  });
  try {
    if (ways) {
      fs.mkdirSync(shots, { recursive: true });
      for (const way of ways.split(' ')) await playWay(browser, address, way);
    } else {
      // The start is checked first and alone, because the other checks would slow it down on a machine with few processors.
      // They run in parallel, each in its own window: a tab behind another one gets no frames.
      const page = await serve('page'),
        inWindow = async (play, ...rest) => play(await browser.createBrowserContext(), ...rest),
        tab = await inWindow(openPage, page);
      await Promise.all([
        checkReplays(),
        usePage(tab, page).then(() => checkDisk(browser, page, path.join(root, 'tools/web/disk.js'), check)),
        inWindow(playFirstHour, address),
        inWindow(playWay, address, 'visits'),
        inWindow(leaveLevel, address.replace('//', '//friend:password@')), // some links contain a name and a password
      ]);
    }
  } finally {
    await browser.close();
    servers.forEach(server => server.kill());
    fs.rmSync(folder, { recursive: true, force: true, maxRetries: 3 });
  }
  process.exit(failed ? 1 : 0);
})().catch(error => {
  console.log(error);
  process.exit(1);
});
