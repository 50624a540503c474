// Stores the game's files in this browser, by path. Every write goes to two places. localStorage has it as soon as the call returns, so it
// survives however the page is closed. But if the browser crashes, localStorage loses its last seconds, so IndexedDB flushes the same data
// to the disk.
//
// Each write has a number, so that the newest version of each file can be found at the start. When a file is removed, its number
// is kept for one day and then deleted. Otherwise the numbers would fill localStorage after some months and delay the start,
// because the game removes many files: each batch of analytics reports is a file until it is sent.
//
// While this page sleeps, the player may open the game in another page. When this page wakes up, it may still write old data,
// because it is notified of the other page late or, without https, never. So each page begins with a higher number than all
// earlier pages, and doesn't overwrite a file whose number is higher than its own. But it may notice such a file too late. So in
// IndexedDB, each page has keys of its own: "path\nfirst number".
async function openDisk() {
  const prefix = 'cloverbay/',
    files = new Map(),
    numbers = new Map();
  let store,
    base,
    isFull = false, // whether the disk is full; localStorage then reports no error, but loses what is written
    last = 0;
  try {
    store = localStorage;
  } catch {} // this browser forbids localStorage
  const take = (path, number, text) => {
    last = Math.max(last, number);
    if ((numbers.get(path) || 0) >= number) return;
    numbers.set(path, number);
    text == null ? files.delete(path) : files.set(path, text);
  };
  // A damaged file isn't missing: the game logs that it can't read it, and tells the player. Any other copy of the file has a higher number.
  const takeDamaged = (path, text) => take(path, 1, text);
  for (const key of Object.keys(store || {}).filter(key => key.startsWith(prefix))) {
    const path = key.slice(prefix.length),
      value = store.getItem(key),
      [, number, text] = /^(\d+)(?::([^]*))?$/.exec(value) || [];
    number ? take(path, +number, text) : takeDamaged(path, value);
  }
  const ask = request =>
    new Promise((done, fail) => {
      request.onsuccess = () => done(request.result);
      request.onerror = event => {
        event.preventDefault(); // otherwise one failed request would abort the whole transaction
        fail(request.error);
      };
    });
  // In some browsers, IndexedDB never replies, so this gives up after five seconds. It uses five short timers, because the phone
  // may sleep in the meantime: a single long timer would end as soon as the phone wakes up, before the reply can arrive.
  const silence = async () => {
    for (let i = 0; i < 5; ++i) await new Promise(done => setTimeout(done, 1000));
    throw Error('IndexedDB is silent');
  };
  const open = async () => {
    const request = indexedDB.open('cloverbay', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('files');
    return Promise.race([ask(request), silence()]);
  };
  const noteRoom = error => {
    isFull = error?.name == 'QuotaExceededError';
  };
  try {
    base = await open();
    const all = () => base.transaction('files').objectStore('files'),
      read = async place => {
        try {
          const entry = await ask(all().get(place));
          return entry ? [place, ...entry] : []; // none: another page has just removed it
        } catch {
          await ask(all().count()); // throws if the connection is lost; otherwise only this entry is damaged
          takeDamaged(place.split('\n')[0], '');
          return [];
        }
      },
      found = await Promise.all((await ask(all().getAllKeys())).map(read)),
      clearing = base.transaction('files', 'readwrite'),
      old = clearing.objectStore('files'),
      newest = new Map();
    for (const [place, number, text] of found.filter(([place]) => place).sort(([, a], [, b]) => a - b)) {
      const path = place.split('\n')[0];
      if (newest.has(path)) old.delete(newest.get(path));
      newest.set(path, place);
      take(path, number, text);
    }
    // Numbers contain the time. A number that is more than a day in the future was made while the clock was wrong, and also
    // counts as old. The old numbers of removed files are deleted from IndexedDB first, and only then from localStorage.
    // Otherwise a removed file could reappear if the browser is closed in between.
    const isOld = number => Math.abs(number - 1000 * Date.now()) > 86400e6,
      forgotten = [...numbers].filter(([path, number]) => !files.has(path) && isOld(number));
    for (const [path] of forgotten) if (newest.has(path)) old.delete(newest.get(path));
    clearing.oncomplete = () => {
      for (const [path, number] of forgotten) if (numbers.get(path) == number) store?.removeItem(prefix + path);
    };
  } catch (error) {
    // localStorage alone is enough, because it contains everything. But a browser that starts on a full disk clears localStorage and can't
    // open IndexedDB. A new game begun in that state would later replace the player's old save.
    noteRoom(error);
    if ((isFull || base) && !store?.getItem(prefix + 'page')) throw error;
    base = null;
  }
  // This page's first number. The random part is for browsers without locks, where two pages may get here at the same time.
  const first = (last = Math.max(last + 1e6, 1000 * Date.now()) + Math.floor(1000 * Math.random()));

  // Each write starts immediately: if the browser crashes later in the same frame, the file is already stored. Only while eight
  // writes are running, further ones are collected and then written together.
  const waiting = new Map();
  let underWay = 0,
    isOpening = false;
  const flush = () => {
    if (underWay >= 8 || isOpening || !waiting.size) return;
    let change;
    try {
      change = base.transaction('files', 'readwrite', { durability: 'strict' });
    } catch {
      // The browser has closed the database, so it is opened again. That happens if the disk is full or the tab has slept.
      isOpening = true;
      open()
        .catch(noteRoom)
        .then(again => {
          isOpening = false;
          base = again;
          if (base) flush();
        });
      return;
    }
    const sent = [...waiting];
    for (const [path, value] of sent) change.objectStore('files').put(value, `${path}\n${first}`);
    waiting.clear();
    ++underWay;
    change.oncomplete = change.onabort = ({ type }) => {
      noteRoom(change.error);
      --underWay;
      if (type == 'complete') return flush();
      for (const [path, value] of sent) if (numbers.get(path) == value[0]) waiting.set(path, value); // the next write includes these files
    };
    change.commit?.();
  };
  const put = (path, text) => {
    if (parseInt(store?.getItem(prefix + path)) > last) return;
    const number = ++last;
    let hasRoom = !isFull;
    try {
      store?.setItem(prefix + path, text == null ? `${number}` : `${number}:${text}`);
    } catch {
      // localStorage holds 5 million characters; IndexedDB has more room. The file's older version stays in localStorage: better than none.
      hasRoom &&= base;
    }
    waiting.set(path, [number, text]);
    numbers.set(path, number);
    flush();
    if (!hasRoom && text != null) throw Error('The browser has no room left for saves');
  };
  // Stores a number of this page. The next page then starts with a higher number, even if it opens at the same moment or the
  // clock was set back.
  put('page', null);
  if (!(store?.getItem(prefix + 'page') > first)) store = null; // localStorage accepts no writes
  return {
    files,
    timeOf: path => numbers.get(path) / 1000, // when the page that wrote the file was opened, in ms since 1970
    isKept: !!(store || base),
    write: put,
    remove: path => {
      if (numbers.has(path)) put(path, null);
    },
  };
}
