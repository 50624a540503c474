// Checks what happens until the start screen appears, on a phone's connection. One start is measured for all these checks: they only read
// its record.
const { execFileSync } = require('child_process'),
  { deepEqual, equal, ok } = require('assert');
// The limit for the start is high, because test machines can be busy or small, and have no GPU.
const limits = { startBytes: 4e6, fileBytes: 4e5, startSeconds: 60 };

let record;
const start = web => (record ||= measure(web));
async function measure(web) {
  const tab = await web.open('page', {
    starts: false,
    address: 'about:blank',
    prefetches: true,
    size: { deviceScaleFactor: 1 },
    before: [noteGraphics],
  });
  await tab.wire.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 40,
    downloadThroughput: 20e6 / 8,
    uploadThroughput: 5e6 / 8,
  });
  tab.address = await web.serve('page');
  await tab.start();
  const seen = await tab.page.evaluate(() => {
    const { startTime } = performance.getEntriesByName('shown')[0],
      all = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')],
      files = all.filter(file => file.startTime < startTime).map(file => file.toJSON());
    return { shownAt: startTime, files, cardAskedAt, isMachineAsked, hasReadBack };
  });
  return { ...seen, faults: tab.faults() };
}
function noteGraphics() {
  window.isMachineAsked = window.hasReadBack = false;
  WebGLRenderingContext.prototype.readPixels = () => (hasReadBack = true);
  NavigatorUAData.prototype.getHighEntropyValues = async () => (isMachineAsked = true);
  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (...how) {
    window.cardAskedAt ??= performance.now();
    return getContext.apply(this, how);
  };
}

module.exports = {
  async 'the start screen appears soon enough'(web) {
    const { shownAt, files } = await start(web),
      bytes = files.reduce((sum, file) => sum + file.transferSize, 0),
      [slowest] = files.filter(file => !file.name.startsWith('blob:')).sort((a, b) => b.duration - a.duration),
      said = `after ${(shownAt / 1000).toFixed(1)} s and ${(bytes / 1e6).toFixed(1)} MB`;
    ok(shownAt < 1000 * limits.startSeconds && bytes < limits.startBytes, `${said}, the slowest file was ${slowest.name}`);
    return said;
  },
  async 'every file is small enough for a weak connection'(web) {
    const { files } = await start(web),
      longest = Math.max(...files.map(file => file.transferSize)),
      said = `at most ${longest / 1000} KB`;
    ok(longest < limits.fileBytes, said);
    return said;
  },
  async 'the download of the program starts before WebGL is initialised, which may take long'(web) {
    const { files, cardAskedAt } = await start(web);
    ok(files.some(file => file.name.includes('/cloverbay-') && file.startTime < cardAskedAt));
  },
  async 'until the start screen, no file is requested again while it is being downloaded'(web) {
    const { files } = await start(web),
      isLoading = (file, other) => file.startTime >= other.startTime && file.startTime < other.startTime + other.duration,
      again = files.filter(file => files.some(other => other != file && other.name == file.name && isLoading(file, other)));
    deepEqual(
      again.map(file => file.name),
      [],
    );
  },
  async 'the start causes no errors, and no file is downloaded twice'(web) {
    deepEqual((await start(web)).faults, []);
  },
  async 'web servers know the type of every file by its ending'(web) {
    const { files } = await start(web),
      names = files.map(file => file.name).filter(name => /\.\w+$/.test(name)),
      types = execFileSync(web.make[0], ['-m', 'mimetypes', ...names], { encoding: 'utf8' });
    deepEqual(
      types.split('\n').filter(type => type.includes("don't know")),
      [],
    );
  },
  async 'the game reads no pictures back from the GPU, because that takes long on a phone'(web) {
    equal((await start(web)).hasReadBack, false);
  },
  async "without a server for reports, the game doesn't ask the browser about the device"(web) {
    equal((await start(web)).isMachineAsked, false);
  },
};
