// node check.js MODULES BUILD WAYS MAKE…   plays the page in Chromium as somebody with a phone does, and compares the replays' ends with the
// desktop's. WAYS: names of tests/scenarios instead ("shop tour"); pictures of them come to lie in shots/web.
const [, , modules, build, ways, ...make] = process.argv;
const limits = { startBytes: 4e6, startSeconds: 20 }; // seconds: machines that test are busy, and have no graphics card
module.paths.push(modules);
const puppeteer = require('puppeteer-core'),
  fs = require('fs'),
  os = require('os'),
  path = require('path'),
  { execFileSync, spawn, spawnSync } = require('child_process');
const root = path.join(__dirname, '..', '..'),
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cloverbay-web-')),
  shots = path.join(root, 'shots', 'web');
let failed = 0;
const check = (isTrue, text) => {
  console.log((isTrue ? 'ok      ' : 'FAILED  ') + text);
  failed += !isTrue;
};

function checkReplays() {
  for (const file of fs.readdirSync(path.join(root, 'content/replays'))) {
    const [level, rest] = fs.readFileSync(path.join(root, 'content/replays', file), 'utf8').split('\nplay\n'),
      at = rest.lastIndexOf('\nhash ');
    fs.writeFileSync(path.join(folder, 'level'), level + '\n');
    fs.writeFileSync(path.join(folder, 'moves'), rest.slice(0, at + 1));
    const played = spawnSync(
      'node',
      [path.join(build, 'bin/board.js'), 'play', path.join(folder, 'level'), path.join(folder, 'moves'), '--seed', '1'],
      { encoding: 'utf8' },
    ).stdout;
    check(played.endsWith(rest.slice(at + 1)), file);
  }
}

// A tab that hears its console, counts its bytes, and lends the scripted player in it (PageHand.cpp) a finger.
async function openTab(browser, address) {
  const page = await browser.newPage(),
    wire = await page.createCDPSession(),
    tab = { page, errors: [], fetched: [] };
  await page.setViewport({ width: 844, height: 390, deviceScaleFactor: 1, hasTouch: true, isMobile: true });
  page
    .on('console', message => message.type() == 'error' && tab.errors.push(message.text()))
    .on('pageerror', error => tab.errors.push(String(error)));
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
    // what comes from the browser's own store has no length
    if (event.encodedDataLength > 2000 && addresses[event.requestId] != address) tab.fetched.push(addresses[event.requestId]);
  });
  let picture = 0;
  await page.exposeFunction('touchPage', (type, x, y) =>
    wire.send('Input.dispatchTouchEvent', { type, touchPoints: type == 'touchEnd' ? [] : [{ x, y }] }),
  );
  await page.exposeFunction(
    'showPage',
    moment =>
      ways && page.screenshot({ path: path.join(shots, `${String(++picture).padStart(3, 0)}-${moment.replaceAll(/\W+/g, '-')}.png`) }),
  );
  await page.evaluateOnNewDocument(() => {
    if (location.protocol == 'http:') localStorage.setItem('cloverbay-told', 1); // else a note of the page lies over some buttons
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
    await page.waitForFunction(() => boot.failed || ($('wait').hidden && boot.hasLevels), { timeout: 120000 });
  };
  tab.play = name =>
    page.evaluate(async name => {
      Module._PlayInPage(0); // from now on it is the program's own function
      return UTF8ToString(await WebAssembly.promising(Module._PlayInPage)(stringToNewUTF8(name)));
    }, name);
  return tab;
}

async function openPage(browser, address) {
  const tab = await openTab(browser, address);
  await tab.start();
  const [seconds, bytes] = await tab.page.evaluate(() => {
    const { startTime } = performance.getEntriesByName('shown')[0],
      files = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return [startTime / 1000, files.reduce((sum, file) => sum + (file.startTime < startTime ? file.transferSize : 0), 0)];
  });
  const said = `the start screen after ${seconds.toFixed(1)} s and ${(bytes / 1e6).toFixed(1)} MB`;
  check(seconds < limits.startSeconds && bytes < limits.startBytes, said);
  check(!tab.errors.length, `no errors ${tab.errors.slice(0, 5).join('\n')}`);
  await tab.page.close();
}

async function playFirstHour(browser, address) {
  const tab = await openTab(browser, address);
  await tab.start();
  let said = await tab.play('first-level');
  check(said == '1 levels won', `from the first tap to the town: ${said}`);

  const second = await openTab(browser, address);
  await second.page.goto(address);
  await second.page.waitForFunction(() => !$('act').hidden);
  check(await second.page.evaluate(() => $('tell').textContent == say('otherTab')), 'a second tab asks which one plays');
  await second.page.close();
  await tab.page.bringToFront();

  await tab.start();
  said = await tab.play('map');
  check(said == '1 levels won', `closed and opened again: ${said}`);
  await tab.page.evaluate(async () => {
    const card = $('canvas').getContext('webgl').getExtension('WEBGL_lose_context');
    card.loseContext();
    await new Promise(done => setTimeout(done, 500));
    card.restoreContext();
    await new Promise(done => setTimeout(done, 3000));
  });
  check((await tab.page.screenshot()).length > 100000, 'the town is drawn again when the graphics card has forgotten it');

  said = await tab.play('visits');
  check(said == 'visits: room, shop, race, 0 errors logged', said);

  const twice = tab.fetched.filter((file, i) => tab.fetched.indexOf(file) < i);
  check(!twice.length, `nothing is fetched twice ${twice.join(' ')}`);
  check(!tab.errors.length, `no errors ${tab.errors.slice(0, 5).join('\n')}`);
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
    protocolTimeout: 540000,
    args: [
      ...(process.getuid() == 0 ? ['--no-sandbox'] : []),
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
    if (!ways) {
      checkReplays();
      await openPage(browser, await serve('page'));
      await playFirstHour(browser, address);
    } else fs.mkdirSync(shots, { recursive: true });
    for (const way of ways.split(' ').filter(Boolean)) {
      const tab = await openTab(browser, address);
      await tab.start();
      const said = await tab.play(way);
      check(!said.startsWith('failed') && !tab.errors.length, `${said} ${tab.errors.slice(0, 5).join('\n')}`);
      await tab.page.close();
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
