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
  hasPicture(file) {
    if (!this.pictures.has(file)) {
      this.pictures.set(file, null);
      const address = this.addressOf(file);
      Module.boot
        .load(address)
        .then(blob => createImageBitmap(blob, { premultiplyAlpha: 'premultiply', colorSpaceConversion: 'none' }))
        .then(bitmap => this.pictures.set(file, bitmap))
        .catch(() => {
          Module.boot.here.delete(address);
          Module.boot.coming.delete(address);
          Module.boot.damaged.add(address);
          setTimeout(() => this.pictures.delete(file), 1000);
        }); // damaged on its way
    }
    // Behind the start screen everything waits for its pictures, and so for the levels, too.
    return this.pictures.get(file) != null && (this.turns >= 0 || Module.boot.hasLevels);
  },
  takePicture(file) {
    const bitmap = this.pictures.get(file),
      address = this.addressOf(file);
    this.pictures.delete(file);
    Module.boot.coming.delete(address); // the browser's own store has it now
    return bitmap;
  },
  isFetched(file) {
    const address = this.addressOf(file);
    if (!Module.boot.here.has(address)) Module.boot.load(address);
    return Module.boot.here.has(address);
  },

  // The mix goes out in pieces, each joined to the one before to the sample, as far ahead as the turns of late were long. So a busy
  // level is heard without a gap, and a quiet one without a delay.
  sound: {
    context: null,
    end: 0,
    ahead: 0.05,
    lastTurn: 0,
    open(rate) {
      const context = (this.context = new AudioContext({ sampleRate: rate }));
      const wake = () => {
        if (context.state != 'running' && !document.hidden) context.resume();
      }; // browsers wait for the first tap
      for (const event of ['mousedown', 'pointerup', 'touchend', 'keydown']) addEventListener(event, wake, true);
    },
    framesWanted() {
      // -1: nobody hears it
      const now = performance.now() / 1000,
        { context } = this;
      this.ahead = Math.min(0.35, Math.max(0.05, 2 * (now - this.lastTurn), this.ahead * 0.998));
      this.lastTurn = now;
      if (context?.state != 'running') return -1;
      if (this.end < context.currentTime) this.end = context.currentTime + 882 / context.sampleRate;
      return Math.max(0, Math.ceil((context.currentTime + this.ahead - this.end) * context.sampleRate));
    },
    play(mix, frames) {
      const piece = this.context.createBuffer(2, frames, this.context.sampleRate),
        source = this.context.createBufferSource();
      for (const side of [0, 1]) for (let i = 0, to = piece.getChannelData(side); i < frames; ++i) to[i] = mix[2 * i + side];
      source.buffer = piece;
      source.connect(this.context.destination);
      source.start(this.end);
      this.end += frames / this.context.sampleRate;
    },
  },

  // Of the notch and the round corners, and how dense the screen is: in pixels of the device. No browser tells the size of its
  // screen; what it calls a pixel is about as large on all phones, and on all tablets.
  inset: side => parseFloat(getComputedStyle(document.getElementById('insets'))['padding' + side]) * devicePixelRatio,
  dpi() {
    const isPhone = Math.min(screen.width, screen.height) < 600;
    return devicePixelRatio * (matchMedia('(pointer: coarse)').matches ? (isPhone ? 160 : 132) : 96);
  },

  // A browser opens its keyboard and the full screen only as a finger goes up. The game has heard of it as it came down.
  isTouched: false,
  asFingerGoes(act) {
    if (this.isTouched) addEventListener('touchend', act, { once: true, capture: true });
    else act();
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

  // Where fingers write, a field of the page stands unseen over the game's, so that the phone shows its keyboard.
  type(x, y, width, height) {
    if (!matchMedia('(pointer: coarse)').matches) return;
    const field = (this.field ??= Object.assign(document.body.appendChild(document.createElement('input')), {
      autocapitalize: 'off',
      autocomplete: 'off',
      spellcheck: false,
    }));
    field.style.cssText = `position:fixed;opacity:0;font-size:16px;border:0;left:${100 * x}%;top:${100 * y}%;width:${100 * width}%;height:${100 * height}%`;
    field.value = '\u200b'; // something to delete
    field.oninput = event => {
      if (event.isComposing) return;
      const text = field.value.replace('\u200b', '');
      field.value ? text && this.call(_PageTypes, text) : _PagePresses(8);
      field.value = '\u200b';
    };
    field.oncompositionend = () => field.oninput({});
    field.onkeydown = event => {
      if (event.key == 'Enter') _PagePresses(13);
    };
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
  endTurn() {
    if (this.turns < 0 || ++this.turns < 3 || [...this.pictures.values()].includes(null)) return;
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
    for (const [path, text] of disk.files) this.add([[folder + '/' + path, Uint8Array.from(text, letter => letter.charCodeAt(0))]]);
    const all = node => {
      for (const child of Object.values(wrap(node).contents))
        if (FS.isDir(child.mode)) all(child);
        else wrap(child);
    };
    all(root);
  },
};

for (const event of ['touchstart', 'touchend', 'touchcancel'])
  addEventListener(event, ({ touches }) => (Module.page.isTouched = touches.length > 0), true);
addEventListener('resize', () => {
  if (Module.calledRun) _PageChangesShape();
});
document.addEventListener('visibilitychange', () => {
  if (Module.calledRun) _PageHides(document.hidden);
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
    Module.page.keep('/player', Module.boot.disk, path => !path.startsWith('BundleEventCache/'));
  },
];
Module.arguments = ['--data', '/player', ...Module.boot.options];
