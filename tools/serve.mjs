// A small server for the built page.
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { createServer } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { ensureAsset } from './assets.mjs';
import { project } from './install.mjs';

const app = join(project, 'app');
/** @type {Record<string, string>} */
const types = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
};

/** The file behind an address: pictures and data from app, all else from the built page. */
async function findFile(/** @type {string} */ page, /** @type {string} */ address) {
  const path = decodeURIComponent(new URL(address, 'http://localhost').pathname).slice(1) || 'index.html';
  const root = /^(assets|data)\//.test(path) ? app : page;
  const file = resolve(root, path);
  if (!file.startsWith(root + sep) || /\0|\.\./.test(path)) return null;
  if (path.startsWith('assets/')) await ensureAsset(path.slice('assets/'.length));
  const facts = await stat(file).catch(() => null);
  return facts?.isFile() ? { file, facts, lasting: path.startsWith('build/') } : null;
}

/** @returns {import('node:http').RequestListener} */
function answer(/** @type {string} */ page) {
  return async (request, response) => {
    const found = await findFile(page, request.url ?? '/').catch(() => null);
    if (!found || !['GET', 'HEAD'].includes(request.method ?? '')) {
      response.writeHead(found ? 405 : 404, { 'Content-Type': 'text/plain' }).end();
      return;
    }
    const { file, facts, lasting } = found;
    const tag = `"${facts.size.toString(36)}-${Math.round(facts.mtimeMs).toString(36)}"`;
    const headers = {
      'Content-Type': types[extname(file)] ?? 'application/octet-stream',
      // What the bundler names by its content never changes.
      'Cache-Control': lasting ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: tag,
    };
    if (request.headers['if-none-match'] === tag) {
      response.writeHead(304, headers).end();
      return;
    }
    response.writeHead(200, { ...headers, 'Content-Length': facts.size });
    if (request.method === 'HEAD') response.end();
    else
      createReadStream(file)
        .on('error', () => response.destroy())
        .pipe(response);
  };
}

/**
 * Serves the page built in `page` on this machine.
 * @param {string} page
 * @param {number} port 0, and a port that is taken, stand for any free one
 * @returns {Promise<{ address: string, close: () => Promise<void> }>}
 */
export async function servePage(page, port = 0) {
  const server = createServer(answer(page));
  const listen = (/** @type {number} */ wanted) =>
    new Promise((done, refuse) => {
      server.once('error', refuse);
      server.listen(wanted, '127.0.0.1', () => {
        server.off('error', refuse);
        done(undefined);
      });
    });
  await listen(port).catch((error) => {
    if (error.code !== 'EADDRINUSE') throw error;
    return listen(0);
  });
  const bound = /** @type {import('node:net').AddressInfo} */ (server.address());
  return {
    address: `http://localhost:${bound.port}/`,
    close: () =>
      new Promise((done) => {
        server.close(() => done());
        server.closeAllConnections();
      }),
  };
}
