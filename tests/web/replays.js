// Checks that the replays end in a browser's program as on the desktop.
const fs = require('fs'),
  os = require('os'),
  path = require('path'),
  { execFile } = require('child_process'),
  { ok } = require('assert');
const replays = path.join(__dirname, '../../content/replays');

const play = async (file, build) => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cloverbay-replay-')),
    files = ['level', 'moves'].map(name => path.join(folder, name)),
    [level, rest] = fs.readFileSync(path.join(replays, file), 'utf8').split('\nplay\n'),
    at = rest.lastIndexOf('\nhash ');
  fs.writeFileSync(files[0], level + '\n');
  fs.writeFileSync(files[1], rest.slice(0, at + 1));
  const played = await new Promise(done =>
    execFile('node', [path.join(build, 'bin/board.js'), 'play', ...files, '--seed', '1'], (error, said) => done(said)),
  );
  fs.rmSync(folder, { recursive: true });
  ok(played.endsWith(rest.slice(at + 1)), `ends with ${played.slice(-200)}`);
};

module.exports = Object.fromEntries(fs.readdirSync(replays).map(file => [file, ({ build }) => play(file, build)]));
