'use strict';
// Downloads the program and its content in parallel, shows the progress, and starts the game. Everything that the game calls on its page
// afterwards is in src/engine/web/page.js. File names contain a hash of the content, so a browser never downloads the same file twice.
const $ = id => document.getElementById(id),
  dataOf = id => JSON.parse($(id).textContent);
const FILES = dataOf('files'),
  TEXTS = dataOf('texts');
const memo = {
  // Small settings that are kept in this browser, if it allows that.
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
  say = key => TEXTS[language()][key],
  showLanguage = () => (document.documentElement.lang = language()); // the logo depends on it

const boot = {
  ...downloads,
  launch: dataOf('launch'),
  options: dataOf('options'),
  first: FILES.first.flat(), // the pictures of the start screen and its dialogs
  content: [],
  disk: null,
  isSynced: false,

  // Receives the game's events. The page itself handles "language", "synced" (whether a game server has the progress, too), "rest" (nothing
  // more opens by itself in the town), "inLevel" (whether a level is being played) and "copied" (text for the clipboard). All others, such
  // as won levels, purchases and the log, go to scripts that the page's owner has added. With `answer`, the event is a question to these
  // scripts.
  hear(event, data, answer) {
    if (event == 'language') {
      memo.set(event, data);
      return showLanguage();
    }
    if (event == 'synced') return (boot.isSynced = data);
    if (event == 'rest') return boot.isSynced || boot.askToKeep();
    // Leaving the page loses the level, and on a phone held upright the gesture for "back" begins on the board's outermost pieces. So the
    // browser asks first.
    if (event == 'inLevel') return (window.onbeforeunload = data ? () => true : null);
    if (event == 'copied')
      return Module.page.asFingerGoes(() => navigator.clipboard?.writeText(data).catch(error => console.info(error.message)));
    dispatchEvent(new CustomEvent('cloverbay', { detail: { event, data, answer } }));
    // Called later, so that gtag's errors don't reach the game.
    if (event != 'log' && !answer) setTimeout(() => window.gtag?.('event', event, data));
  },

  // ---- messages of the page itself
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
    boot.panel(`${text}\n${detail}`, button, act);
  },
  stopped: detail => boot.fail(say('stopped'), detail),
  note(text, button, act = () => {}, place = '') {
    // Shows a message with a button, while the game goes on.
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

  // Called when the game has drawn its first screen, which replaces the progress bar.
  shown() {
    performance.mark('shown');
    boot.early.clear(); // pictures that aren't shown yet would only take memory
    boot.fetchAhead();
    $('wait').style.opacity = 0;
    setTimeout(() => {
      $('wait').hidden = !boot.failed;
    }, 300);
    if (!boot.isSynced) boot.tellOfForgetting();
  },
  // Tells the player if this browser won't keep the saves. In a private window, Firefox stores what a page writes until the window is
  // closed; the only sign of that is that it refuses getDirectory().
  async tellOfForgetting() {
    const isPrivate = navigator.storage?.getDirectory?.().then(
      () => false,
      error => error.name == 'SecurityError',
    );
    if (boot.disk.isKept && !(await isPrivate)) return;
    boot.hasAsked = true;
    // If nothing can be stored at all, the window needn't be private: the player may have forbidden cookies.
    boot.note(say(boot.disk.isKept ? 'keepsNothing' : 'noCookies'), say('ok'));
  },
  // Safari deletes a page's data after a week without a visit. Unless it promises to keep the data, players who have reached their town are
  // told once. Firefox asks for the player's permission before it promises, and its question ends full-screen mode. So our note comes first
  // and explains it.
  hasAsked: false,
  async askToKeep() {
    const isFirefox = 'mozInnerScreenX' in window;
    if (boot.hasAsked || (isFirefox && document.fullscreenElement)) return;
    boot.hasAsked = true;
    if (memo.get('told') || (await navigator.storage?.[isFirefox ? 'persisted' : 'persist']?.())) return;
    const isSafari = 'GestureEvent' in window;
    if (!isFirefox && !isSafari) return; // the others delete data only when the disk is full, however long the player stays away
    const agree = () => {
      memo.set('told', 1);
      if (isFirefox) navigator.storage?.persist();
    };
    boot.note(say('mayClear'), say('ok'), agree, 'town');
    const shownAt = performance.now();
    const makeWay = () => {
      // Closes the note, which covers a part of the town. If it was visible for less than 5 s, it is shown again at the next visit.
      if ($('note').firstChild.textContent != say('mayClear')) return;
      $('note').hidden = true;
      if (performance.now() - shownAt > 5000) memo.set('told', 1);
    };
    $('canvas').addEventListener('pointerdown', makeWay, { once: true });
  },
};
showLanguage();
$('canvas').oncontextmenu = () => false;
// In Safari, two fingers can zoom any page, also on a trackpad. The player couldn't undo that, because the game covers the page and
// receives all gestures. So this prevents it.
for (const event of ['touchstart', 'gesturestart'])
  addEventListener(event, event => event.touches?.length == 1 || event.preventDefault(), { passive: false });
// Stops the game if the wasm program has ended with an error. Errors of other scripts don't stop it. We recognise the program's
// errors by their stack. The script's address doesn't help: scripts that an embedding app injects have our address, and in
// Firefox the program has none.
//
// If the program is also in this listener's own stack, it is still running: only a script that it has called has failed.
addEventListener('error', event => {
  const isOfProgram = error => error?.stack?.includes('wasm-function');
  if (boot.failed || !isOfProgram(event.error) || isOfProgram(Error())) return;
  boot.stopped(event.message);
  boot.hear('log', `ERROR ${event.message}\n${event.error.stack}`);
});

// When the player leaves the page, Safari may keep it without its lock, and later show it again as it was. Another page may have saved
// something in the meantime, so this one is loaded again.
addEventListener('pageshow', event => {
  if (!event.persisted) return;
  window.onbeforeunload = null;
  location.reload();
});

// Only one page plays at a time, so that two never write the same save. A new page can take over the lock; then the old one stops.
const hold = options =>
  new Promise(resolve => {
    if (!navigator.locks) return resolve(true); // only pages without https have no locks
    let isOurs = false;
    navigator.locks
      .request('cloverbay', options, lock => {
        resolve((isOurs = !!lock));
        return lock && new Promise(() => {});
      })
      .catch(({ name }) => {
        // Browsers that forbid storage forbid locks, too. The page then runs without a lock.
        if (!isOurs) return resolve(name == 'SecurityError');
        boot.fail(say('goesOn'), '', say('here'), () => {
          history.replaceState('here', '');
          location.reload();
        });
      });
  });

// Returns once this page may play. If another one is playing, the player chooses between them.
async function becomeOnlyPage() {
  const takesOver = history.state == 'here'; // the player has chosen this page, which was loaded again for that
  history.replaceState(null, '');
  const steals = { steal: true };
  // A page that has just been closed may keep the lock for a moment.
  const patience = new AbortController();
  setTimeout(() => patience.abort(), 2000);
  if ((await hold(takesOver ? steals : { ifAvailable: true })) || (await hold({ signal: patience.signal }))) return;
  await new Promise(go => boot.panel(say('otherTab'), say('here'), go));
  await hold(steals);
  boot.panel('');
}

// Loads the pictures of the start screen and its dialogs.
function loadFirstPictures() {
  const isDense = scale => scale * devicePixelRatio > 1.5; // as in src/engine/draw/Screen.cpp
  const [wide, high] = [innerWidth / 1920, innerHeight / 1080];
  const screen = isDense(Math.min(wide, high)) ? 1 : isDense(high) && innerWidth < innerHeight ? 2 : 0;
  document.documentElement.className = 'screen-' + screen;
  for (const picture of FILES.first[screen]) {
    const coming = boot.load(picture);
    boot.early.set(picture, coming.then(boot.unpackPicture));
    boot.early.get(picture).catch(() => {}); // the picture is damaged; the game will request it again
    coming.then(blob => {
      const look = `url(${URL.createObjectURL(blob)})`; // for the page's own loading screen, see make-page.py
      document.documentElement.style.setProperty('--' + picture.replace(/[^a-z0-9]/g, '-'), look);
    });
  }
}

// Loads the program and the texts, and moves the bar. Returns the program's module, and the list of files.
function loadProgram() {
  const got = {};
  const moveBar = name => length => {
    got[name] = Math.max(length, got[name] || 0); // a download that starts again doesn't move the bar back
    $('bar').firstChild.style.width = (100 * Object.values(got).reduce((a, b) => a + b)) / FILES.size + '%';
  };
  const [program, texts] = FILES.start;
  return Promise.all([
    WebAssembly.compileStreaming(boot.join(program, 'high', moveBar, 'application/wasm')),
    boot.unpack(texts, 'high', moveBar),
  ]);
}

function hasWebGL() {
  const gl = document.createElement('canvas').getContext('webgl');
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  return !!gl;
}

function startGame(module, content) {
  const bytesOf = name => content.find(([path]) => path == '/content/' + name)[1],
    textOf = name => new TextDecoder().decode(bytesOf(name));
  boot.content = content;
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
          throw error; // so that the error is logged
        });
      return {};
    },
  };
  document.head.append(Object.assign(document.createElement('script'), { textContent: textOf('program.js') }));
}

async function start() {
  // A link may contain a user name and password. fetch() refuses such an address, but the browser has remembered both by now.
  if (new URL(document.baseURI).username) return location.replace(location.origin + location.pathname + location.search);
  if (typeof WebAssembly != 'object' || typeof DecompressionStream != 'function') return boot.fail(say('tooOld'));
  // All downloads start now, those of the pictures first, because creating the WebGL context may block the page.
  loadFirstPictures();
  const coming = loadProgram();
  coming.catch(() => {});
  if (!hasWebGL()) return boot.fail(say('tooOld'));
  const sign = setInterval(() => {
    if ($('act').hidden) $('tell').textContent = boot.cutAt ? say('offline') : '';
  }, 1000);
  await becomeOnlyPage();
  boot.disk = await openDisk(); // not earlier, because another page may have written files until now
  boot.isBack = boot.disk.files.size > 0;
  const [module, content] = await coming;
  boot.levels = boot.unpack(FILES.levels, 'high'); // requested now, because the connection would be idle while the program starts
  if (boot.options.length) {
    // Developer options can open any part of the game, so all levels must be loaded before it starts.
    content.push(...(await boot.levels));
    boot.hasLevels = true;
  }
  clearInterval(sign);
  $('tell').textContent = '';
  startGame(module, content);
}
start().catch(error => {
  if (error instanceof WebAssembly.CompileError) boot.fail(say('tooOld'));
  else if (error.name == 'QuotaExceededError') boot.fail(say('full'));
  else boot.stopped(error.message);
});
