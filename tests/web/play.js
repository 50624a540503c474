// node play.js WAYS MODULES BUILD MAKE…   plays scripted playthroughs in Chromium, and saves pictures in shots/web
// WAYS     names of files in tests/scenarios, such as "shop tour"
// The others are explained in check.js.
const fs = require('fs'),
  path = require('path'),
  { Browser, Tab } = require('./browser.js');
const [, , ways, modules, build, ...make] = process.argv;
const shots = path.join(__dirname, '../../shots/web');

(async () => {
  const browser = new Browser(modules, build, make),
    address = await browser.serve('ways');
  fs.mkdirSync(shots, { recursive: true });
  for (const way of ways.split(' ')) {
    let picture = 0;
    const isTool = ['console', 'designer'].includes(way), // tools need a large window
      window = await browser.openWindow(),
      tab = await new Tab().open(window, address, {
        size: isTool ? { width: 1920, height: 1080 } : {},
        onPicture: (page, moment) =>
          page.screenshot({ path: path.join(shots, `${way}-${String(++picture).padStart(2, 0)}-${moment.replaceAll(/\W+/g, '-')}.png`) }),
      });
    const said = await tab
        .start()
        .then(() => tab.play(way))
        .catch(async error => `failed: ${error.message}\n${await tab.describe()}`),
      faults = tab.faults(),
      isGood = !said.startsWith('failed') && !faults.length;
    console.log([isGood ? `ok      ${said}` : `FAILED  ${said}`, ...faults.slice(0, 5)].join('\n'));
    if (!isGood) process.exitCode = 1;
    await window.close();
  }
  await browser.close();
  process.exit();
})();
