// Tests tools/web/disk.js, which stores the game's files in the browser, with faults that real browsers have. Each case runs in the
// browser. It returns true, or something that explains the failure.
const path = require('path'),
  { equal } = require('assert');

const tools = () => {
  const { now } = Date,
    { setTimeout } = window,
    { open } = IDBFactory.prototype;
  window.setTimeout = (act, ms) => setTimeout(act, 100 * ms); // on a busy machine, IndexedDB may reply later than openDisk() expects
  window.visit = (day = 0, hasBase = true) => {
    Date.now = () => now() + day * 86400e3;
    IDBFactory.prototype.open = hasBase ? open : null;
    return openDisk();
  };
  window.soon = () => new Promise(done => setTimeout(done, 100)); // long enough for the browser to report an aborted transaction
  window.isRefused = act => {
    try {
      act();
    } catch {
      return true;
    }
    return false;
  };
  window.fill = () => {
    for (let length = 5 << 20, i = 0; length; ++i) if (isRefused(() => (localStorage[i] = 'x'.repeat(length)))) length >>= 1;
  };
  window.fail = () => {
    throw Error('closed');
  };
  window.failFull = () => {
    throw new DOMException('', 'QuotaExceededError');
  };
};

const cases = {
  'if localStorage is full and IndexedDB has a damaged entry, the save is found and the next one is stored': async () => {
    (await visit()).write('save', 'mine');
    fill();
    const { get } = IDBObjectStore.prototype;
    let damaged;
    IDBObjectStore.prototype.getAll = fail; // a single damaged entry makes it fail
    IDBObjectStore.prototype.get = function (place) {
      if (place.startsWith('save')) damaged ||= place;
      return get.call(this, place == damaged ? fail : place);
    };
    const disk = await visit(),
      found = disk.files.get('save');
    disk.write('save', 'next');
    localStorage.clear();
    return [found, (await visit()).files.get('save')].join() == 'mine,next';
  },

  'a save that is damaged in both places reaches the game, which reports it, but a good copy is preferred': async () => {
    const { get } = IDBObjectStore.prototype,
      found = [];
    (await visit()).write('save', 'mine');
    localStorage['cloverbay/save'] = 'x';
    found.push((await visit()).files.get('save'));
    IDBObjectStore.prototype.get = function (place) {
      return get.call(this, place.startsWith('save') ? fail : place);
    };
    found.push((await visit()).files.get('save'));
    localStorage.clear();
    found.push((await visit()).files.get('save'));
    return found.join() == 'mine,x,' && found[2] == '';
  },

  'a file that another page removes while this one starts is missing, not damaged': async () => {
    const { getAllKeys } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.getAllKeys = function () {
      this.transaction.db.transaction('files', 'readwrite').objectStore('files').clear(); // runs after this request
      return getAllKeys.call(this);
    };
    (await visit()).write('save', 'mine');
    await soon();
    localStorage.clear();
    return !(await visit()).files.has('save');
  },

  // On a slow phone, or after a phone has slept, a timer may fire before IndexedDB replies.
  'a save that is only in IndexedDB is found, however late IndexedDB replies': async () => {
    const { setTimeout } = window;
    (await visit()).write('save', 'mine');
    for (let late = 0; late < 4; ++late) {
      localStorage.clear();
      let timers = 0;
      window.setTimeout = (act, ms) => (timers++ == late ? act() : setTimeout(act, ms));
      if ((await visit()).files.get('save') != 'mine') return `timer ${late}`;
    }
    return true;
  },
  'if the only save is in IndexedDB, which fails, the page reports an error instead of starting a new player': async () => {
    const { open } = IDBFactory.prototype,
      { get } = IDBObjectStore.prototype;
    (await visit()).write('save', 'mine');
    localStorage.clear();
    const isStopped = () =>
      openDisk().then(
        () => false,
        () => true,
      );
    IDBFactory.prototype.open = failFull;
    const stops = [await isStopped()];
    IDBFactory.prototype.open = open;
    IDBObjectStore.prototype.get = function (place) {
      const request = get.call(this, place);
      this.transaction.db.close();
      this.transaction.abort();
      return request;
    };
    stops.push(await isStopped());
    IDBObjectStore.prototype.get = get;
    return [...stops, (await visit()).files.get('save')].join() == 'true,true,mine';
  },

  'if there is no room for a save, the old one stays and the game gets an error': async () => {
    await allow(1);
    const disk = await visit();
    disk.write('save', 'old');
    fill();
    let isTold;
    for (let i = 0; !isTold && i < 100; ++i) {
      await soon();
      isTold = isRefused(() => disk.write('save', 'new'.repeat(1000)));
    }
    return isTold && (await visit()).files.get('save') == 'old';
  },
  'if the disk is full at the start, the save is found, and the next write gives an error': async () => {
    (await visit()).write('save', 'mine');
    IDBFactory.prototype.open = failFull;
    const disk = await openDisk();
    return disk.files.get('save') == 'mine' && isRefused(() => disk.write('save', 'next'));
  },

  'a lost connection to IndexedDB is opened again, and not taken for a full disk': async () => {
    const disk = await visit(),
      { commit, abort } = IDBTransaction.prototype,
      { transaction } = IDBDatabase.prototype,
      { open } = IDBFactory.prototype,
      told = [];
    const write = async text => {
      told.push(isRefused(() => disk.write('save', text)));
      await soon();
    };
    IDBTransaction.prototype.commit = abort;
    disk.write('settings', 'some'); // fails and isn't repeated by the caller: the next successful write must include it
    await write('first');
    await write('second');
    IDBTransaction.prototype.commit = commit;
    IDBDatabase.prototype.transaction = IDBFactory.prototype.open = fail; // IndexedDB fails for a while
    await write('third');
    await write('fourth');
    IDBDatabase.prototype.transaction = transaction;
    IDBFactory.prototype.open = open;
    await write('fifth');
    localStorage.clear();
    const { files } = await visit();
    return [...told, files.get('save'), files.get('settings')].join() == 'false,false,false,false,false,fifth,some';
  },

  'the page notices a browser that stores nothing, but a full localStorage still counts as storage': async () => {
    (await visit(0, false)).write('save', 'mine');
    fill();
    const full = await visit(0, false);
    Storage.prototype.setItem = fail;
    localStorage.clear();
    const none = await visit(0, false);
    const isTold = isRefused(() => none.write('save', 'next')); // must not throw: that would mean that the disk is full
    return [full.isKept, full.files.get('save'), none.isKept, isTold].join() == 'true,mine,false,false';
  },

  'a removed file needs no room after a day, even if the clock was once years ahead': async () => {
    for (const before of [-3, 4000]) {
      await visit(before);
      const disk = await visit(-2);
      for (const file of ['report', 'save']) disk.write(file, 'some');
      disk.remove('report');
      await visit();
      const base = await new Promise(done => (indexedDB.open('cloverbay').onsuccess = ({ target }) => done(target.result))),
        request = base.transaction('files').objectStore('files').getAllKeys(),
        places = await new Promise(done => (request.onsuccess = () => done(request.result))),
        kept = [...Object.keys(localStorage), ...places].join();
      if (kept.match(/save/g)?.length != 2 || kept.includes('report')) return kept;
    }
    return true;
  },

  'a file that was removed while IndexedDB was unavailable stays removed': async () => {
    (await visit(-9)).write('report', 'some');
    (await visit(-8, false)).remove('report');
    await visit(-5, false);
    return !(await visit()).files.has('report');
  },

  // The loop often opens both pages in the same millisecond, which is the most difficult case.
  'a page that wakes up after another one has taken over overwrites none of its saves': async () => {
    const { getItem } = Storage.prototype;
    for (let i = 0; i < 60; ++i) {
      const sleeper = await visit(0, i % 2),
        next = await visit(0, i % 2);
      next.write('save', 'new' + i);
      if (i % 2) Storage.prototype.getItem = () => null; // this page can't see the other page's write yet
      sleeper.write('save', 'old');
      Storage.prototype.getItem = getItem;
      if ((await visit(0, i % 2)).files.get('save') != 'new' + i) return false;
    }
    return true;
  },
  'a page that wakes up can save again if the other page was closed before it had saved anything': async () => {
    for (const hasBase of [true, false]) {
      const first = await visit(-3, hasBase);
      first.write('save', 'old');
      await visit(0, hasBase);
      first.write('save', 'more');
      if ((await visit(0, hasBase)).files.get('save') != 'more') return `IndexedDB: ${hasBase}`;
    }
    return true;
  },
};

async function run(happens, { serve, openWindow }) {
  const address = await serve('page'),
    page = await (await openWindow()).newPage(),
    wire = await page.createCDPSession(),
    { origin } = new URL(address);
  await page.exposeFunction('allow', quotaSize => wire.send('Storage.overrideQuotaForOrigin', { origin, quotaSize }));
  await page.goto(address + 'NOTICES.txt'); // has the same storage as the game's page, but runs no scripts of its own
  await page.addScriptTag({ path: path.join(__dirname, '../../tools/web/disk.js') });
  await page.evaluate(tools);
  equal(await page.evaluate(happens), true);
}

module.exports = Object.fromEntries(Object.entries(cases).map(([name, happens]) => [name, web => run(happens, web)]));
