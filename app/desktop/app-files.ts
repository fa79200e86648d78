/*
 * Serves the game's own files from disk. An address is parsed, matched against the app's origin,
 * decoded and reduced to a path inside the app folder; its top folder then decides where the file
 * is read. Failures become plain text answers with a status, not exceptions.
 */
import { readFile } from 'node:fs/promises';
import { extname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import { parseAddress } from './helpers';
import { APP_ORIGIN } from './settings';
import type { ShellAnswer } from './shell/shell';

export interface AppFolders {
  appFolder: string;
  /** Holds the built page. A packaged game has it in the app folder itself. */
  pageFolder: string;
  /** Run from the sources, a picture is drawn when it is first asked for. */
  prepareAsset?(path: string): Promise<void>;
}

const CONTENT_TYPES: Readonly<Record<string, string>> = {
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

const refusal = (status: number, body: string): ShellAnswer => ({ status, type: 'text/plain', body });

/**
 * Leading slashes must go, or `resolve` would take the path for an absolute one. Null means a
 * malformed escape, while an empty path means the start page.
 */
function decodePath(url: URL): string | null {
  try {
    return decodeURIComponent(url.pathname).replace(/^\/+/, '') || 'index.html';
  } catch {
    return null;
  }
}

/** Answers a request for one of the game's own addresses. */
export async function answerAppRequest(address: string, folders: AppFolders): Promise<ShellAnswer> {
  const url = parseAddress(address);
  if (!url) return refusal(400, 'Bad request');
  if (url.origin !== APP_ORIGIN) return refusal(404, 'Not found');
  const asked = decodePath(url);
  if (asked === null) return refusal(400, 'Bad request');
  // Resolving removes inner dots: `assets/../../secret` becomes `../secret` and is refused. On
  // Windows a path on another drive stays absolute, hence the second check. Without a leading `..`
  // the path also stays inside `pageFolder` when joined to it.
  const path = relative(folders.appFolder, resolve(folders.appFolder, asked));
  if (path.startsWith('..') || isAbsolute(path)) return refusal(403, 'Forbidden');

  const [top, ...rest] = path.split(sep);
  try {
    // Must finish before the read, which may need the file it draws. If it fails, the answer is
    // 404, as for a missing file.
    if (top === 'assets') await folders.prepareAsset?.(rest.join('/'));
    const body = await readFile(
      join(top === 'assets' || top === 'data' ? folders.appFolder : folders.pageFolder, path),
    );
    return {
      status: 200,
      type: CONTENT_TYPES[extname(path).toLowerCase()] ?? 'application/octet-stream',
      body,
    };
  } catch {
    return refusal(404, 'Not found');
  }
}
