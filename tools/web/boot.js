'use strict';
// Brings the program and its content side by side, shows how far they are, and starts it. What the game asks of its page from then
// on stands in src/engine/web/page.js. Names hold the hash of what is inside: whatever a browser has once, it never fetches again.
const $ = id => document.getElementById(id),
  dataOf = id => JSON.parse($(id).textContent);
const FILES = dataOf('files'),
  TEXTS = dataOf('texts');
const memo = {
  // small things about this browser, if it keeps any
  get(key) {
    try {
      return localStorage.getItem('cloverbay-' + key);
    } catch {
      return null;
    }
  },
  set(key, value) {
    try {
      localStorage.setItem('cloverbay-' + key, value);
    } catch {}
  },
};
const language = () => [memo.get('language'), navigator.language.slice(0, 2), 'en'].find(name => TEXTS[name]),
  say = key => TEXTS[language()][key];

const boot = {
  launch: dataOf('launch'),
  options: dataOf('options'),
  content: [],
  disk: null,

  // What the game tells: its language, when nothing more opens by itself in town, when a level is under way, and for scripts that the
  // page's owner has added, what was won and bought, and its log. With `answer` it is a question to them.
  hear(event, data, answer) {
    if (event == 'language') {
      memo.set(event, data);
      return boot.labels();
    }
    if (event == 'rest') return boot.askToKeep();
    // A level that one leaves is lost, and on a phone held upright the way back begins on the board's outermost pieces: the browser asks.
    if (event == 'inLevel') return (window.onbeforeunload = data ? () => true : null);
    if (event == 'copied')
      return Module.page.asFingerGoes(() => navigator.clipboard?.writeText(data).catch(error => console.info(error.message)));
    dispatchEvent(new CustomEvent('cloverbay', { detail: { event, data, answer } }));
    if (event != 'log' && !answer) setTimeout(() => window.gtag?.('event', event, data)); // its errors are its own
  },

  // ---- what the page says itself
  labels() {
    document.documentElement.lang = language(); // the logo depends on it, too
    $('turn').children[1].textContent = say('turn');
    $('turn').children[2].textContent = say('upright');
  },
  panel(text, button, act) {
    $('note').hidden = true;
    $('wait').hidden = false;
    $('wait').style.opacity = 1;
    $('bar').hidden = !!button;
    $('tell').textContent = text;
    $('act').hidden = !button;
    $('act').textContent = button;
    $('act').onclick = act;
  },
  fail(text, detail = '', button = say('again'), act = () => location.reload()) {
    boot.failed = true;
    window.onbeforeunload = null;
    window.Module?.page?.stop();
    $('turn').hidden = true; // it would lie over what is said here
    boot.panel(`${text}\n${detail}`, button, act);
  },
  stopped: detail => boot.fail(say('stopped'), detail),
  note(text, button, act = () => {}, place = '') {
    // over the game, which goes on
    const [words, answer] = $('note').children;
    $('note').className = place;
    $('note').hidden = false;
    words.textContent = text;
    answer.textContent = button;
    answer.onclick = () => {
      $('note').hidden = true;
      act();
    };
  },

  // ---- files
  cutAt: 0, // since then nothing has come of what the player waits for
  parts: 0, // that have come, of any file
  coming: new Map(),
  here: new Set(),
  lastInLine: null,
  damaged: new Set(), // the browser's own store would hand them out like that for ever
  load(name, priority = 'auto') {
    // once, also when the game wants what is being fetched ahead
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
  // The browser unpacks pictures beside us; those of the start screen while the program is still on its way.
  first: FILES.first.flat(),
  early: new Map(),
  unpackPicture: blob => createImageBitmap(blob, { premultiplyAlpha: 'premultiply', colorSpaceConversion: 'none' }),
  pictureOf(name) {
    const picture = boot.early.get(name) || boot.want(name).then(boot.unpackPicture);
    boot.early.delete(name); // whoever takes it closes it
    return picture;
  },
  // For the game itself. While that waits for something, it has the line to itself.
  wanted: new Set(),
  want(name) {
    const coming = boot.load(name);
    if (!boot.wanted.has(name)) coming.then(() => boot.wanted.delete(name));
    boot.wanted.add(name);
    return coming;
  },
  lost: new Set(), // asked for in vain, while others may well come: nobody waits for those
  async letGameGoFirst(name) {
    const isBehind = () => !boot.wanted.has(name) && [...boot.wanted].some(wanted => !boot.lost.has(wanted));
    while (isBehind()) await new Promise(done => setTimeout(done, 200));
  },
  // Until it is there. As soon as the line is back, the next try is made. What the browser has once is good, whatever the server says.
  async insist(name, priority, take, hear = () => {}) {
    for (let wait = 500; ; wait = Math.min(2 * wait, 30000)) {
      if (priority == 'low') await boot.letGameGoFirst(name);
      // What has been broken off twice comes one after the other: side by side none might ever be done before the next break.
      let done = () => {};
      if (wait > 1000) {
        const before = boot.lastInLine;
        boot.lastInLine = new Promise(go => (done = go));
        await before;
      }
      const stop = new AbortController();
      const isAwaited = () => priority != 'low' || boot.wanted.has(name);
      let length = 0,
        hasAnswer = false,
        silence = 0,
        heard = boot.parts;
      // When the line falls silent we ask again, and give a server that hasn't answered yet more time with each try; but not for ever: a
      // question that a tunnel has swallowed gets no answer behind it. While other files come, this one waits for its turn. Only seconds in
      // which we could listen count: while the program begins, what comes has to wait.
      const listening = setInterval(() => {
        silence = heard == boot.parts ? silence + 1 : 0;
        heard = boot.parts;
        if (silence > 10 + (length ? 0 : Math.min(wait, 4000) / 250)) stop.abort();
      }, 1000);
      try {
        const reply = await fetch(name, { priority, cache: boot.damaged.has(name) ? 'reload' : 'force-cache', signal: stop.signal });
        // Some servers send their first page for what has gone; others call every file a page. It counts once it has proved no good.
        const isPage = reply.headers.get('Content-Type')?.startsWith('text/html');
        if (reply.status == 404 || (isPage && boot.damaged.has(name))) boot.askForRelease();
        boot.damaged.add(name); // until it has proved good
        if (reply.ok) {
          const body = reply.body.getReader();
          const parts = new ReadableStream({
            async pull(out) {
              const { done, value } = await body.read().catch(error => {
                boot.damaged.delete(name); // what came before the line broke is good: most browsers go on from there
                throw error;
              });
              if (done) return out.close();
              hear((length += value.length));
              ++boot.parts;
              boot.lost.delete(name);
              if (isAwaited()) boot.cutAt = 0;
              out.enqueue(value);
            },
            cancel: reason => body.cancel(reason),
          });
          const taken = await take(new Response(parts, reply));
          boot.damaged.delete(name);
          return taken;
        }
        hasAnswer = true;
      } catch {
      } finally {
        clearInterval(listening);
        done();
      }
      if (boot.damaged.has(name) || (!length && wait > 1000)) boot.lost.add(name);
      if (isAwaited()) boot.cutAt ||= performance.now();
      // A server in trouble is asked more and more rarely; a weak line is tried often, since no browser tells that it is back.
      const pause = hasAnswer ? wait : Math.min(wait, 4000);
      await new Promise(done => {
        setTimeout(done, pause);
        addEventListener('online', done, { once: true });
      });
    }
  },
  // A file has gone: most likely there is a new release, whose files have other names.
  async askForRelease() {
    // The very address that would be loaded again: a proxy may keep an older page for a link with a query.
    const page = await fetch('', { cache: 'no-cache' }).then(
      reply => (reply.ok ? reply.text() : FILES.release), // between two releases a folder may be empty
      () => FILES.release,
    );
    if (page.includes(FILES.release) || boot.failed) return;
    if ($('wait').hidden) boot.note(say('release'), say('load'), () => location.reload());
    else location.reload(); // nobody plays yet
  },
  // What is packed comes in pieces: a line that breaks takes only a few away. The start asks for all of them at once, since the graphics
  // card will hold us up; of what is fetched ahead little is to be before what the game asks for.
  join(names, priority, hear, type = '') {
    const unzip = reply => new Response(reply.body.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
    const fetchAfter = async (before, name) => {
      if (before) await before;
      return new Uint8Array(await boot.insist(name, priority, unzip, hear?.(name)));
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
  async unpack(names, priority, hear) {
    // length of the list, the list, the files
    const bytes = new Uint8Array(await boot.join(names, priority, hear).arrayBuffer()),
      length = new DataView(bytes.buffer).getUint32(0, true);
    let at = 4 + length;
    return JSON.parse(new TextDecoder().decode(bytes.subarray(4, at))).map(([path, size]) => [
      '/content/' + path,
      bytes.subarray(at, (at += size)),
    ]);
  },
  hasLevels: false, // all but the first; nothing behind the start screen opens without them (page.js)
  // While the player looks round: what the first hour needs, then everything else, so that a line that breaks later on is no trouble.
  async fetchAhead() {
    if (!boot.hasLevels) Module.page.add(await boot.levels);
    boot.hasLevels = true;
    const [back, list] = boot.ahead[+Module._WantsDensePages()];
    if (boot.isBack) list.unshift(...back);
    let runners = 3; // for small files; a slow line has one, so that little is before what the game asks for
    const next = async () => {
      for (let name; (name = list.shift());) {
        await boot.letGameGoFirst();
        const begun = performance.now(),
          coming = Array.isArray(name) ? boot.unpack(name, 'low').then(files => Module.page.add(files)) : boot.load(name, 'low');
        let isHere = false;
        const comes = coming.then(() => (isHere = true));
        // A few that are lost keep nobody. Where many are, the line is down or a new release is there: more would only be asked in vain.
        const isLost = () => boot.lost.size < 5 && [name].flat().some(file => boot.lost.has(file));
        while (!isHere && !isLost()) await Promise.race([comes, new Promise(done => setTimeout(done, 200))]);
        if (performance.now() - begun > 500 && runners > 1) return --runners;
      }
    };
    next();
    next();
    next();
  },

  // The first picture of the game takes the bar's place.
  shown() {
    performance.mark('shown');
    boot.early.clear(); // what isn't seen yet would only take memory
    boot.fetchAhead();
    $('wait').style.opacity = 0;
    setTimeout(() => {
      $('wait').hidden = !boot.failed;
    }, 300);
    boot.tellOfForgetting();
  },
  // Firefox keeps what a page writes in a private window, until that is closed; but it gives it no folder there.
  async tellOfForgetting() {
    const isPrivate = navigator.storage?.getDirectory?.().then(
      () => false,
      error => error.name == 'SecurityError',
    );
    if (boot.disk.isKept && !(await isPrivate)) return;
    boot.hasAsked = true;
    boot.note(say(boot.disk.isKept ? 'keepsNothing' : 'noCookies'), say('ok')); // an ordinary window may forbid it, too
  },
  // Some browsers clear what a page keeps, after a week without a visit even. Who has come to his town is told once, unless his
  // promises not to. Firefox puts that question to the player, and leaves the full screen for it: he is to know what it is about.
  hasAsked: false,
  async askToKeep() {
    const isFirefox = 'mozInnerScreenX' in window;
    if (boot.hasAsked || (isFirefox && document.fullscreenElement)) return;
    boot.hasAsked = true;
    if (memo.get('told') || (await navigator.storage?.[isFirefox ? 'persisted' : 'persist']?.())) return;
    const agree = () => {
      memo.set('told', 1);
      if (isFirefox) navigator.storage?.persist();
    };
    boot.note(say('mayClear'), say('ok'), agree, 'town');
    const shownAt = performance.now();
    const makeWay = () => {
      // for what lies under it; who has hardly seen it sees it again at the next visit
      if ($('note').firstChild.textContent != say('mayClear')) return;
      $('note').hidden = true;
      if (performance.now() - shownAt > 5000) memo.set('told', 1);
    };
    $('canvas').addEventListener('pointerdown', makeWay, { once: true });
  },
};
boot.labels();
$('turn').hidden = !!memo.get('upright'); // who has chosen so isn't asked again
$('turn').children[2].onclick = () => {
  $('turn').hidden = true;
  memo.set('upright', 1);
};
$('canvas').oncontextmenu = () => false;
// Safari lets two fingers enlarge any page, on a trackpad too, and over the game none could take that back.
for (const event of ['touchstart', 'gesturestart'])
  addEventListener(event, event => event.touches?.length == 1 || event.preventDefault(), { passive: false });
// Only what leaves its program stops the game. Its address doesn't tell: scripts of an app that shows the page bear ours, and in Firefox
// the program has none. What fails while the program is still under way hasn't left it: it was a listener that the program called.
addEventListener('error', event => {
  const isOfProgram = error => error?.stack?.includes('wasm-function');
  if (!boot.failed && isOfProgram(event.error) && !isOfProgram(Error())) boot.stopped(event.message);
});

// Safari keeps a page that one leaves, without its lock, and shows it again as it was. Meanwhile others may have played.
addEventListener('pageshow', event => {
  if (!event.persisted) return;
  window.onbeforeunload = null;
  location.reload();
});

// One page plays, so that two never write the same save. Whoever wants to play here takes it over; the other one stops.
const hold = options =>
  new Promise(resolve => {
    if (!navigator.locks) return resolve(true); // only pages without https lack them
    let isOurs = false;
    navigator.locks
      .request('cloverbay', options, lock => {
        resolve((isOurs = !!lock));
        return lock && new Promise(() => {});
      })
      .catch(({ name }) => {
        if (!isOurs) return resolve(name == 'SecurityError'); // where nothing may be kept, nobody may lock either
        boot.fail(say('goesOn'), '', say('here'), () => {
          history.replaceState('here', '');
          location.reload();
        });
      });
  });

(async () => {
  // A link may hold a name and password. Nothing can be fetched from there; but the browser knows them now.
  if (new URL(document.baseURI).username) return location.replace(location.origin + location.pathname + location.search);
  if (typeof WebAssembly != 'object' || typeof DecompressionStream != 'function') return boot.fail(say('tooOld'));
  const got = {};
  const moveBar = name => length => {
    got[name] = Math.max(length, got[name] || 0); // a line that breaks takes nothing back
    $('bar').firstChild.style.width = (100 * Object.values(got).reduce((a, b) => a + b)) / FILES.size + '%';
  };
  const isDense = Math.min(innerWidth / 1920, innerHeight / 1080) * devicePixelRatio > 1.5; // as in src/engine/web/Page.cpp
  document.documentElement.className = isDense ? 'x2' : 'x1';
  for (const picture of FILES.first[+isDense]) {
    const coming = boot.load(picture);
    boot.early.set(picture, coming.then(boot.unpackPicture));
    boot.early.get(picture).catch(() => {}); // damaged: the game asks again
    coming.then(blob => {
      const look = `url(${URL.createObjectURL(blob)})`; // for what the page itself shows until then (make-page.py)
      document.documentElement.style.setProperty('--' + picture.replace(/[^a-z0-9]/g, '-'), look);
    });
  }
  const [program, texts] = FILES.start; // pictures first, everything sets off at once; the graphics card may hold us up next
  const coming = Promise.all([
    WebAssembly.compileStreaming(boot.join(program, 'high', moveBar, 'application/wasm')),
    boot.unpack(texts, 'high', moveBar),
  ]);
  coming.catch(() => {});
  const line = setInterval(() => {
    if ($('act').hidden) $('tell').textContent = boot.cutAt ? say('offline') : '';
  }, 1000);

  const gl = document.createElement('canvas').getContext('webgl');
  if (!gl) {
    clearInterval(line);
    return boot.fail(say('tooOld'));
  }
  gl.getExtension('WEBGL_lose_context')?.loseContext();
  const takesOver = history.state == 'here';
  history.replaceState(null, '');
  const steals = { steal: true };
  // A page that has just been closed may hold it a moment longer.
  const patience = new AbortController();
  setTimeout(() => patience.abort(), 2000);
  if (!(await hold(takesOver ? steals : { ifAvailable: true })) && !(await hold({ signal: patience.signal }))) {
    await new Promise(go => boot.panel(say('otherTab'), say('here'), go));
    await hold(steals);
    boot.panel('');
  }
  boot.disk = await openDisk(); // not before: the other page may have written until now
  boot.isBack = boot.disk.files.size > 0;
  const [module, content] = await coming;
  boot.levels = boot.unpack(FILES.levels, 'high'); // while the program begins, the line would be idle
  if (boot.options.length) {
    // a developer's start may lead anywhere
    content.push(...(await boot.levels));
    boot.hasLevels = true;
  }
  clearInterval(line);
  $('tell').textContent = '';
  boot.content = content;
  const bytesOf = name => content.find(([path]) => path == '/content/' + name)[1],
    textOf = name => new TextDecoder().decode(bytesOf(name));
  document.fonts.add(new FontFace('game', bytesOf('font.ttf')));
  boot.ahead = JSON.parse(textOf('ahead.json'));
  window.Module = {
    canvas: $('canvas'),
    boot,
    preRun: [],
    arguments: [],
    printErr: line => {
      (/^(ERROR|FATAL)/.test(line) ? console.error : console.info)(line);
      boot.hear('log', line);
    },
    instantiateWasm(imports, use) {
      WebAssembly.instantiate(module, imports)
        .then(made => use(made, module))
        .catch(error => {
          boot.stopped(error.message); // a phone may have too little memory
          throw error; // for the log
        });
      return {};
    },
  };
  document.head.append(Object.assign(document.createElement('script'), { textContent: textOf('program.js') }));
})().catch(error => {
  if (error instanceof WebAssembly.CompileError) boot.fail(say('tooOld'));
  else if (error.name == 'QuotaExceededError') boot.fail(say('full'));
  else boot.stopped(error.message);
});
