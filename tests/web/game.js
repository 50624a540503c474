// Checks the game in the page, with the scripted player of PageHand.cpp.
const { deepEqual, equal, ok } = require('assert');

// Measures the sound. `gaps` counts the interruptions that are longer than a frame explains: on a slow machine, some frames take longer
// than the sound was scheduled ahead. A frame's length is measured with the sound's own clock, because it stops while the browser is too
// busy to play, and then catches up. `latest` is the longest delay of a sound that began while others were playing.
function hear() {
  window.heard = { loudest: 0, end: 0, gaps: 0, latest: 0 };
  const { sound } = Module.page,
    { framesWanted } = sound,
    { start } = AudioBufferSourceNode.prototype;
  let frames = [0, 0]; // when the game's last two frames asked for sound
  sound.framesWanted = function () {
    frames = [frames[1], this.context.currentTime];
    return framesWanted.call(this);
  };
  AudioBufferSourceNode.prototype.start = function (at, skipped) {
    const samples = this.buffer.getChannelData(0);
    heard.loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), heard.loudest);
    if (at < heard.end - 0.001) heard.latest = Math.max(heard.latest, at - this.context.currentTime);
    const frame = this.context.currentTime - frames[0];
    if (heard.end && at - heard.end > Math.max(0.001, frame - 0.1)) ++heard.gaps;
    heard.end = Math.max(heard.end, at + this.buffer.duration - skipped);
    start.call(this, at, skipped);
  };
}

module.exports = {
  async 'a new player with an upright phone wins the first level with sound, and the win is still there after a restart'(web) {
    const tab = await web.open('played', { prefetches: true, size: { width: 390, height: 844 } });
    await tab.page.evaluate(hear);
    equal(await tab.play('first-level'), '1 levels won');
    await tab.page.evaluate(() => (heard.loudest = 0));
    await tab.page.waitForFunction(() => heard.loudest > 0.1); // the sound goes on after the level, however fast that was won
    const { gaps, latest } = await tab.page.evaluate(() => heard),
      said = `${gaps} gaps in the sound, longest delay ${latest.toFixed(3)} s`;
    ok(gaps == 0 && latest < 0.2, said);
    deepEqual(tab.faults(), []);
    await tab.start();
    equal(await tab.play('progress'), '1 levels won');
    return said;
  },
  async 'a returning player opens a room and the shop, and joins a race'(web) {
    const tab = await web.open('played', { prefetches: true });
    equal(await tab.play('visits'), 'visits: room, shop, race, 0 errors logged');
    deepEqual(tab.faults(), []);
  },
  async 'the browser asks before it leaves a level, but not during the fireworks, because the win is saved'(web) {
    const tab = await web.open('played');
    await tab.play('level');
    const asks = new Promise(done => tab.page.once('dialog', question => done(question.dismiss())));
    await tab.page.evaluate(() => history.back());
    await asks;
    equal(await tab.play('fireworks'), '0 levels won');
    await tab.start();
    equal(await tab.play('progress'), '1 levels won');
  },
  async "a computer's keyboard types digits and accents, and a click keeps the focus and an unfinished word"(web) {
    const { tab, press, compose, finish } = await openName(web);
    tab.hasMouse = true;
    await tab.play('name');
    const field = await tab.page.$('input'),
      { x, y, height } = await field.boundingBox();
    await tab.page.mouse.click(x + 5, y + height / 2); // places the caret
    ok(await field.evaluate(field => field == document.activeElement));
    await tab.page.keyboard.type('Zoe');
    await finish('👩‍🍳'); // the game's font doesn't contain this character
    await tab.page.keyboard.press('Backspace');
    await press({ code: 'Numpad7', key: '7', windowsVirtualKeyCode: 103 }, '7');
    await compose('´');
    await finish('é');
    await tab.page.keyboard.press('ArrowLeft');
    await compose('ni');
    // The input method handles this Backspace itself, in its list of suggestions. The game must not delete a letter.
    await press({ code: 'Backspace', key: 'Process', windowsVirtualKeyCode: 229 });
    equal(await tab.play('name'), 'Zo7nié');
  },
  async "a phone's keyboard types a name letter by letter"(web) {
    const { tab, compose } = await openName(web);
    for (const text of ['K', 'Kta', 'Katja']) await compose(text);
    equal(await tab.play('name'), 'Katja');
  },

  async 'a popup that waits for its pictures shows a loading sign'(web) {
    const tab = await web.open('played', { prefetches: true });
    equal(await tab.play('skip'), '1 levels won');
    await tab.start();
    const hasTown = () =>
      ['people', 'town', 'town-things'].every(group => [...boot.here].some(file => file.startsWith(`pictures/${group}-1x`)));
    await tab.page.waitForFunction(hasTown);
    await tab.page.evaluate(() => {
      // Simulates a connection that was lost a minute ago. The town's files have already arrived, but take ten seconds to unpack.
      // The simulation begins when the page has read the files, which can take a while on a busy machine.
      const isFetched = Module.page.isFetched.bind(Module.page),
        now = performance.now.bind(performance),
        files = [];
      let asked = 0;
      Module.page.isFetched = file => files.push(file) && isFetched(file);
      performance.now = () => now() + (asked && 10000);
      const isDown = () => files.length && files.every(isFetched) && asked++ < 10;
      Object.defineProperty(boot, 'cutAt', { get: () => isDown() && performance.now() - 60000, set() {} });
    });
    equal(await tab.play('sign'), '0.4 s');
  },
  async 'the curtain before a level and its card wait for their pictures, and a browser that forbids sound can play'(web) {
    const tab = await web.open('played', { before: [() => delete window.AudioContext] });
    equal(await tab.play('level'), '0 levels won');
  },
  async 'if the connection breaks before the levels have arrived, the game logs that the town is missing'(web) {
    const tab = await web.open('played');
    equal(await tab.play('skip'), '1 levels won');
    await tab.wire.send('Network.setBlockedURLs', { urls: ['*/levels-*'] });
    await tab.page.goto(tab.address);
    await tab.page.waitForFunction(() => logged.some(line => line.includes('Town did not arrive')));
  },
  async 'a mouse wheel scrolls by the same steps sideways as up and down'(web) {
    const tab = await web.open('played');
    equal(await tab.play('wheel'), '2 to the right, -1 up');
  },
};

// Opens the text field for the player's name. Most phone keyboards compose a word, and may still change it before they commit it. On a
// computer, accents and languages such as Chinese are typed like that. Until the word is committed, the game gets no key events.
async function openName(web) {
  const tab = await web.open('played'),
    keyboard = await tab.page.createCDPSession();
  await tab.play('name');
  return {
    tab,
    compose: text => keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }),
    finish: text => keyboard.send('Input.insertText', { text }),
    press: async (key, text) => {
      await keyboard.send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', text, ...key });
      await keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
    },
  };
}
