// node check.js MODULES BUILD MAKE…: replays end in the browser's program as on the desktop, and a new player gets from the first
// address to the first level and back, within these limits.
const [, , modules, build, ...make] = process.argv, limits = { startBytes: 4e6, levelBytes: 12e6, startSeconds: 20, framesASecond: 10 };
module.paths.push(modules);
const puppeteer = require('puppeteer-core'), fs = require('fs'), os = require('os'), path = require('path'), { spawn, spawnSync } = require('child_process');
const root = path.join(__dirname, '..', '..'), faults = [], folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cloverbay-web-'));
const check = (isTrue, text) => { console.log((isTrue ? 'ok      ' : 'FAILED  ') + text), isTrue || faults.push(text); };
const seconds = n => new Promise(done => setTimeout(done, 1000 * n));

for (const file of fs.readdirSync(path.join(root, 'content/replays'))) {
  const [level, rest] = fs.readFileSync(path.join(root, 'content/replays', file), 'utf8').split('\nplay\n'), at = rest.lastIndexOf('\nhash ');
  fs.writeFileSync(path.join(folder, 'level'), level + '\n'), fs.writeFileSync(path.join(folder, 'moves'), rest.slice(0, at + 1));
  const played = spawnSync('node', [path.join(build, 'bin/board.js'), 'play', path.join(folder, 'level'), path.join(folder, 'moves'), '--seed', '1'], { encoding: 'utf8' }).stdout;
  check(played.endsWith(rest.slice(at + 1)), file);
}

(async () => {
  const server = spawn('node', [path.join(__dirname, 'serve.js'), path.join(build, 'page'), '0', ...make], { stdio: ['ignore', 'pipe', 'inherit'] });
  const address = await new Promise(done => server.stdout.once('data', data => done(String(data).trim())));
  const browser = await puppeteer.launch({ executablePath: '/usr/bin/chromium', headless: 'new', userDataDir: path.join(folder, 'profile'), protocolTimeout: 120000,
    args: ['--no-sandbox', '--use-gl=angle', '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'] });
  try {
    const page = (await browser.pages())[0], wire = await page.createCDPSession(), errors = [], heard = [];
    let bytes = 0;
    await page.setViewport({ width: 1280, height: 720 }), await wire.send('Network.enable');
    const addresses = {}, fetched = [];                                // what comes from the browser's own store has no length
    wire.on('Network.responseReceived', event => addresses[event.requestId] = event.response.url);
    wire.on('Network.loadingFinished', event => { bytes += event.encodedDataLength, event.encodedDataLength > 2000 && fetched.push(addresses[event.requestId]); });
    page.on('console', message => { const text = message.text(); heard.push(text); if (message.type() == 'error' || /^ERROR/.test(text)) errors.push(text); }).on('pageerror', error => errors.push(String(error)));
    const open = async () => {
      const begun = Date.now();
      await page.goto(address), await page.waitForFunction(() => boot.failed || document.getElementById('wait').style.opacity == '0', { timeout: 60000 });
      return (Date.now() - begun) / 1000;
    };
    const until = async text => { for (let i = 0; i < 300; ++i) { if (heard.some(line => line.includes(text))) return true; await seconds(0.1); } return false; };
    const took = await open();
    check(took < limits.startSeconds, `the start screen after ${took.toFixed(1)} s`);
    check(bytes < limits.startBytes, `and ${(bytes / 1e6).toFixed(1)} MB`);
    await until('popupShow: AppStartGDPRScreen'), await seconds(1), await page.mouse.click(640, 550);
    check(await until('popupShow: AppStartScreen'), 'the consent is given');
    await seconds(1), await page.mouse.click(640, 640);
    check(await until('GameCore: Match3 start'), 'the first level opens');
    const frames = await page.evaluate(() => new Promise(done => { let n = 0; const begun = performance.now(), next = () => { ++n, performance.now() - begun < 3000 ? requestAnimationFrame(next) : done(n / 3); }; next(); }));
    check(frames > limits.framesASecond, `${frames.toFixed(0)} frames a second`);
    check(bytes < limits.levelBytes, `${(bytes / 1e6).toFixed(1)} MB until here`);
    heard.length = 0, await open(), await seconds(2);
    check(!heard.some(line => line.includes('AppStartGDPRScreen')), 'the page remembers its player');
    const twice = fetched.filter((file, i) => file != address && fetched.indexOf(file) < i);
    check(!twice.length, 'and fetches nothing twice ' + twice.join(' '));
    check(!errors.length, errors.length ? 'errors: ' + errors.slice(0, 5).join('\n') : 'no errors');
  } finally {
    await browser.close(), server.kill(), fs.rmSync(folder, { recursive: true, force: true, maxRetries: 3 });
  }
  process.exit(faults.length ? 1 : 0);
})().catch(error => { console.log(error), process.exit(1); });
