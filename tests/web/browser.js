// Opens the game's page in Chromium, like a person with a phone.
const fs = require('fs'),
  os = require('os'),
  path = require('path'),
  { execFileSync, spawn } = require('child_process');
const patience = 120000; // ms for anything that must happen, however busy or small the machine is
const soon = ms => new Promise(done => setTimeout(done, ms));

// A tab with the game's page. It records errors and downloaded files, and carries out the touches of the scripted player (PageHand.cpp).
class Tab {
  errors = [];
  files = [];
  hasMouse = false; // whether the scripted player uses a mouse instead of a finger
  moment = 'none'; // the last one that the scripted player has shown, such as "board"

  // before: scripts that run before those of the page. onPicture: receives the moments that the scripted player shows.
  async open(window, address, { before = [], size = {}, onPicture = () => {} } = {}) {
    this.address = address;
    this.page = await window.newPage();
    this.wire = await this.page.createCDPSession();
    const { page, wire, errors, files } = this;
    page.setDefaultTimeout(patience);
    await page.setViewport({ width: 844, height: 390, deviceScaleFactor: 1, hasTouch: true, isMobile: true, ...size });
    page
      .on('console', message => {
        // the servers of some playthroughs are at port 9, where nothing answers
        if (message.type() == 'error' && !message.text().includes('127.0.0.1:9/')) errors.push(message.text());
      })
      .on('pageerror', error => errors.push(String(error)))
      .on('error', error => {
        errors.push(String(error)); // the page has crashed
        page.close(); // otherwise, calls that wait for the page would never end
      })
      .on('popup', other => other.close()); // a link has opened it; the game would get no frames while another window covers its own
    await wire.send('Network.enable');
    const addresses = {};
    wire.on('Network.responseReceived', event => (addresses[event.requestId] = event.response.url));
    wire.on('Network.loadingFinished', event => {
      // files from the browser's own cache have no length
      if (event.encodedDataLength > 2000 && addresses[event.requestId] != address) files.push(addresses[event.requestId]);
    });
    await page.exposeFunction('touchPage', async (type, x, y) => {
      if (!this.hasMouse) return this.touch(type, x, y);
      if (type != 'touchEnd') await page.mouse.move(x, y);
      if (type != 'touchMove') await page.mouse[type == 'touchEnd' ? 'up' : 'down']();
    });
    await page.exposeFunction('showPage', moment => onPicture(page, (this.moment = moment)));
    await page.evaluateOnNewDocument(() => {
      window.logged = [];
      addEventListener('cloverbay', ({ detail }) => logged.push(String(detail.data)));
      const plain = WebAssembly.instantiate;
      WebAssembly.instantiate = (module, imports) => {
        for (const group of Object.values(imports))
          for (const name in group)
            if (['WaitForFrame', 'TouchPage', 'ShowPage'].includes(group[name].name)) group[name] = new WebAssembly.Suspending(group[name]);
        return plain(module, imports);
      };
    });
    for (const script of before) await page.evaluateOnNewDocument(script);
    return this;
  }
  // Loads the page, and waits for the start screen.
  async start() {
    await this.page.goto(this.address);
    await this.page.waitForFunction(() => boot.failed || ($('wait').hidden && boot.hasLevels));
    if (await this.page.evaluate(() => boot.failed)) throw Error('the game has stopped');
    return this;
  }
  // Plays a part of the game, or a playthrough of tests/scenarios, and returns what it says at the end.
  play(name) {
    return this.page.evaluate(async name => {
      // A game that has stopped gets no more frames, so the scripted player would wait for many minutes.
      const stops = async () => {
        while (!boot.failed) await new Promise(done => setTimeout(done, 500));
        throw Error('the game has stopped');
      };
      // Before its first call, _PlayInPage is a JavaScript placeholder, which WebAssembly.promising doesn't accept.
      Module._PlayInPage(0);
      return UTF8ToString(await Promise.race([WebAssembly.promising(Module._PlayInPage)(stringToNewUTF8(name)), stops()]));
    }, name);
  }
  touch(type, x, y) {
    return this.wire.send('Input.dispatchTouchEvent', { type, touchPoints: type == 'touchEnd' || type == 'touchCancel' ? [] : [{ x, y }] });
  }
  // The errors so far, and the files that were downloaded twice.
  faults() {
    return [...this.errors, ...this.files.filter((file, i) => this.files.indexOf(file) < i).map(file => `twice: ${file}`)];
  }
  // Returns the page's state as text. It explains why a check has failed, or what it was waiting for.
  async describe() {
    const ask = question => Promise.race([this.page.evaluate(question).catch(String), soon(5000).then(() => 'no answer')]);
    return [
      ...this.errors,
      `The end of the log:\n${await ask(() => logged.slice(-10).join('\n'))}`,
      `The last moment that the scripted player has shown: ${this.moment}`,
      `The page's own message: ${await ask(() => $('tell').textContent || 'none')}`,
      `Files that the game waits for: ${await ask(() => [...boot.wanted].join() || 'none')}`,
      `Whether the page gets frames: ${await ask(() => new Promise(requestAnimationFrame).then(() => 'yes'))}`,
    ].join('\n');
  }
  // Waits until the game has drawn so many frames. Returns the colour at a place of the last one: x and y are fractions of the page's size,
  // from the lower left corner. It can be read only before the browser takes over the frame.
  draw(frames, x = 0, y = 0) {
    const read = (frames, x, y) =>
      new Promise(done => {
        const { endTurn } = Module.page;
        Module.page.endTurn = function () {
          if (--frames == 0) {
            const card = $('canvas').getContext('webgl'),
              colour = new Uint8Array(4),
              at = (part, size) => Math.min(Math.floor(part * size), size - 1);
            card.readPixels(at(x, card.drawingBufferWidth), at(y, card.drawingBufferHeight), 1, 1, card.RGBA, card.UNSIGNED_BYTE, colour);
            Module.page.endTurn = endTurn;
            done([...colour.slice(0, 3)]);
          }
          _PageChangesShape(); // otherwise, the next frame isn't drawn if nothing moves
          endTurn.call(this);
        };
        _PageChangesShape();
      });
    return this.page.evaluate(read, frames, x, y);
  }
}

// modules: the folder of the npm packages. build: the folder of the web build. make: the command that makes the files of the page, for
// tools/web/serve.js.
class Browser {
  servers = {};
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cloverbay-web-'));

  constructor(modules, build, make) {
    Object.assign(this, { build, make });
    this.chromium = require(path.join(modules, 'puppeteer-core')).launch({
      executablePath: execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim(),
      headless: 'new',
      userDataDir: path.join(this.folder, 'profile'),
      timeout: patience,
      protocolTimeout: 0, // no limit, because some playthroughs are long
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
        // The first three would load three more pages for each window. The others look for memory errors in a few processes, chosen at
        // random, and crash the page if the scripted player is running there: they can't read the stacks of WebAssembly.promising.
        '--disable-features=WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,GwpAsanMalloc,GwpAsanPartitionAlloc',
      ],
    });
  }
  // Serves a page of the web build, and returns its address. "page" is the page for players. "played" has a scripted player.
  serve(page) {
    return (this.servers[page] ||= new Promise(done => {
      const server = spawn('node', [path.join(__dirname, '../../tools/web/serve.js'), path.join(this.build, page), '[]', ...this.make], {
        stdio: ['ignore', 'pipe', 'inherit'],
        env: { ...process.env, PORT: '0' },
      });
      process.on('exit', () => server.kill());
      server.stdout.once('data', data => done(String(data).trim()));
    }));
  }
  // A window with its own storage. A tab behind another one gets no frames, so pages that run at the same time need a window each.
  async openWindow() {
    return (await this.chromium).createBrowserContext();
  }
  async close() {
    await (await this.chromium).close();
    fs.rmSync(this.folder, { recursive: true, force: true, maxRetries: 3 });
  }
}

module.exports = { Browser, Tab, soon };
