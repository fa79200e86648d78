import { blockIdToIndex, isBoardCollectibleType, PORTAL_TYPE } from '../../../rules/block-table';

const PREFIXES = /^(invader:)?(oriented:)?(lucky:)?/;

/** A streamed sprite id, taken apart. */
export interface SpriteName {
  invader: boolean;
  oriented: boolean;
  lucky: boolean;
  /** What follows the three prefixes. */
  plain: string;
}

export function readSpriteName(sprite: string): SpriteName {
  const [prefixes = '', invader, oriented, lucky] = PREFIXES.exec(sprite) ?? [];
  return {
    invader: Boolean(invader),
    oriented: Boolean(oriented),
    lucky: Boolean(lucky),
    plain: sprite.slice(prefixes.length),
  };
}

/** The colour of a burst, or null for any other sprite. */
export const burstColorOf = (sprite: string): number | null =>
  /^match:[0-9a-f]{6}$/.test(sprite) ? Number.parseInt(sprite.slice(-6), 16) : null;

/** Whether a falling piece would come to rest on it. */
export function opponentSpriteBlocksFall(sprite: string): boolean {
  const id = sprite.replace(PREFIXES, '');
  if (!id || id.startsWith('match:')) return false;
  if (id.startsWith('reward:')) return true;
  const type = blockIdToIndex(id);
  return type !== PORTAL_TYPE && !isBoardCollectibleType(type);
}
