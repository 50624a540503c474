// node serve.js PAGE OPTIONS MAKE…   serves the page on this machine as any web server would: files with a hash in their names are cached
// forever. The game gets OPTIONS (JSON). A missing picture is made by the command MAKE. The command in $LATER runs once the page can be
// played.
// The page's policy lets it connect only to this server. So if OPTIONS name another one (--server URL), the page gets this one's address,
// and its requests are passed on.
const fs = require('fs'),
  http = require('http'),
  https = require('https'),
  path = require('path'),
  { exec, execFile } = require('child_process');
const [, , root, options, ...make] = process.argv;
const words = JSON.parse(options),
  serverAt = words.indexOf('--server') + 1,
  other = serverAt && URL.canParse(words[serverAt]) ? new URL(words[serverAt]) : null;
const types = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
  '.css': 'text/css',
  '.txt': 'text/plain; charset=utf-8',
};
const making = new Map(); // each picture is made only once, however many requests there are
const made = name =>
  making.get(name) || making.set(name, new Promise(done => execFile(make[0], [...make.slice(1), '--only', name], done))).get(name);

function passOn(request, reply) {
  const { host, ...headers } = request.headers;
  const address = new URL(other.pathname.replace(/\/$/, '') + request.url, other);
  const there = (other.protocol == 'https:' ? https : http).request(address, { method: request.method, headers });
  there
    .on('response', answer => answer.pipe(reply.writeHead(answer.statusCode, answer.headers)))
    .on('error', () => reply.writeHead(502).end());
  request.pipe(there);
}

const server = http.createServer(async (request, reply) => {
  try {
    const name = path.normalize(decodeURIComponent(new URL(request.url, 'http://x').pathname)).replace(/\/$/, '/index.html'),
      file = path.join(root, name),
      ending = path.extname(name);
    if (ending == '.webp' && !fs.existsSync(file)) await made(path.basename(name));
    if (other && !fs.existsSync(file)) return passOn(request, reply);
    let body = fs.readFileSync(file);
    if (name == '/index.html') {
      if (other) words[serverAt] = `http://${request.headers.host}`;
      body = Buffer.from(String(body).replace(/(id="options">)\[\]/, (_, mark) => mark + JSON.stringify(words).replaceAll('<', '\\u003c')));
    }
    const cached = /-[0-9a-f]{8}/.test(name) ? 'public, max-age=31536000, immutable' : 'no-cache';
    reply
      .writeHead(200, {
        'Content-Type': types[ending] || 'application/octet-stream',
        'Content-Length': body.length,
        'Cache-Control': cached,
      })
      .end(body);
  } catch {
    reply.writeHead(404).end();
  }
});
server.on('listening', () => {
  const { port } = server.address();
  console.log(`http://127.0.0.1:${port}/`);
  // A developer who is logged in from another computer has no browser here.
  if (process.env.SSH_CONNECTION)
    console.error(`To open it on your own computer, log in to this machine with ssh -L ${port}:127.0.0.1:${port} …, and keep that open.`);
  if (process.env.LATER) exec(process.env.LATER);
});
// If the port is in use, the system chooses a free one.
server.once('error', () => server.listen(0, '127.0.0.1')).listen(+(process.env.PORT || 8080), '127.0.0.1');
