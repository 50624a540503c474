// Module.page: everything that the game (src/engine/web/*.cpp) calls on its web page. This file is part of the program's own script.
// tools/web/boot.js has created Module.boot: the files, the content that has arrived, and the page's own texts.

Module.page = {
  stop() {
    Module.pauseMainLoop?.();
    this.sound.context?.suspend();
  },

  // Atlas pages: each is requested once, fetched and unpacked by the browser in the background, and passed to the game once.
  pictures: new Map(),
  addressOf: file => 'pictures/' + file.replace('.page', '.webp'),
  hasPicture(file, isDrawn) {
    const address = this.addressOf(file);
    if (!this.pictures.has(file)) {
      this.pictures.set(file, null);
      Module.boot
        .pictureOf(address)
        .then(bitmap => (this.pictures.has(file) ? this.pictures.set(file, bitmap) : bitmap.close()))
        .catch(() => {
          Module.boot.here.delete(address);
          Module.boot.coming.delete(address);
          Module.boot.damaged.add(address);
          setTimeout(() => this.pictures.delete(file), 1000);
        }); // the file was damaged in transit: it is fetched again
    }
    const isHere = this.pictures.get(file) != null && this.mayOpen(address);
    this.lacks ||= isDrawn && !isHere;
    return isHere;
  },
  // Each screen after the start screen waits for its images. These are held back until the levels have arrived, so that the screen waits
  // for the levels, too. Images of the start screen and its dialogs aren't held back.
  mayOpen(address) {
    return this.turns >= 0 || Module.boot.first.includes(address) || Module.boot.hasLevels;
  },
  // Returns the unpacked image and forgets it. Module.boot keeps the compressed file, because the connection may be down when the
  // image is needed again.
  takePicture(file) {
    const bitmap = this.pictures.get(file);
    this.pictures.delete(file);
    return bitmap;
  },
  // Releases an image that was unpacked, but never drawn.
  dropPicture(file) {
    this.takePicture(file)?.close();
  },
  isFetched(file) {
    const address = this.addressOf(file);
    if (!Module.boot.here.has(address)) Module.boot.want(address);
    return Module.boot.here.has(address) && this.mayOpen(address);
  },

  // The mix is played in pieces that follow each other without a gap. They are scheduled well ahead, so that a long frame doesn't interrupt
  // the sound. Sounds that begin meanwhile are played on top of the scheduled pieces.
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
      }; // browsers play nothing before the first tap
      for (const event of ['mousedown', 'pointerup', 'touchend', 'keydown']) addEventListener(event, wake, true);
    },
    // The earliest time for which the sound can still be changed. The browser's audio thread is ahead of its clock,
    // and the clock may stand still during a frame.
    soon() {
      const { currentTime, baseLatency } = this.context;
      if (this.clock != currentTime) {
        this.clock = currentTime;
        this.clockReadAt = performance.now();
      }
      // If the clock doesn't advance for more than 0.05 s, the sound has stopped, too.
      const since = Math.min((performance.now() - this.clockReadAt) / 1000, 0.05);
      return currentTime + since + 0.01 + 2 * (baseLatency || 0.01);
    },
    framesWanted() {
      // Returns how many samples per channel to mix now, or -1 if nothing is played.
      const now = performance.now() / 1000,
        turn = now - this.lastTurn;
      // A frame of a second or more doesn't count, because the page was hidden.
      this.ahead = Math.min(1, Math.max(0.3, turn < 1 ? 3 * turn : 0, this.ahead * 0.998));
      this.lastTurn = now;
      if (this.context?.state != 'running') return -1;
      const { sampleRate, currentTime } = this.context,
        soon = this.soon();
      if (this.end < soon) this.end = Math.ceil(soon * sampleRate) / sampleRate;
      // Mixes a tenth of a second more than is missing, so that only every sixth frame has to: each piece is work for the browser.
      const missing = currentTime + this.ahead - this.end;
      return missing > 0 ? Math.ceil((missing + 0.1) * sampleRate) : 0;
    },
    framesToCome() {
      return this.context?.state == 'running' ? Math.max(0, Math.floor((this.end - this.soon()) * this.context.sampleRate)) : 0;
    },
    play(mix, frames, back) {
      // back: how many frames before the end of the scheduled sound this piece begins
      const { context } = this,
        piece = context.createBuffer(2, frames, context.sampleRate),
        source = context.createBufferSource(),
        at = this.end - back / context.sampleRate,
        late = Math.max(0, this.soon() - 0.01 - at), // mixing took too long: plays only the part that isn't late
        first = Math.floor(late * context.sampleRate);
      for (const side of [0, 1]) {
        const to = piece.getChannelData(side);
        for (let i = 0; i < frames; ++i) to[i] = mix[2 * i + side];
        for (let i = 0; late && i < 100; ++i) to[first + i] *= i / 100; // fades in, to avoid a click
      }
      source.buffer = piece;
      source.connect(context.destination);
      source.start(at + late, late);
      this.end = Math.max(this.end, at + frames / context.sampleRate);
    },
  },

  // inset: what a notch and rounded corners take away at one side, in device pixels. dpi: device pixels per inch. No browser reports the
  // size of its screen, but a CSS pixel has about the same size on all phones, and on all tablets.
  inset: side => parseFloat(getComputedStyle(document.getElementById('insets'))['padding' + side]) * devicePixelRatio,
  dpi() {
    const isPhone = Math.min(screen.width, screen.height) < 600;
    return devicePixelRatio * (matchMedia('(pointer: coarse)').matches ? (isPhone ? 160 : 132) : 96);
  },

  // Some browsers report little. Most return the same name for every GPU, unless they are asked for the real one.
  async machine() {
    const phone = await navigator.userAgentData?.getHighEntropyValues?.(['model']).catch(() => null),
      { userAgent, userAgentData, platform, hardwareConcurrency, deviceMemory } = navigator,
      about = key => GLctx.getParameter(GLctx[key]),
      unmasked = about('RENDERER')?.startsWith('WebKit') && GLctx.getExtension('WEBGL_debug_renderer_info');
    return {
      model: phone?.model,
      system: userAgent.match(/\((.*?)\)/)?.[1], // for example "Linux; Android 10; K"
      systemFamily: userAgentData?.platform || platform,
      processors: hardwareConcurrency,
      megabytes: 1024 * (deviceMemory || 0),
      card: unmasked ? GLctx.getParameter(unmasked.UNMASKED_RENDERER_WEBGL) : about('RENDERER'),
      cardVendor: unmasked ? GLctx.getParameter(unmasked.UNMASKED_VENDOR_WEBGL) : about('VENDOR'),
      cardLibrary: 'WebGL',
      cardVersion: about('VERSION'),
    };
  },

  pointer: '', // mouse or touch, whichever was used last; on some computers a pen counts as a mouse
  isDown: false,
  button: 0, // the button that was pressed last
  cancelling: new AbortController(),
  // Browsers open the keyboard and full screen only when a finger or a button is released, but the game already reacts to
  // the press. So this function calls `act` at the release.
  asFingerGoes(act) {
    const { signal } = this.cancelling;
    if (this.isDown) addEventListener(this.pointer == 'mouse' ? 'mouseup' : 'touchend', act, { once: true, capture: true, signal });
    else if (this.grant) this.wishes.push(act);
    else act();
  },
  // Safari lets a page open windows and copy text only in response to a tap or a key, but the game reacts later, in its next frame. Safari
  // also allows both in animation frames that were requested in response to the input, so `wishes` wait for such a frame.
  wishes: [],
  grant: null,
  trustFrames() {
    let frames = 60;
    const grant = () => {
      if (this.grant != grant) return; // another tap has replaced this grant
      for (const act of this.wishes.splice(0)) act();
      if (--frames) requestAnimationFrame(grant);
      else this.grant = null;
    };
    requestAnimationFrame((this.grant = grant));
  },

  // On phones that allow it, this also locks the screen to landscape.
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

  // Text is typed into an invisible HTML field that lies on top of the game's own. A phone shows its keyboard for it, and a computer uses
  // it to compose accents and the words of other scripts.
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
    if (byMouse) field.style.pointerEvents = 'none'; // the game itself places the caret and selects text
    let reported = (field.value = '\u200b'); // an invisible letter, so that Backspace has something to delete
    // Letters may change after they were typed: by a phone's autocorrection, or by a key that is held until it offers accents.
    const report = () => {
      const before = [...reported],
        now = [...field.value].filter(letter => _PageCanWrite(letter.codePointAt())); // drops letters that the game's font doesn't have
      // Removes these letters from the field, too. Otherwise Backspace would first delete letters that the player doesn't see.
      if (now.join('') != field.value) field.value = now.join('');
      let same = 0;
      while (same < now.length && now[same] == before[same]) ++same;
      for (let gone = before.length - same; gone > 0; --gone) _PagePresses(8);
      for (const letter of now.slice(same)) this.call(_PageTypes, letter);
      reported = field.value ||= '\u200b';
    };
    // A phone's keyboard reports each word as unfinished text (isComposing) until it is complete. So on a phone, the game gets
    // every letter immediately. On a computer, it shows unfinished text, but gets the letters only at the end.
    field.oninput = ({ isComposing }) => {
      if (isComposing && byMouse) this.call(_PageComposes, field.value.slice(reported.length));
      else report();
    };
    field.addEventListener('compositionend', () => {
      this.call(_PageComposes, '');
      report();
    });
    field.onkeydown = event => {
      // Enter on a phone's on-screen keyboard has no code, and wouldn't reach the game by itself.
      if (event.key == 'Enter' && !event.code) _PagePresses(13);
      const isForWord = event.isComposing || event.keyCode == 229; // an input method uses this key, for example to choose a word
      if (isForWord || (event.key == 'Backspace' && !hasControl))
        event.stopPropagation(); // the game gets the field's new text instead
      else if (event.metaKey || /^(Home|End|Page.*|Delete)$/.test(event.key)) event.preventDefault(); // only the game's own caret moves
    };
    field.onkeypress = event => event.stopPropagation(); // otherwise each letter would be entered twice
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

  // Doesn't call FS.writeFile: for the 2,000 levels, that would take so long that the start screen wouldn't react to the first tap.
  add(files) {
    const folders = new Map();
    for (const [path, contents] of files) {
      const end = path.lastIndexOf('/'),
        folder = path.slice(0, end);
      if (!folders.has(folder)) {
        FS.mkdirTree(folder);
        folders.set(folder, FS.lookupPath(folder).node);
      }
      const parent = folders.get(folder),
        name = path.slice(end + 1),
        file = parent.contents[name] ?? MEMFS.createNode(parent, name, 0o100666, 0);
      Object.assign(file, { contents, usedBytes: contents.length });
    }
  },

  // The loading bar disappears after the first frame in which no image was missing, but not before the third frame.
  turns: 0,
  lacks: false,
  density: devicePixelRatio,
  endTurn() {
    if (this.density != devicePixelRatio) {
      this.density = devicePixelRatio; // the window has moved to another screen, which no browser reports
      dispatchEvent(new Event('resize'));
    }
    const lacks = this.lacks;
    this.lacks = false;
    if (this.turns < 0 || ++this.turns < 3 || lacks) return;
    this.turns = -1;
    Module.boot.shown();
  },

  // Keeps the player's folder in memory, and stores its files through `disk`, whose write() returns only when the file is stored.
  // A file is stored when it is closed after a change, or renamed. Files named *.tmp are unfinished and never stored: AtomicWrite
  // renames them when they are complete.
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
            // handles only files, because no folder is ever renamed
            const old = pathOf(from);
            write(pathOf(to, name), from); // before anything else: if storing fails, nothing has changed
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
      FS.utime(folder + '/' + path, disk.timeOf(path), disk.timeOf(path)); // the game deletes some files by their age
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
      Module.page.field?.blur(); // enters an unfinished word before the game gets the click
      Module.page.field?.focus();
    },
    true,
  );

// Listens only on the canvas, because elsewhere a browser also sends mouse events for each tap.
Module.canvas.addEventListener('mousedown', event => {
  Module.page.pointer = 'mouse';
  if (Module.page.field) event.preventDefault(); // otherwise some versions of SDL move the focus to the canvas
});
Module.canvas.addEventListener('touchstart', () => (Module.page.pointer = 'touch'));

// If the player goes to another tab or window with a button down, the button is released there, and no browser reports that. So
// this code reports the release to SDL, after the game has cancelled the press.
addEventListener('blur', () =>
  setTimeout(() => {
    if (Module.page.isDown) document.dispatchEvent(new MouseEvent('mouseup', { button: Module.page.button }));
    Module.page.isDown = false;
  }),
);

// The system cancels a touch for a swipe back, for a notification that is pulled down, or for a call. SDL would report a finger
// that was lifted, and the game would take this for a tap. So the press is cancelled here, before SDL gets the event.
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
const openWindow = window.open; // SDL calls window.open in the game's frame, where browsers may refuse it
// Some apps that show web pages can't open another window. There, the new page replaces the game, and the game starts again when
// the player comes back. If a window has opened before, this isn't such an app: the browser has only refused the second of two
// quick taps, and the game stays.
let opensWindows = false;
window.open = (...address) =>
  Module.page.asFingerGoes(() => {
    opensWindows = !!openWindow(...address) || opensWindows;
    if (!opensWindows) location.assign(address[0]);
  });

// SDL prevents the browser's own reaction to every key. We allow it for all keys that the game doesn't use, such as those for reloading,
// going back and zooming. Letters are compared by their code, as in SDL: Ctrl+S has the same code on a Russian keyboard and with Caps Lock.
// Keys that type a letter are left to the HTML field, if there is one: some versions of SDL would block the number pad there.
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
      // Windows reports AltGr as Ctrl, so the game would take AltGr+C for Ctrl+C. That's why SDL doesn't get the key. The letter
      // arrives as text.
      if (event.key.length == 1 && event.getModifierState('AltGraph')) event.stopImmediatePropagation();
    },
    true,
  );
addEventListener(
  'wheel',
  event => {
    if (event.ctrlKey) {
      event.stopImmediatePropagation();
      if (!hasControl) event.preventDefault(); // the player pinches on a trackpad, which would zoom the page
    }
    // Converts the values to steps of a wheel, because some versions of SDL convert only deltaY. With the unknown unit 3, every
    // version takes the values unchanged.
    const { deltaX, deltaY, deltaMode } = event,
      step = [100, 3, 1 / 80][deltaMode]; // the length of one step in pixels, lines or pages
    Object.defineProperties(event, { deltaX: { value: deltaX / step }, deltaY: { value: deltaY / step }, deltaMode: { value: 3 } });
  },
  { capture: true, passive: false },
);
// While a button is pressed, a pointer that leaves the page moves along the page's edge.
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
  Module.page.call(_PageSetsClipboard, text);
  if (!hasControl) Module.page.call(_PageTypes, text); // pasted by a phone's menu; after Ctrl+V the game pastes the text by itself
});

// Gives the canvas exactly the pixels that it covers on the screen, so that the browser doesn't blur it. SDL measures the canvas on
// "resize", so this runs earlier. SDL also expects the page to have a whole number of CSS pixels, and would leave a black line at the
// top otherwise.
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
// After a phone was turned, it may report the place of its notch later than its size.
const reshape = () => {
  if (Module.calledRun) _PageChangesShape();
};
addEventListener('resize', reshape);
new ResizeObserver(reshape).observe(document.getElementById('insets'), { box: 'border-box' });
document.addEventListener('visibilitychange', () => {
  // A page that has failed must not save, because the game may already run in another page.
  if (Module.calledRun && !Module.boot.failed) _PageHides(document.hidden);
});
addEventListener('unhandledrejection', event => {
  if (Module.calledRun) Module.page.call(_PageLogs, String(event.reason));
});

// A browser may drop all textures, for example during a long sleep. It restores the GPU's context only after preventDefault.
Module.canvas.addEventListener('webglcontextlost', event => event.preventDefault());
Module.canvas.addEventListener('webglcontextrestored', () => _PageLostTextures());

Module.preRun = [
  () => {
    Module.page.add(Module.boot.content);
    Module.boot.content = null;
    JSEvents.removeAllHandlersOnTarget = () => {}; // removing an old graphics context would also remove the canvas's touch handlers
    // Content from servers would fill up the storage. Only the list of events is stored: it is small, and used until the server answers.
    const isFetched = path => /^(BundleEventCache|RemoteContent)\//.test(path);
    Module.page.keep('/player', Module.boot.disk, path => !isFetched(path) || path.endsWith('/events.json'));
  },
];
Module.arguments = ['--data', '/player', ...Module.boot.options];
