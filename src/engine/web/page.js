// What the game asks of its page (src/engine/web/*.cpp), part of the program's own script. tools/web/boot.js has made Module.boot:
// the files, the content that has arrived, and the page's own words.

Module.page = {
  stop() {
    Module.pauseMainLoop?.();
    this.sound.context?.suspend();
  },

  // Pictures: asked for once, fetched, unpacked by the browser beside us, taken once.
  pictures: new Map(),
  addressOf: file => 'pictures/' + file.replace('.page', '.webp'),
  hasPicture(file, isDrawn) {
    const address = this.addressOf(file);
    if (!this.pictures.has(file)) {
      this.pictures.set(file, null);
      Module.boot
        .pictureOf(address)
        .then(bitmap => this.pictures.set(file, bitmap))
        .catch(() => {
          Module.boot.here.delete(address);
          Module.boot.coming.delete(address);
          Module.boot.damaged.add(address);
          setTimeout(() => this.pictures.delete(file), 1000);
        }); // damaged on its way
    }
    const isHere = this.pictures.get(file) != null && this.mayOpen(address);
    this.lacks ||= isDrawn && !isHere;
    return isHere;
  },
  // Behind the start screen everything waits for its pictures, and so for the levels, too. What it shows and asks itself doesn't.
  mayOpen(address) {
    return this.turns >= 0 || Module.boot.first.includes(address) || Module.boot.hasLevels;
  },
  takePicture(file) {
    const bitmap = this.pictures.get(file);
    this.pictures.delete(file); // its file stays: the line may be down when it is needed again, and the browser's own store cleared
    return bitmap;
  },
  isFetched(file) {
    const address = this.addressOf(file);
    if (!Module.boot.here.has(address)) Module.boot.want(address);
    return Module.boot.here.has(address) && this.mayOpen(address);
  },

  // The mix goes out in pieces, each joined to the one before to the sample. They are sent well before their time, so that a long turn
  // tears no hole; what begins meanwhile is laid over those that are on their way.
  sound: {
    context: null,
    end: 0,
    ahead: 0,
    lastTurn: 0,
    open(rate) {
      if (!window.AudioContext) return; // some strict browsers have none: there the game is silent
      const context = (this.context = new AudioContext({ sampleRate: rate }));
      const wake = () => {
        if (context.state != 'running' && !document.hidden) context.resume();
      }; // browsers wait for the first tap
      for (const event of ['mousedown', 'pointerup', 'touchend', 'keydown']) addEventListener(event, wake, true);
    },
    // From when on it can still be changed: the browser's own thread is ahead of its clock, and the clock may stand during a turn.
    soon() {
      const { currentTime, baseLatency } = this.context;
      if (this.clock != currentTime) {
        this.clock = currentTime;
        this.clockReadAt = performance.now();
      }
      const since = Math.min((performance.now() - this.clockReadAt) / 1000, 0.05); // from then on it is the sound that stands still
      return currentTime + since + 0.01 + 2 * (baseLatency || 0.01);
    },
    framesWanted() {
      // -1: nobody hears it
      const now = performance.now() / 1000,
        turn = now - this.lastTurn;
      this.ahead = Math.min(1, Math.max(0.3, turn < 1 ? 3 * turn : 0, this.ahead * 0.998)); // a longer one was none: the page was hidden
      this.lastTurn = now;
      if (this.context?.state != 'running') return -1;
      const { sampleRate, currentTime } = this.context,
        soon = this.soon();
      if (this.end < soon) this.end = Math.ceil(soon * sampleRate) / sampleRate;
      return Math.max(0, Math.ceil((currentTime + this.ahead - this.end) * sampleRate));
    },
    framesToCome() {
      return this.context?.state == 'running' ? Math.max(0, Math.floor((this.end - this.soon()) * this.context.sampleRate)) : 0;
    },
    play(mix, frames, back) {
      // back: so many frames before the end
      const { context } = this,
        piece = context.createBuffer(2, frames, context.sampleRate),
        source = context.createBufferSource(),
        at = this.end - back / context.sampleRate;
      for (const side of [0, 1]) for (let i = 0, to = piece.getChannelData(side); i < frames; ++i) to[i] = mix[2 * i + side];
      source.buffer = piece;
      source.connect(context.destination);
      const late = Math.max(0, this.soon() - 0.01 - at); // mixing took too long: the rest still fits
      source.start(at + late, late);
      this.end = Math.max(this.end, at + frames / context.sampleRate);
    },
  },

  // Of the notch and the round corners, and how dense the screen is: in pixels of the device. No browser tells the size of its
  // screen; what it calls a pixel is about as large on all phones, and on all tablets.
  inset: side => parseFloat(getComputedStyle(document.getElementById('insets'))['padding' + side]) * devicePixelRatio,
  dpi() {
    const isPhone = Math.min(screen.width, screen.height) < 600;
    return devicePixelRatio * (matchMedia('(pointer: coarse)').matches ? (isPhone ? 160 : 132) : 96);
  },

  // Some browsers tell little. Most call every card by the same name, unless they are asked for the true one.
  async machine() {
    const phone = await navigator.userAgentData?.getHighEntropyValues?.(['model']).catch(() => null),
      { userAgent, userAgentData, platform, hardwareConcurrency, deviceMemory } = navigator,
      about = key => GLctx.getParameter(GLctx[key]),
      unmasked = about('RENDERER')?.startsWith('WebKit') && GLctx.getExtension('WEBGL_debug_renderer_info');
    return {
      model: phone?.model,
      system: userAgent.match(/\((.*?)\)/)?.[1], // "Linux; Android 10; K"
      systemFamily: userAgentData?.platform || platform,
      processors: hardwareConcurrency,
      megabytes: 1024 * (deviceMemory || 0),
      card: unmasked ? GLctx.getParameter(unmasked.UNMASKED_RENDERER_WEBGL) : about('RENDERER'),
      cardVendor: unmasked ? GLctx.getParameter(unmasked.UNMASKED_VENDOR_WEBGL) : about('VENDOR'),
      cardLibrary: 'WebGL',
      cardVersion: about('VERSION'),
    };
  },

  // A browser opens its keyboard and the full screen only as a finger or a button goes up. The game has heard of it as it came down.
  pointer: '', // mouse or touch: what was used last; on some computers a pen is a mouse
  isDown: false,
  button: 0, // which one went down last
  cancelling: new AbortController(),
  asFingerGoes(act) {
    const { signal } = this.cancelling;
    if (this.isDown) addEventListener(this.pointer == 'mouse' ? 'mouseup' : 'touchend', act, { once: true, capture: true, signal });
    else if (this.grant) this.wishes.push(act);
    else act();
  },
  // Safari opens windows and copies only for what a finger or a key has set off, and the game's turn comes later. But it trusts the frames
  // that are asked for meanwhile.
  wishes: [],
  grant: null,
  trustFrames() {
    let frames = 60;
    const grant = () => {
      if (this.grant != grant) return; // somebody has tapped again
      for (const act of this.wishes.splice(0)) act();
      if (--frames) requestAnimationFrame(grant);
      else this.grant = null;
    };
    requestAnimationFrame((this.grant = grant));
  },

  // A phone lies on its side then, where it lets us.
  setFull(on) {
    const page = document.documentElement;
    this.asFingerGoes(async () => {
      try {
        if (!on) return await (document.exitFullscreen || document.webkitExitFullscreen)?.call(document);
        await (page.requestFullscreen || page.webkitRequestFullscreen)?.call(page);
        await screen.orientation?.lock?.('landscape');
      } catch (error) {
        console.info(error.message);
      }
    });
  },

  // Letters are written into a field of the page, unseen over the game's: for it a phone shows its keyboard, and there a computer puts
  // accents together, and the words of other scripts.
  type(x, y, width, height) {
    this.stopTyping();
    const byMouse = this.pointer == 'mouse';
    const field = (this.field = Object.assign(document.body.appendChild(document.createElement('input')), {
      autocapitalize: 'off',
      autocomplete: 'off',
      spellcheck: false,
    }));
    field.style.cssText = `position:fixed;opacity:0;font-size:16px;border:0;left:${100 * x}%;top:${100 * y}%;width:${100 * width}%;height:${100 * height}%`;
    field.setAttribute('autocorrect', 'off');
    if (byMouse) field.style.pointerEvents = 'none'; // the game places its caret, and selects
    let heard = (field.value = '\u200b'); // something to delete
    // Letters may change after they were written: by a phone's dictionary, or by a key that is held until it offers accents.
    const hear = () => {
      const before = [...heard],
        now = [...field.value].filter(letter => _PageCanWrite(letter.codePointAt())); // the game takes no others
      if (now.join('') != field.value) field.value = now.join(''); // or Backspace would find them here
      let same = 0;
      while (same < now.length && now[same] == before[same]) ++same;
      for (let gone = before.length - same; gone > 0; --gone) _PagePresses(8);
      for (const letter of now.slice(same)) this.call(_PageTypes, letter);
      heard = field.value ||= '\u200b';
    };
    // A phone's keyboard holds on to each word until it is done: there the game hears its letters at once. Elsewhere it only shows them.
    field.oninput = ({ isComposing }) => {
      if (isComposing && byMouse) this.call(_PageComposes, field.value.slice(heard.length));
      else hear();
    };
    field.addEventListener('compositionend', () => {
      this.call(_PageComposes, '');
      hear();
    });
    field.onkeydown = event => {
      if (event.key == 'Enter' && !event.code) _PagePresses(13); // a key of its own is heard anyway
      const isForWord = event.isComposing || event.keyCode == 229; // it chooses among words, or takes one back
      if (isForWord || (event.key == 'Backspace' && !hasControl)) event.stopPropagation(); // the game hears what it does here
      else if (event.metaKey || /^(Home|End|Page.*|Delete)$/.test(event.key)) event.preventDefault(); // only the game's caret moves
    };
    field.onkeypress = event => event.stopPropagation(); // or each letter would come twice
    this.asFingerGoes(() => field.focus());
  },
  stopTyping() {
    this.field?.remove();
    this.field = null;
  },
  call(f, text) {
    const place = stringToNewUTF8(text);
    f(place);
    _free(place);
  },

  add(files) {
    for (const [path, bytes] of files) {
      FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
      FS.writeFile(path, bytes, { canOwn: true });
    }
  },

  // The loading bar goes once a picture has been drawn that lacks nothing.
  turns: 0,
  lacks: false,
  density: devicePixelRatio,
  endTurn() {
    if (this.density != devicePixelRatio) {
      this.density = devicePixelRatio; // the window has moved to another screen, and no browser says so
      dispatchEvent(new Event('resize'));
    }
    const lacks = this.lacks;
    this.lacks = false;
    if (this.turns < 0 || ++this.turns < 3 || lacks) return;
    this.turns = -1;
    Module.boot.shown();
  },

  // The player's folder. Files lie in memory, and each also with Module.boot.disk, which keeps a write before it returns. What is
  // finished counts: a file that takes its name (AtomicWrite), or one that is closed. *.tmp is never kept.
  keep(folder, disk, isKept) {
    FS.mkdirTree(folder);
    const root = FS.mount(MEMFS, {}, folder);
    const pathOf = (node, name = '') => (FS.getPath(node) + '/' + name).slice(folder.length + 1).replace(/\/$/, '');
    const write = (path, node) => {
      if (path.endsWith('.tmp') || !isKept(path)) return;
      const bytes = MEMFS.getFileDataAsTypedArray(node);
      let text = '';
      for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode.apply(null, bytes.subarray(at, at + 8192));
      try {
        disk.write(path, text);
      } catch {
        throw new FS.ErrnoError(51 /* ENOSPC */);
      }
    };
    const wrap = node => {
      const inFolder = node.node_ops,
        inFile = node.stream_ops;
      if (FS.isDir(node.mode)) {
        node.node_ops = {
          ...inFolder,
          mknod: (parent, name, mode, dev) => wrap(inFolder.mknod(parent, name, mode, dev)),
          rename(from, to, name) {
            // of files; no folder is ever renamed
            const old = pathOf(from);
            write(pathOf(to, name), from); // first: if it fails, nothing has changed
            inFolder.rename(from, to, name);
            disk.remove(old);
          },
          unlink(parent, name) {
            disk.remove(pathOf(parent, name));
            inFolder.unlink(parent, name);
          },
        };
      } else if (FS.isFile(node.mode)) {
        node.stream_ops = {
          ...inFile,
          write(stream, ...rest) {
            stream.node.isChanged = true;
            return inFile.write(stream, ...rest);
          },
          close({ node }) {
            if (node.isChanged) {
              node.isChanged = false;
              write(pathOf(node), node);
            }
          },
        };
      }
      return node;
    };
    for (const [path, text] of disk.files) {
      this.add([[folder + '/' + path, Uint8Array.from(text, letter => letter.charCodeAt(0))]]);
      FS.utime(folder + '/' + path, disk.timeOf(path), disk.timeOf(path)); // some go when they are old
    }
    const all = node => {
      for (const child of Object.values(wrap(node).contents))
        if (FS.isDir(child.mode)) all(child);
        else wrap(child);
    };
    all(root);
  },
};

for (const event of ['pointerdown', 'pointerup', 'pointercancel'])
  addEventListener(
    event,
    ({ type, target, pointerType, pointerId, button }) => {
      Module.page.isDown = type == 'pointerdown';
      if (Module.page.isDown) Module.page.button = button;
      if (!Module.page.isDown || pointerType != 'mouse') return;
      if (target == Module.canvas) target.setPointerCapture(pointerId);
      Module.page.field?.blur(); // a word that isn't finished is written before the click is heard
      Module.page.field?.focus();
    },
    true,
  );

// Not of the whole page: beside the canvas a browser makes a mouse's click of each tap, too.
Module.canvas.addEventListener('mousedown', event => {
  Module.page.pointer = 'mouse';
  if (Module.page.field) event.preventDefault(); // or the canvas would take the keys from it; not every version of SDL sees to that
});
Module.canvas.addEventListener('touchstart', () => (Module.page.pointer = 'touch'));

// Who goes to another tab or window with the button down lets go there, and no browser says so. By then the game has dropped the press.
addEventListener('blur', () =>
  setTimeout(() => {
    if (Module.page.isDown) document.dispatchEvent(new MouseEvent('mouseup', { button: Module.page.button }));
    Module.page.isDown = false;
  }),
);

// For a swipe back, a notice that is pulled down or a call the system takes a finger away. SDL will say that it was lifted, as in a tap.
addEventListener(
  'touchcancel',
  ({ changedTouches }) => {
    Module.page.cancelling.abort();
    Module.page.cancelling = new AbortController();
    if (Module.calledRun) for (const { identifier } of changedTouches) _PageCancels(identifier);
  },
  true,
);

for (const event of ['mouseup', 'touchend', 'keydown']) addEventListener(event, () => Module.page.trustFrames(), true);
const openWindow = window.open; // as SDL does, in the game's turn
// Some apps that show pages show one only: there the game makes way, and starts again when the player comes back. Not where a window has
// opened before: browsers refuse the second of two quick taps.
let opensWindows = false;
window.open = (...address) =>
  Module.page.asFingerGoes(() => {
    opensWindows = !!openWindow(...address) || opensWindows;
    if (!opensWindows) location.assign(address[0]);
  });

// SDL keeps from the browser all that it hears. These are the game's own; to reload, to go back or to zoom is the browser's.
// Letters go by their code, as SDL takes them: Ctrl+S has the same on a Russian keyboard, and under Caps Lock. What is written is the
// field's: some versions of SDL would keep the number pad from it.
let hasControl = false;
const isForGame = ({ key, keyCode, ctrlKey, metaKey, altKey, shiftKey }) =>
  ctrlKey || metaKey
    ? /^(Arrow.*|Backspace|Delete)$/.test(key) || (!shiftKey && /[ACPSXYZ]/.test(String.fromCharCode(keyCode)))
    : !(altKey || /^F([2-9]|1\d)$/.test(key) || (Module.page.field && key.length == 1));
for (const event of ['keydown', 'keyup'])
  addEventListener(
    event,
    event => {
      hasControl = event.ctrlKey || event.metaKey;
      if (!isForGame(event)) event.preventDefault = () => {};
      // Windows says Ctrl where it means AltGr. The letter comes as text, and must not select or copy anything before.
      if (event.key.length == 1 && event.getModifierState('AltGraph')) event.stopImmediatePropagation();
    },
    true,
  );
addEventListener(
  'wheel',
  event => {
    if (event.ctrlKey) {
      event.stopImmediatePropagation();
      if (!hasControl) event.preventDefault(); // fingers that pinch a trackpad; the page would grow under them
    }
    // In steps of a wheel. Some versions of SDL make them of deltaY only; what comes in a unit that they don't know all take as it is.
    const { deltaX, deltaY, deltaMode } = event,
      step = [100, 3, 1 / 80][deltaMode]; // pixels, lines, pages
    Object.defineProperties(event, { deltaX: { value: deltaX / step }, deltaY: { value: deltaY / step }, deltaMode: { value: 3 } });
  },
  { capture: true, passive: false },
);
// What is dragged out of the page follows along its edge.
addEventListener(
  'mousemove',
  event => {
    const within = (place, size) => ({ value: Math.min(Math.max(place, 0), size - 1) });
    if (event.buttons)
      Object.defineProperties(event, { clientX: within(event.clientX, innerWidth), clientY: within(event.clientY, innerHeight) });
  },
  true,
);
addEventListener('paste', event => {
  const text = event.clipboardData.getData('text');
  event.preventDefault();
  Module.page.call(_PageIsGiven, text);
  if (!hasControl) Module.page.call(_PageTypes, text); // by a phone's menu, not by a key that the game hears, too
});

// The canvas has as many pixels as it covers on the screen, or the browser would smear them. SDL counts on "resize", so this goes before
// it; it takes the page's pixels for whole ones, and would leave a black line at the top where they aren't.
const fit = () => {
  const page = document.documentElement.getBoundingClientRect(),
    counted = { left: 0, top: 0 };
  for (const side of ['width', 'height']) {
    counted[side] = Math.ceil(page[side]);
    Module.canvas.style[side] = (Math.floor(counted[side] * devicePixelRatio) + 0.05) / devicePixelRatio + 'px';
  }
  Module.canvas.getBoundingClientRect = () => counted;
};
fit();
addEventListener('resize', fit, true);
// A phone that was turned may tell where its notch is only after its size.
const reshape = () => {
  if (Module.calledRun) _PageChangesShape();
};
addEventListener('resize', reshape);
new ResizeObserver(reshape).observe(document.getElementById('insets'), { box: 'border-box' });
document.addEventListener('visibilitychange', () => {
  if (Module.calledRun && !Module.boot.failed) _PageHides(document.hidden); // failed: another page may play by now
});
addEventListener('unhandledrejection', event => {
  if (Module.calledRun) Module.page.call(_PageLogs, String(event.reason));
});

// After a long sleep the graphics card may have forgotten all that it was given.
Module.canvas.addEventListener('webglcontextlost', event => event.preventDefault());
Module.canvas.addEventListener('webglcontextrestored', () => _PageIsEmpty());

Module.preRun = [
  () => {
    Module.page.add(Module.boot.content);
    Module.boot.content = null;
    JSEvents.removeAllHandlersOnTarget = () => {}; // with an old graphics context the page's fingers would go
    // What was fetched from servers would fill it. The events' list is small, and holds until the server answers.
    const isFetched = path => /^(BundleEventCache|RemoteContent)\//.test(path);
    Module.page.keep('/player', Module.boot.disk, path => !isFetched(path) || path.endsWith('/events.json'));
  },
];
Module.arguments = ['--data', '/player', ...Module.boot.options];
