// The part of `boot` (boot.js) that downloads the page's files, however weak the connection is. tests/web/downloads.js tests it in Node.
const downloads = {
  cutAt: 0, // when the files that the player waits for stopped arriving; 0: they still arrive
  parts: 0, // chunks received so far, of all files
  coming: new Map(),
  here: new Set(),
  lastInLine: null,
  // Files with damaged content. They are requested without the browser's cache, which would always return the damaged content again.
  damaged: new Set(),
  load(name, priority = 'auto') {
    // Loads each file only once, even if the game asks for one that is being prefetched.
    if (!boot.coming.has(name))
      boot.coming.set(
        name,
        boot.insist(name, priority, async reply => {
          const blob = await reply.blob();
          boot.here.add(name);
          return blob;
        }),
      );
    return boot.coming.get(name);
  },
  // The browser decodes pictures in the background. It decodes those of the start screen while the program is still being downloaded.
  early: new Map(),
  unpackPicture: blob => createImageBitmap(blob, { premultiplyAlpha: 'premultiply', colorSpaceConversion: 'none' }),
  pictureOf(name) {
    const picture = boot.early.get(name) || boot.want(name).then(boot.unpackPicture);
    boot.early.delete(name); // the caller closes the picture, so it can't be used twice
    return picture;
  },
  // Loads a file that the game needs now. Until it has arrived, no further prefetching begins.
  wanted: new Set(),
  want(name) {
    const coming = boot.load(name);
    if (!boot.wanted.has(name)) coming.then(() => boot.wanted.delete(name));
    boot.wanted.add(name);
    return coming;
  },
  lost: new Set(), // files that can't be loaded at the moment; prefetching of other files doesn't wait for them
  async letGameGoFirst(name) {
    const isBehind = () => !boot.wanted.has(name) && [...boot.wanted].some(wanted => !boot.lost.has(wanted));
    while (isBehind()) await new Promise(done => setTimeout(done, 200));
  },
  // Retries until the file has arrived; the next try begins as soon as the browser is online again.
  async insist(name, priority, take, onProgress = () => {}) {
    const isAwaited = () => priority != 'low' || boot.wanted.has(name);
    for (let wait = 500; ; wait = Math.min(2 * wait, 30000)) {
      if (priority == 'low') await boot.letGameGoFirst(name);
      const endTurn = wait > 1000 ? await boot.takeTurn() : () => {};
      let length = 0,
        hasAnswer = false;
      // A server that hasn't replied yet gets more time with each try, up to 26 seconds.
      const timeout = boot.stopIfSilent(() => 10 + (length ? 0 : Math.min(wait, 4000) / 250));
      try {
        const reply = await boot.request(name, priority, timeout.signal);
        if (reply.ok) {
          const parts = boot.partsOf(name, reply, part => {
            onProgress((length += part.length));
            if (isAwaited()) boot.cutAt = 0;
          });
          const taken = await take(new Response(parts, reply));
          boot.damaged.delete(name);
          return taken;
        }
        hasAnswer = true;
      } catch {
      } finally {
        timeout.end();
        endTurn();
      }
      if (boot.damaged.has(name) || (!length && wait > 1000)) boot.lost.add(name);
      if (isAwaited()) boot.cutAt ||= performance.now();
      // A server that returns errors gets fewer and fewer requests. A weak connection is tried often, because browsers don't report that it
      // has improved.
      const pause = hasAnswer ? wait : Math.min(wait, 4000);
      await new Promise(done => {
        setTimeout(done, pause);
        addEventListener('online', done, { once: true });
      });
    }
  },
  // Files that have failed twice are downloaded one after the other: in parallel, none might be complete before the connection breaks
  // again. Waits for a file's turn, and returns the function that ends it.
  async takeTurn() {
    const before = boot.lastInLine;
    let end;
    boot.lastInLine = new Promise(done => (end = done));
    await before;
    return end;
  },
  // Cancels a request if nothing has arrived for `limit()` seconds. While other files arrive, this one may just be queued, so we
  // wait. `silence` counts the timer's calls: while the program starts, the page is blocked, and that time mustn't count.
  stopIfSilent(limit) {
    const stop = new AbortController();
    let silence = 0,
      parts = boot.parts;
    const timer = setInterval(() => {
      silence = parts == boot.parts ? silence + 1 : 0;
      parts = boot.parts;
      if (silence > limit()) stop.abort();
    }, 1000);
    return { signal: stop.signal, end: () => clearInterval(timer) };
  },
  // A cached file is used even if the server's headers call it outdated: its name contains a hash of its content, so it never is.
  async request(name, priority, signal) {
    const reply = await fetch(name, { priority, cache: boot.damaged.has(name) ? 'reload' : 'force-cache', signal });
    // Some servers send their start page instead of a missing file; others declare every file to be HTML. Therefore, the type
    // HTML means a missing file only if the content has proved damaged before.
    const isPage = reply.headers.get('Content-Type')?.startsWith('text/html');
    if (reply.status == 404 || (isPage && boot.damaged.has(name))) boot.askForRelease();
    boot.damaged.add(name); // assumed until the content has proved intact
    return reply;
  },
  // The reply's content. `onPart` gets each part as it arrives.
  partsOf(name, reply, onPart) {
    const body = reply.body.getReader();
    return new ReadableStream({
      async pull(out) {
        const { done, value } = await body.read().catch(error => {
          // The connection has broken, but the part that has arrived is intact, and most browsers request only the rest.
          boot.damaged.delete(name);
          throw error;
        });
        if (done) return out.close();
        ++boot.parts;
        boot.lost.delete(name);
        onPart(value);
        out.enqueue(value);
      },
      cancel: reason => body.cancel(reason),
    });
  },
  // Called when a file is missing. Most likely there is a new release, whose files have other names.
  async askForRelease() {
    // Requests the page's address with its query, as a reload would. Without the query, a proxy might return a newer page than
    // a reload gets, and we would reload in vain.
    const page = await fetch('', { cache: 'no-cache' }).then(
      reply => (reply.ok ? reply.text() : FILES.release), // ignores errors: the folder may be empty while a release is installed
      () => FILES.release,
    );
    if (page.includes(FILES.release) || boot.failed) return;
    if ($('wait').hidden) boot.note(say('release'), say('load'), () => location.reload());
    else location.reload(); // the game hasn't started yet
  },
  // Packed files are split into pieces, so that a broken connection costs only a few of them. At the start, all pieces are
  // requested immediately and in parallel: soon the page is blocked while the WebGL context is created, and can't send requests.
  // Prefetching requests one piece at a time, so that files that the game needs don't have to wait for many others.
  join(names, priority, onProgress, type = '') {
    const unzip = reply => new Response(reply.body.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
    const fetchAfter = async (before, name) => {
      if (before) await before;
      return new Uint8Array(await boot.insist(name, priority, unzip, onProgress?.(name)));
    };
    const pieces = [];
    for (const name of names) pieces.push(fetchAfter(priority == 'low' && pieces[pieces.length - 1], name));
    const stream = new ReadableStream({
      async pull(out) {
        if (pieces.length) out.enqueue(await pieces.shift());
        else out.close();
      },
    });
    return new Response(stream, { headers: { 'Content-Type': type } });
  },
  async unpack(names, priority, onProgress) {
    // Format: the length of the list, the list as JSON, the files.
    const bytes = new Uint8Array(await boot.join(names, priority, onProgress).arrayBuffer()),
      length = new DataView(bytes.buffer).getUint32(0, true);
    let at = 4 + length;
    return JSON.parse(new TextDecoder().decode(bytes.subarray(4, at))).map(([path, size]) => [
      '/content/' + path,
      bytes.subarray(at, (at += size)),
    ]);
  },
  hasLevels: false, // whether all levels have arrived. Until then, every screen after the start screen waits (mayOpen in page.js)
  // Prefetches what the first hour needs, then everything else, so that a connection that breaks later does no harm.
  async fetchAhead() {
    if (!boot.hasLevels) Module.page.add(await boot.levels);
    boot.hasLevels = true;
    const [back, list] = boot.ahead[+Module._WantsDensePages()];
    if (boot.isBack) list.unshift(...back);
    let runners = 3; // parallel downloads; on a slow connection only one, so that files that the game needs don't wait for many others
    const next = async () => {
      for (let name; (name = list.shift());) {
        await boot.letGameGoFirst();
        const begun = performance.now(),
          coming = Array.isArray(name) ? boot.unpack(name, 'low').then(files => Module.page.add(files)) : boot.load(name, 'low');
        let isHere = false;
        const comes = coming.then(() => (isHere = true));
        // A few failed files don't hold up the rest. If there are many, the connection is down or there is a new release, and more requests
        // would only fail, too.
        const isLost = () => boot.lost.size < 5 && [name].flat().some(file => boot.lost.has(file));
        while (!isHere && !isLost()) await Promise.race([comes, new Promise(done => setTimeout(done, 200))]);
        if (performance.now() - begun > 500 && runners > 1) return --runners;
      }
    };
    next();
    next();
    next();
  },
};
