import { createHash } from 'node:crypto';
import sharp from 'sharp';
import type { Caller } from '../accounts/callers';
import { addStrike, readEditorAccess } from '../accounts/editor-standing';
import type { Db } from '../database/database';
import { MIB } from '../http/api';
import { Refusal } from '../http/refusal';
import type { Services } from '../services';

export const MAX_IMAGE_BYTES = 20 * MIB;
const MAX_WIDTH = 1920;
const MAX_HEIGHT = 1080;
const MAP_SIDE = 600;

const JPEG = {
  format: 'jpeg',
  extension: 'jpg',
  signature: Buffer.from('ffd8ff', 'hex'),
  options: { quality: 85 },
} as const;
const PNG = {
  format: 'png',
  extension: 'png',
  signature: Buffer.from('89504e470d0a1a0a', 'hex'),
  options: {},
} as const;

const fitsScreen = (width: number, height: number) => width <= MAX_WIDTH && height <= MAX_HEIGHT;

const KINDS = {
  background: { ...JPEG, folder: 'backgrounds', fits: fitsScreen },
  map: {
    ...PNG,
    folder: 'maps',
    fits: (width: number, height: number) => width === MAP_SIDE && height === MAP_SIDE,
  },
  cover: {
    ...JPEG,
    folder: 'campaigns',
    fits: (width: number, height: number) => fitsScreen(width, height) && width * 9 === height * 16,
  },
};

export type ImageKind = keyof typeof KINDS;

/** The picture written anew, without whatever else the file held; nothing if it isn't one of that kind. */
export async function cleanImage(kind: ImageKind, sent: unknown): Promise<Buffer | undefined> {
  const { format, signature, options, fits } = KINDS[kind];
  // The signature comes first, so that no other decoder ever sees the bytes.
  if (!Buffer.isBuffer(sent) || !sent.subarray(0, signature.length).equals(signature)) return undefined;
  try {
    const image = sharp(sent, { limitInputPixels: MAX_WIDTH * MAX_HEIGHT });
    const { width, height } = await image.metadata();
    return fits(width, height) ? await image.toFormat(format, options).toBuffer() : undefined;
  } catch {
    return undefined;
  }
}

/** Throws unless the picture may be shown. A rejection is a strike. */
export async function reviewImage(
  { outside, db, clock }: Services,
  caller: Caller,
  image: Buffer,
  unavailableCode: string,
): Promise<{ moderationWarning?: true }> {
  const review = await outside.reviewImage(image);
  if (review.verdict === 'unavailable')
    throw new Refusal(503, unavailableCode, 'Images cannot be reviewed right now.');
  if (review.verdict === 'reject') {
    const { reasonCode } = review;
    if (!caller.isAdmin) await addStrike(db, caller.sub, reasonCode, clock());
    const access = await readEditorAccess(db, caller, clock());
    throw new Refusal(422, 'IMAGE_MODERATION_REJECTED', 'This image is not allowed.', {
      reasonCode,
      ...access,
    });
  }
  return review.verdict === 'warn' ? { moderationWarning: true } : {};
}

export interface NewImage {
  kind: ImageKind;
  /** The world or campaign that shows it. */
  contentId: string;
  owner: string;
  /** A key is never used twice: browsers keep what they got under it. */
  stamp: number;
  bytes: Buffer;
}

/** Answers the key, which is the picture's path on the web origin. */
export async function storeImage(
  tx: Db,
  { kind, contentId, owner, stamp, bytes }: NewImage,
): Promise<string> {
  const { folder, extension, format } = KINDS[kind];
  const key = `assets/levels/community/${folder}/${contentId}-${stamp}.${extension}`;
  const sha256 = createHash('sha256').update(bytes).digest('hex');
  await tx
    .insertInto('image')
    .values({ key, type: `image/${format}`, sha256, owner, createdAt: stamp, bytes })
    .execute();
  return key;
}

export async function readImage(db: Db, key: string): Promise<Uint8Array | undefined> {
  const image = await db.selectFrom('image').select('bytes').where('key', '=', key).executeTakeFirst();
  return image && new Uint8Array(image.bytes);
}

export async function deleteImages(tx: Db, ...keys: string[]): Promise<void> {
  await tx.deleteFrom('image').where('key', 'in', keys).execute();
}
