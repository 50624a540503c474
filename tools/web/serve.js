// node serve.js PAGE PORT [MAKE…]   serves the page to this machine, as a real host should: what bears a hash is kept for ever,
// text and program travel packed. A picture that isn't there is made by MAKE.
const fs = require('fs'), http = require('http'), path = require('path'), zlib = require('zlib'), { execFileSync } = require('child_process');
const [, , root, port, ...make] = process.argv;
const types = { '.html': 'text/html; charset=utf-8', '.js': 'text/javascript', '.wasm': 'application/wasm', '.webp': 'image/webp', '.data': 'application/octet-stream' };
const server = http.createServer((request, reply) => {
  const name = path.normalize(decodeURIComponent(new URL(request.url, 'http://x').pathname)).replace(/^\/$/, '/index.html'), file = path.join(root, name);
  const ending = path.extname(name), headers = { 'Content-Type': types[ending] || 'application/octet-stream', 'Cache-Control': ending == '.html' ? 'no-cache' : 'public, max-age=31536000, immutable' };
  try {
    if (ending == '.webp' && !fs.existsSync(file) && make.length) execFileSync(make[0], [...make.slice(1), '--only', path.basename(name)]);
    let body;
    if (['.js', '.wasm', '.data', '.html'].includes(ending) && /\bbr\b/.test(request.headers['accept-encoding'] || '')) {
      if (!fs.existsSync(file + '.br') || ending == '.html') fs.writeFileSync(file + '.br', zlib.brotliCompressSync(fs.readFileSync(file), { params: { [zlib.constants.BROTLI_PARAM_QUALITY]: +(process.env.BROTLI || 5), [zlib.constants.BROTLI_PARAM_LGWIN]: 24 } }));
      body = fs.readFileSync(file + '.br'), headers['Content-Encoding'] = 'br';
    } else body = fs.readFileSync(file);
    reply.writeHead(200, { ...headers, 'Content-Length': body.length }).end(body);
  } catch { reply.writeHead(404).end(); }
});
server.listen(+port || 0, '127.0.0.1', () => console.log(`http://127.0.0.1:${server.address().port}/`));
