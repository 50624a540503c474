// node check.js WORDS MODULES BUILD MAKE…   checks the page in Chromium, and what needs no browser in Node
// WORDS    runs only the checks that contain these words in their name or topic; empty: all
// MODULES  the folder of the npm packages; without it, this only makes sure that there is such a check
// BUILD    the folder of the web build
// MAKE…    the command that makes the files of the page, for tools/web/serve.js
//
// Each topic is a file next to this one: a table of checks. A check is a function that throws an error if something is wrong; what it
// returns is printed. Each opens its own page, in a window with its own storage, so none depends on another.
const os = require('os'),
  { Browser, Tab } = require('./browser.js');
const [, , words, modules, build, ...make] = process.argv;
const topics = ['start', 'game', 'page', 'disk', 'replays', 'downloads'];
const limit = 300; // s for one check, however busy or small the machine is
let browser;
const startBrowser = () => (browser ||= new Browser(modules, build, make));

function prefetchNothing() {
  const nothing = { get: () => [0, 1, 2].map(() => [[], []]), set() {} };
  addEventListener('DOMContentLoaded', () => Object.defineProperty(boot, 'ahead', nothing));
}

// Without a GPU, each frame takes much of a processor.
function drawLess() {
  const { requestAnimationFrame } = window;
  window.requestAnimationFrame = turn => setTimeout(() => requestAnimationFrame(turn), 50);
}

async function run({ name, check }) {
  const begun = performance.now(),
    tabs = [];
  let window, timer;
  const web = {
    build,
    make,
    serve: page => startBrowser().serve(page),
    openWindow: async () => (window ||= await startBrowser().openWindow()),
    // Opens a page of the web build in a new tab, and waits for the game's start screen. Tabs of the same check share their storage.
    // Drawing and downloading take most of the time. So a page has few pixels, and prefetches files only if the check says so.
    open: async (page, { starts = true, prefetches = false, address, before = [], size } = {}) => {
      const tab = await new Tab().open(await web.openWindow(), address || (await web.serve(page)), {
        size: { deviceScaleFactor: 0.5, ...size },
        before: prefetches ? before : [prefetchNothing, ...(page == 'page' ? [drawLess] : []), ...before],
      });
      tabs.push(tab);
      await (starts ? tab.start() : tab.page.goto(tab.address));
      return tab;
    },
  };
  const late = new Promise((_, fail) => (timer = setTimeout(() => fail(Error(`not finished after ${limit} s`)), 1000 * limit)));
  const print = (result, said) =>
    console.log(`${result}${((performance.now() - begun) / 1000).toFixed(1).padStart(6)} s  ${name}${said ? `: ${said}` : ''}`);
  try {
    print('ok    ', await Promise.race([check(web), late]));
  } catch (error) {
    print('FAILED', error.message);
    for (const tab of tabs) console.log(await tab.describe());
    process.exitCode = 1;
  }
  clearTimeout(timer);
  await window?.close();
}

(async () => {
  const all = topics.flatMap(topic => Object.entries(require(`./${topic}.js`)).map(([name, check]) => ({ topic, name, check }))),
    chosen = all.filter(({ topic, name }) => `${topic}: ${name}`.toLowerCase().includes(words.toLowerCase()));
  if (!chosen.length) {
    console.log(`No check of the web page contains "${words}". These can be chosen, also by topic:`);
    for (const { topic, name } of all) console.log(`${topic}: ${name}`);
    process.exit(1);
  }
  if (!modules) return;
  // The start is measured alone, because the other checks would slow it down.
  const isMeasured = ({ topic }) => topic == 'start';
  for (const one of chosen.filter(isMeasured)) await run(one);
  // More than four pages at a time would only wait for each other, because Chromium draws all of them in one thread.
  const others = chosen.filter(one => !isMeasured(one)),
    runNext = async () => {
      while (others.length) await run(others.shift());
    };
  await Promise.all(Array.from({ length: Math.min(4, os.availableParallelism()) }, runNext));
  await browser?.close();
  process.exit();
})();
