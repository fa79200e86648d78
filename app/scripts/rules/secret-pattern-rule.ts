/*
 * Judges whether a block type may stand in a secret pattern, from the tables of a catalogue that
 * the caller hands in.
 */
import type { BlockType } from '../game/board/types';

export interface SecretPatternCatalogue {
  isRandomEditorBlockType(type: BlockType): boolean;
  normalBlockCount: number;
  blockIndexToId(type: BlockType): string;
  nonDroppableSpecialIds: ReadonlySet<string> | readonly string[];
  specialSpawnWeights: Readonly<Record<string, number>> | readonly { readonly id: string }[];
}

/** Whether a block may be part of a secret pattern: only what can fall, so never an item. */
export function isSecretPatternBlockType(blockIdx: unknown, catalogue: SecretPatternCatalogue): boolean {
  if (typeof blockIdx !== 'number' || !Number.isInteger(blockIdx)) return false;
  // Stands before the range check, so that a random editor block is refused even if its number
  // lies among the normal ones.
  if (catalogue.isRandomEditorBlockType(blockIdx)) return false;
  if (blockIdx >= 0 && blockIdx < catalogue.normalBlockCount) return true;
  const id = catalogue.blockIndexToId(blockIdx);
  const { nonDroppableSpecialIds: neverFalls, specialSpawnWeights: weights } = catalogue;
  if (!id || [...neverFalls].includes(id)) return false;
  // Being listed is enough, even with a weight of 0. `Object.hasOwn` keeps inherited names such as
  // "toString" from counting as specials.
  return Array.isArray(weights) ? weights.some((entry) => entry.id === id) : Object.hasOwn(weights, id);
}
