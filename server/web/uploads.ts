/*
 * Serves community pictures from the database under paths that look like files. The path without
 * its leading slash is the image key; if no image has it, the file name is tried as a world's id.
 * A picture found by key may be cached for a year, while one found by id must be revalidated,
 * since the world may get another.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Db } from '../database/database';

/**
 * The groups are the key, the folder and the name without its extension.
 */
const UPLOAD_PATH =
  /^\/(assets\/levels\/community\/(backgrounds|maps|campaigns)\/([\w-]{1,140})\.(?:jpg|png))$/;

const findImage = (db: Db, key: string) =>
  db.selectFrom('image').select(['type', 'bytes']).where('key', '=', key).executeTakeFirst();

/** A page that knows no key asks by the world's id, and gets its present picture. */
async function findImageOfWorld(db: Db, folder: string, worldId: string) {
  // Campaign covers are found by key alone.
  if (folder === 'campaigns') return undefined;
  const world = await db
    .selectFrom('world')
    .select(['bgKey', 'mapKey'])
    .where('worldId', '=', worldId)
    .executeTakeFirst();
  return world && findImage(db, folder === 'maps' ? world.mapKey : world.bgKey);
}

/** Serves an uploaded picture from the database; false when the path names none. */
export async function answerUpload(db: Db, path: string, request: IncomingMessage, response: ServerResponse) {
  const [, key, folder, name] = UPLOAD_PATH.exec(path) ?? [];
  if (!key || (request.method !== 'GET' && request.method !== 'HEAD')) return false;
  const byKey = await findImage(db, key);
  const image = byKey ?? (await findImageOfWorld(db, folder, name));
  if (!image) return false;
  const bytes = new Uint8Array(image.bytes);
  response.writeHead(200, {
    'content-type': image.type,
    'content-length': bytes.length,
    'cache-control': byKey ? 'public, max-age=31536000, immutable' : 'no-cache',
    'content-security-policy': "sandbox; default-src 'none'",
    'x-content-type-options': 'nosniff',
  });
  response.end(bytes);
  return true;
}
