// Tests tools/web/downloads.js in Node. The clock, the server and the browser's cache are simulated, so an hour passes in milliseconds.
const fs = require('fs'),
  path = require('path'),
  vm = require('vm'),
  { deepEqual, equal, ok } = require('assert');
const script = fs.readFileSync(path.join(__dirname, '../../tools/web/downloads.js'), 'utf8');

// Opens a page on a connection that is described by `reply`. This function gets each request: its `name`, `cache` and `signal`, the time
// `at` which it is sent, and how many `tries` there were for this file. It returns the file's text, a status such as 404, a Response, or a
// promise of these. A network error is an exception.
function openPage(reply) {
  const requests = [],
    timers = new Set(),
    cache = new Map(); // like a browser's, it also contains failed replies
  let now = 1e6;
  const start = (act, ms = 0, every = 0) => {
    const timer = { act, at: now + ms, every };
    timers.add(timer);
    return timer;
  };
  const fetch = async (name, how) => {
    if (how.cache == 'force-cache' && cache.has(name)) return cache.get(name).clone();
    const request = { name, ...how, at: now, tries: requests.filter(request => request.name == name).length + 1 };
    requests.push(request);
    const cancelled = new Promise((_, fail) => how.signal?.addEventListener('abort', () => fail((request.cancelledAt = now)))),
      said = await Promise.race([reply(request), cancelled]);
    if (said instanceof Response) return said;
    cache.set(name, typeof said == 'number' ? new Response('', { status: said }) : new Response(said));
    return cache.get(name).clone();
  };
  const page = {
    requests,
    offers: [], // what the page has offered to the player
    busy: ms => (now += ms), // the page does something else: no timer runs meanwhile, and each runs only once afterwards
    wait: ms => new Promise(done => start(done, ms)),
    // Lets time pass until the promise is kept.
    async until(coming) {
      const end = now + 3600e3;
      let isKept = false;
      coming.then(() => (isKept = true));
      for (;;) {
        for (let i = 0; i < 3; ++i) await new Promise(setImmediate); // whatever needs no time happens first
        if (isKept) return coming;
        const [timer] = [...timers].sort((a, b) => a.at - b.at);
        if (!timer || timer.at > end) throw Error('it still has not happened after an hour');
        now = Math.max(now, timer.at);
        if (timer.every) timer.at = now + timer.every;
        else timers.delete(timer);
        timer.act();
      }
    },
    load: (name, take = reply => reply.text(), hear) => page.until(page.boot.insist(name, 'auto', take, hear)),
  };
  page.boot = vm.runInNewContext(`${script}; const boot = { ...downloads, ...page }; boot`, {
    page: { hasLevels: true, note: text => page.offers.push(text) },
    fetch,
    setTimeout: start,
    setInterval: (act, ms) => start(act, ms, ms),
    clearInterval: timer => timers.delete(timer),
    performance: { now: () => now },
    addEventListener() {},
    Module: { _WantsDensePages: () => false },
    FILES: { release: 'old' },
    $: () => ({ hidden: true }), // the progress bar: the game has started
    say: key => key,
    AbortController,
    ReadableStream,
    Response,
  });
  return page;
}
const noConnection = () => {
  throw Error('no connection');
};
const noReply = () => new Promise(() => {});
// The reply's first bytes arrive, and then what `next` does.
const begun = next => new Response(new ReadableStream({ start: out => out.enqueue(new Uint8Array(9)), pull: next }, { highWaterMark: 0 }));

module.exports = {
  async 'a file that was missing for a moment is requested again'() {
    const page = openPage(({ name, tries }) => (name && tries > 2 ? 'here' : 404));
    equal(await page.load('late.txt'), 'here');
  },
  async 'the page offers to reload only if there is a new release'() {
    const hosts = {
      'a new page': () => 'new',
      'a proxy that keeps the old page for this link': ({ name }) => (name ? 'new' : 'old'), // an empty name: with the link's query
      'a folder that is empty for a moment': () => 404,
      'no connection': noConnection,
    };
    const offering = [];
    for (const host in hosts) {
      const page = openPage(hosts[host]);
      await page.until(page.boot.askForRelease());
      if (page.offers.length) offering.push(host);
    }
    deepEqual(offering, ['a new page']);
  },
  async 'an HTML reply means a missing file, and maybe a new release, only if its content is damaged'() {
    const page = openPage(() => new Response('', { headers: { 'Content-Type': 'text/html; charset=utf-8' } })),
      steps = [];
    page.boot.askForRelease = () => steps.push('asks');
    await page.load('file', () => {
      if (steps.push('takes') == 1) throw Error('damaged');
    });
    deepEqual(steps, ['takes', 'asks', 'takes']);
  },

  async 'after a network error, the next try begins within 4 s, however many tries have failed'() {
    const page = openPage(({ tries }) => (tries < 10 ? noConnection() : 'here'));
    await page.load('file');
    const pauses = page.requests.slice(1).map(({ at }, i) => at - page.requests[i].at);
    ok(Math.max(...pauses) <= 4000, `pauses in ms: ${pauses}`);
  },
  async 'a request that gets no reply is cancelled within 30 s, however many tries have failed'() {
    const page = openPage(({ tries }) => (tries < 9 ? noConnection() : tries == 9 ? noReply() : 'here'));
    await page.load('file');
    const { at, cancelledAt } = page.requests[8];
    ok(cancelledAt - at < 30000, `${cancelledAt - at} ms`);
  },
  async 'a file that arrives while the page is busy is requested only once'() {
    const page = openPage(async () => {
      page.busy(60000);
      await page.wait(10);
      return 'here';
    });
    await page.load('file');
    equal(page.requests.length, 1);
  },
  async 'files that have failed twice are downloaded one after the other'() {
    let running = 0,
      most = 0;
    const page = openPage(async ({ tries }) => {
      if (tries < 3) noConnection();
      most = Math.max(most, ++running);
      await page.wait(5000);
      --running;
      return 'here';
    });
    await page.until(Promise.all(['a', 'b', 'c'].map(name => page.boot.load(name))));
    equal(most, 1);
  },
  async 'the connection counts as restored as soon as something arrives'() {
    const page = openPage(({ tries }) => (tries == 1 ? noConnection() : begun(() => page.wait(1000))));
    page.boot.insist('file', 'auto', reply => reply.text());
    await page.until(page.wait(100));
    const before = page.boot.cutAt;
    await page.until(page.wait(1000));
    deepEqual([before > 0, page.boot.cutAt], [true, 0]);
  },
  async "after a time-out or a broken connection, the browser's cache may still be used"() {
    const page = openPage(({ tries, signal }) => {
      if (tries == 3) return 'here';
      return begun(out => {
        if (tries == 2) return out.error(Error('broken'));
        return new Promise((_, fail) => (signal.onabort = fail));
      });
    });
    await page.load('file');
    deepEqual(
      page.requests.map(({ cache }) => cache),
      ['force-cache', 'force-cache', 'force-cache'],
    );
  },

  async 'on a slow connection, the files that the game waits for are loaded first, and none is requested twice'() {
    const steps = [];
    let first;
    const slow = () => {
      let parts = 0;
      return new ReadableStream({
        async pull(out) {
          await page.wait(1000);
          if (++parts < 40) return out.enqueue(new Uint8Array(9));
          steps.push('first is here');
          out.close();
        },
      });
    };
    const page = openPage(async ({ name }) => {
      if (name == 'lost') return 503;
      steps.push(name);
      if (name == 'first') return new Response(slow());
      if (name == 'queued') await first; // browsers send only six requests at a time
      return 'here';
    });
    page.boot.want('lost');
    first = page.boot.want('first');
    const ahead = page.boot.load('ahead', 'low');
    await page.until(Promise.all([page.boot.want('queued'), ahead]));
    deepEqual(steps, ['first', 'queued', 'first is here', 'ahead']);
  },
  async "a file that can't be loaded doesn't stop the prefetching of others, and the game learns that the connection is cut"() {
    const page = openPage(({ name }) => (name.includes('lost') ? noConnection() : 'here')),
      list = ['lost1', 'lost2', 'lost3', 'last'];
    page.boot.ahead = [[[], list]];
    page.boot.want('lost1');
    page.boot.fetchAhead();
    await page.until(page.wait(60000));
    deepEqual([page.boot.here.has('last'), page.boot.cutAt > 0], [true, true]);
  },
  async 'while the connection is down, only a few files are requested'() {
    const page = openPage(noConnection);
    page.boot.ahead = [[[], Array.from({ length: 50 }, (_, i) => `file${i}`)]];
    page.boot.fetchAhead();
    await page.until(page.wait(60000));
    const files = new Set(page.requests.map(({ name }) => name));
    ok(files.size < 12, `${files.size} files`);
  },
};
