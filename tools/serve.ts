// A small server for the built page.
import { createReadStream } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, resolve, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { ensureAsset } from './assets.ts';
import { project } from './project.ts';

export interface PageServerOptions {
  /** This machine alone when none is given. */
  host?: string;
  /** Any free one when none is given. One that is taken fails with the code EADDRINUSE. */
  port?: number;
  /** The service's share of the page's origin. It is asked first, and says whether it has answered. */
  answerWeb?(request: IncomingMessage, response: ServerResponse): Promise<boolean>;
}

export interface PageServer {
  /** Ends with a slash. */
  address: string;
  close(): Promise<void>;
}

const app = join(project, 'app');

/**
 * An extension listed here also makes its files candidates for compression. The formats added in
 * TYPES are sent as they are, being compressed already.
 */
const COMPRESSIBLE_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
};
const TYPES: Record<string, string> = {
  ...COMPRESSIBLE_TYPES,
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
};

/** The better one first. Brotli's highest quality would keep the first visitor waiting for seconds. */
const ENCODERS: Record<string, (bytes: Buffer) => Promise<Buffer>> = {
  br: (bytes) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (bytes) => promisify(gzip)(bytes),
};

/**
 * Picks by the order of ENCODERS, not by the browser's weights: "gzip;q=1, br;q=0.1" still gives
 * br. Entries with a weight of zero are dropped first, so "gzip, br;q=0" leaves gzip. Without a
 * match the result is undefined and the file goes out plain.
 */
function chooseEncoding(request: IncomingMessage): string | undefined {
  const accepted = String(request.headers['accept-encoding'] ?? '')
    .split(',')
    .filter((entry) => !/q=0(\.0*)?\s*$/.test(entry))
    .map((entry) => entry.split(';')[0].trim());
  return Object.keys(ENCODERS).find((name) => accepted.includes(name));
}

/** The file behind an address: pictures and data from app, all else from the built page. */
async function findFile(page: string, address: string) {
  // "/" leaves an empty path, which becomes index.html. A malformed escape throws here, and the
  // caller answers it with 404.
  const path = decodeURIComponent(new URL(address, 'http://localhost').pathname).slice(1) || 'index.html';
  const root = /^(assets|data)\//.test(path) ? app : page;
  const file = resolve(root, path);
  // Tested after decoding, so that encoded dots and slashes count as well. The separator matters:
  // without it a sibling folder whose name merely begins like the root's would pass.
  if (!file.startsWith(root + sep) || /\0|\.\./.test(path)) return null;
  // This must come before stat, because the asset may only be made now. For assets/levels/a.mp3 it
  // is asked for levels/a.mp3.
  if (path.startsWith('assets/')) await ensureAsset(path.slice('assets/'.length));
  const facts = await stat(file);
  return facts.isFile() ? { file, facts, lasting: path.startsWith('build/') } : null;
}

function createFileAnswerer(page: string) {
  // Holds one entry for each pair of encoding and file, for as long as the server lives. A changed
  // file replaces its entry instead of adding one.
  const compressed = new Map<string, { tag: string; bytes: Buffer }>();

  async function compress(file: string, encoding: string, tag: string): Promise<Buffer> {
    const key = `${encoding} ${file}`;
    const kept = compressed.get(key);
    // The tag comes from size and modification time, so a page that is built again while the
    // server runs is compressed afresh.
    if (kept?.tag === tag) return kept.bytes;
    const bytes = await ENCODERS[encoding](await readFile(file));
    compressed.set(key, { tag, bytes });
    return bytes;
  }

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const found = await findFile(page, request.url ?? '/').catch(() => null);
    // A missing file wins over a wrong method: POST gets 404 for an unknown path and 405 for a
    // known one.
    if (!found || !['GET', 'HEAD'].includes(request.method ?? '')) {
      response.writeHead(found ? 405 : 404, { 'Content-Type': 'text/plain' }).end();
      return;
    }
    const { file, facts, lasting } = found;
    // The tag is weak because the plain, gzip and Brotli forms share it, though their bytes
    // differ. A size of 1000 is written as "rs".
    const tag = `W/"${facts.size.toString(36)}-${Math.round(facts.mtimeMs).toString(36)}"`;
    const headers = {
      'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
      // What the bundler names by its content never changes.
      'Cache-Control': lasting ? 'public, max-age=31536000, immutable' : 'no-cache',
      Vary: 'Accept-Encoding',
      ETag: tag,
    };
    const encoding = extname(file) in COMPRESSIBLE_TYPES && chooseEncoding(request);
    // Compared before any compression, so a browser whose copy is current costs no more than the
    // stat.
    if (request.headers['if-none-match'] === tag) {
      response.writeHead(304, headers).end();
    } else if (encoding) {
      const bytes = await compress(file, encoding, tag);
      response.writeHead(200, { ...headers, 'Content-Encoding': encoding, 'Content-Length': bytes.length });
      // Node.js leaves out the body when the request is HEAD, so both branches serve it with the
      // same headers as GET.
      response.end(bytes);
    } else {
      response.writeHead(200, { ...headers, 'Content-Length': facts.size });
      // Awaited so that a read that fails midway reaches the catch in servePage.
      await pipeline(createReadStream(file), response);
    }
  };
}

/** Serves the page that is built in that folder. */
export async function servePage(
  page: string,
  { host = '127.0.0.1', port = 0, answerWeb }: PageServerOptions = {},
): Promise<PageServer> {
  // Must be absolute, since findFile compares it with the start of a resolved path. A relative
  // "dist" would match nothing.
  const answerFile = createFileAnswerer(resolve(page));
  const server = createServer(async (request, response) => {
    try {
      if (!(await answerWeb?.(request, response))) await answerFile(request, response);
    } catch {
      // Once the headers are out the status can't change. Cutting the connection shows the browser
      // that the answer is incomplete.
      if (response.headersSent) response.destroy();
      else response.writeHead(500).end();
    }
  });
  // Rejects when listening fails, and onPort relies on that to name a taken port. With port 0 the
  // system chooses one, which is read back for the address.
  await new Promise<void>((done, refuse) => server.once('error', refuse).listen(port, host, done));
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}/`,
    close: () =>
      new Promise((done) => {
        server.close(() => done());
        // Closing alone waits for open connections, and one that is kept alive could hold it up.
        // This ends them, including answers still under way.
        server.closeAllConnections();
      }),
  };
}
