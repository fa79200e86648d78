import type { CardDefinition, CardOfferDetails, OfferedCard } from '../../cards/types';
import { type CoopPacket, countField, numberField, recordField } from '../../coop/wire/packets';
import type { ChoiceFocus } from '../card-choice/card-choice-types';
import type { CoopCardsAction, CoopHandEntry } from './coop-reward-types';

const MAX_HAND = 4;
const MAX_REROLLS = 99;
const MAX_WALL_ROWS = 3;
const MAX_WALL_COLS = 32;
const FOCUS: readonly ChoiceFocus[] = ['', 'xp-reroll', 'xp-skip'];

const textsOf = (value: unknown, limit: number): string[] =>
  Array.isArray(value) ? value.slice(0, limit).filter((text) => typeof text === 'string') : [];

/** A hand as the partner's machine is told of it: cards by id, and what was drawn for them. */
export const toCoopHand = (hand: readonly OfferedCard[] | null | undefined): CoopHandEntry[] =>
  (hand ?? []).map(({ id, versusWallRows, versusWallHeight, versusWallMaterials }) =>
    versusWallRows ? { id, versusWallRows, versusWallHeight, versusWallMaterials } : { id },
  );

function readWall(entry: CoopPacket): CardOfferDetails {
  const { versusWallRows: rows, versusWallHeight: height } = entry;
  if (!Array.isArray(rows)) return {};
  return {
    versusWallRows: rows.slice(0, MAX_WALL_ROWS).map((row) => textsOf(row, MAX_WALL_COLS)),
    versusWallHeight: Math.min(MAX_WALL_ROWS, Math.max(1, countField(height))),
    versusWallMaterials: textsOf(entry.versusWallMaterials, MAX_WALL_ROWS),
  };
}

/** The hand that was sent. Cards that this game doesn't know are left out. */
export function fromCoopHand(sent: unknown, definitions: readonly CardDefinition[]): OfferedCard[] {
  if (!Array.isArray(sent)) return [];
  return sent.slice(0, MAX_HAND).flatMap((entry) => {
    const fields = recordField(entry);
    const card = definitions.find(({ id }) => id === fields.id);
    return card ? [{ ...card, ...readWall(fields) }] : [];
  });
}

export const readCoopRerolls = (sent: unknown): number => Math.min(MAX_REROLLS, countField(sent));

/** Checks what a player has done in a shared choice. Null when it is nothing that can be done there. */
export function readCoopCardsAction(sent: unknown): CoopCardsAction | null {
  const { op, index, action, roll } = recordField(sent);
  switch (op) {
    case 'focus':
    case 'select': {
      const card = Math.trunc(numberField(index));
      return Number.isNaN(card) ? null : { op, index: card };
    }
    case 'focusAction': {
      const focus = FOCUS.find((name) => name === action);
      return focus === undefined ? null : { op, action: focus };
    }
    case 'skip':
      return { op };
    case 'reroll':
      return Array.isArray(roll) ? { op, roll } : null;
  }
  return null;
}
