// What the game keeps in this browser, by path. localStorage takes a write before it returns: it outlives the page, however that
// ends. But a browser that crashes loses its last seconds, so every write goes to IndexedDB as well, which tells the disk to
// hurry. Each is numbered: at the start the newest one counts. A removed file leaves its number, for a day: each report that was sent
// is one, and after some months they would hold up the start and fill localStorage.
//
// A page that slept while another one took over still writes something when it wakes, before it hears of that. So each page has
// higher numbers than those before it, and places of its own in IndexedDB: "path\nfirst number". In localStorage it leaves a mark,
// and a page that finds a newer one there writes there no more.
async function openDisk(name = 'cloverbay') {
  const prefix = name + '/',
    files = new Map(),
    numbers = new Map();
  let store,
    last = 0;
  try {
    store = localStorage;
    store.setItem(prefix, '');
    store.removeItem(prefix);
  } catch {
    store = null;
  } // this browser doesn't keep it
  const take = (path, number, text) => {
    last = Math.max(last, number);
    if ((numbers.get(path) || 0) >= number) return;
    numbers.set(path, number);
    text == null ? files.delete(path) : files.set(path, text);
  };
  for (const key of store ? Object.keys(store).filter(key => key.startsWith(prefix)) : []) {
    const [, number, text] = /^(\d+)(?::([^]*))?$/.exec(store.getItem(key)) || [];
    if (number) take(key.slice(prefix.length), +number, text);
  }
  const ask = request =>
    new Promise((done, fail) => {
      request.onsuccess = () => done(request.result);
      request.onerror = () => fail(request.error);
    });
  const open = () =>
    new Promise((done, fail) => {
      const request = indexedDB.open(name, 1);
      request.onupgradeneeded = () => request.result.createObjectStore('files');
      request.onsuccess = () => done(request.result);
      request.onerror = request.onblocked = fail;
      setTimeout(fail, 5000); // some browsers have been seen to say nothing at all
    }).catch(() => null);
  const dayAgo = 1000 * (Date.now() - 86400e3),
    isForgotten = path => !files.has(path) && numbers.get(path) < dayAgo;
  let base = await open();
  if (base) {
    const all = base.transaction('files').objectStore('files'),
      [places, values] = await Promise.all([ask(all.getAllKeys()), ask(all.getAll())]),
      old = base.transaction('files', 'readwrite').objectStore('files'),
      newest = new Map();
    for (const [place, value] of places.map((place, i) => [place, values[i]]).sort(([, a], [, b]) => a[0] - b[0])) {
      const path = place.split('\n')[0];
      if (newest.has(path)) old.delete(newest.get(path));
      newest.set(path, place);
      take(path, ...value);
    }
    for (const [path, place] of newest) if (isForgotten(path)) old.delete(place);
  }
  for (const path of numbers.keys()) if (isForgotten(path)) store?.removeItem(prefix + path);
  // Where the browser can't lock, two pages may come here side by side.
  const first = (last = Math.max(last + 1e6, 1000 * Date.now()) + Math.floor(1000 * Math.random()));

  // Each write sets off at once: a browser that dies in the midst of a turn has those before it. Only a crowd goes together.
  const waiting = new Map();
  let underWay = 0,
    isFull = false;
  const flush = () => {
    if (underWay >= 8 || !base || !waiting.size) return;
    let change;
    try {
      change = base.transaction('files', 'readwrite', { durability: 'strict' });
    } catch {
      // a browser may close it while the tab sleeps
      base = null;
      open().then(again => {
        base = again;
        flush();
      });
      return;
    }
    for (const [path, value] of waiting) change.objectStore('files').put(value, `${path}\n${first}`);
    waiting.clear();
    ++underWay;
    change.oncomplete = change.onabort = ({ type }) => {
      isFull = type == 'abort'; // localStorage doesn't tell of a full disk
      --underWay;
      flush();
    };
    change.commit?.();
  };
  const put = (path, text) => {
    const number = ++last;
    try {
      const isOver = store?.getItem(prefix + 'page') > first + 1;
      if (!isOver) store?.setItem(prefix + path, text == null ? `${number}` : `${number}:${text}`);
    } catch (error) {
      // it takes 5 million letters; there is more room in the other one
      if (!base) throw error;
      store.removeItem(prefix + path);
    }
    waiting.set(path, [number, text]);
    numbers.set(path, number);
    flush();
    if (isFull && text != null) throw Error('There is no room');
  };
  try {
    put('page', null); // so that the next page's numbers are higher, also in the same moment or when the clock is set back
  } catch {
    // there is no room
  }
  return {
    files,
    timeOf: path => numbers.get(path) / 1000, // when the page began that wrote it
    isKept: !!(store || base),
    write: put,
    remove: path => {
      if (numbers.has(path)) put(path, null);
    },
  };
}
