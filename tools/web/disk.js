// What the game keeps in this browser, by path. localStorage takes a write before it returns: it outlives the page, however that
// ends. But a browser that crashes loses its last seconds, so every write goes to IndexedDB as well, which tells the disk to
// hurry. Each is numbered: at the start the newer one counts. A removed file leaves its number.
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
  const base = await new Promise((done, fail) => {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => request.result.createObjectStore('files');
    request.onsuccess = () => done(request.result);
    request.onerror = request.onblocked = fail;
  }).catch(() => null);
  if (base) {
    const all = base.transaction('files').objectStore('files'),
      [paths, values] = await Promise.all([ask(all.getAllKeys()), ask(all.getAll())]);
    paths.forEach((path, i) => take(path, ...values[i]));
  }

  const waiting = new Map();
  let isBusy = false;
  const flush = () => {
    // all that has come together, in one go
    if (isBusy || !base || !waiting.size) return;
    isBusy = true;
    const change = base.transaction('files', 'readwrite', { durability: 'strict' });
    for (const [path, value] of waiting) change.objectStore('files').put(value, path);
    waiting.clear();
    change.oncomplete = change.onabort = () => {
      isBusy = false;
      flush();
    };
  };
  const put = (path, text) => {
    store?.setItem(prefix + path, text == null ? `${last + 1}` : `${last + 1}:${text}`); // throws when there is no room
    waiting.set(path, [++last, text]);
    numbers.set(path, last);
    flush();
  };
  return {
    files,
    isKept: !!(store || base),
    write: put,
    remove: path => {
      if (numbers.has(path)) put(path, null);
    },
  };
}
