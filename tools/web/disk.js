// What the game keeps in this browser, by path. localStorage takes a write before it returns: it outlives the page, however that
// ends. But a browser that crashes loses its last seconds, so every write goes to IndexedDB as well, which tells the disk to
// hurry. Each is numbered: at the start the newest one counts. A removed file leaves its number, for a day: each report that was sent
// is one, and after some months they would hold up the start and fill localStorage.
//
// A page that slept while another one took over still writes something when it wakes, before it hears of that; without https it never
// does. So each page has higher numbers than those before it, and leaves a file alone that has a higher one. It may be late to see
// that: in IndexedDB it has places of its own, too, "path\nfirst number".
async function openDisk() {
  const prefix = 'cloverbay/',
    files = new Map(),
    numbers = new Map();
  let store,
    base,
    isFull = false, // the disk; localStorage says nothing then, and forgets what it took
    last = 0;
  try {
    store = localStorage;
  } catch {} // this browser doesn't keep it
  const take = (path, number, text) => {
    last = Math.max(last, number);
    if ((numbers.get(path) || 0) >= number) return;
    numbers.set(path, number);
    text == null ? files.delete(path) : files.set(path, text);
  };
  for (const key of Object.keys(store || {}).filter(key => key.startsWith(prefix))) {
    const [, number, text] = /^(\d+)(?::([^]*))?$/.exec(store.getItem(key)) || [];
    if (number) take(key.slice(prefix.length), +number, text);
  }
  const ask = request =>
    new Promise((done, fail) => {
      request.onsuccess = () => done(request.result);
      request.onerror = event => {
        event.preventDefault(); // the others may go well
        fail(request.error);
      };
    });
  // Some browsers have been seen to say nothing at all. Only seconds in which we could listen count: a phone may sleep.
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
          return [place, ...(await ask(all().get(place)))];
        } catch {
          await ask(all().count()); // fails as well if it isn't damaged, but the connection is lost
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
    // Or a day ahead: the clock was wrong then. localStorage forgets last, or what IndexedDB still has would come back.
    const isOld = number => Math.abs(number - 1000 * Date.now()) > 86400e6,
      forgotten = [...numbers].filter(([path, number]) => !files.has(path) && isOld(number));
    for (const [path] of forgotten) if (newest.has(path)) old.delete(newest.get(path));
    clearing.oncomplete = () => {
      for (const [path, number] of forgotten) if (numbers.get(path) == number) store?.removeItem(prefix + path);
    };
  } catch (error) {
    // localStorage has it all. But a browser that starts on a full disk empties that, and can't open IndexedDB: a town that is begun then
    // would take the old one's place for ever.
    noteRoom(error);
    if ((isFull || base) && !store?.getItem(prefix + 'page')) throw error;
    base = null;
  }
  // Where the browser can't lock, two pages may come here side by side.
  const first = (last = Math.max(last + 1e6, 1000 * Date.now()) + Math.floor(1000 * Math.random()));

  // Each write sets off at once: a browser that dies in the midst of a turn has those before it. Only a crowd goes together.
  const waiting = new Map();
  let underWay = 0,
    isOpening = false;
  const flush = () => {
    if (underWay >= 8 || isOpening || !waiting.size) return;
    let change;
    try {
      change = base.transaction('files', 'readwrite', { durability: 'strict' });
    } catch {
      // a browser may close it while the tab sleeps, and does on a full disk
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
      for (const [path, value] of sent) if (numbers.get(path) == value[0]) waiting.set(path, value); // for the next write to take along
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
      // It takes 5 million letters; there is more room in the other one. What it has of this file stays: better than none.
      hasRoom &&= base;
    }
    waiting.set(path, [number, text]);
    numbers.set(path, number);
    flush();
    if (!hasRoom && text != null) throw Error('There is no room');
  };
  put('page', null); // so that the next page's numbers are higher, also in the same moment or when the clock is set back
  if (!(store?.getItem(prefix + 'page') > first)) store = null; // it refuses everything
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
