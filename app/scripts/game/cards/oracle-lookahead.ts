import type { NextPieceChoice } from '../piece/types';
import type { CardOrId } from './card-families';
import type { ActiveCard } from './types';

/** Keeps as many pieces in sight as Oracle cards are in effect. */
export interface OracleLookaheadSession {
  /** False when the forecast is full. */
  add(): boolean;
  /** False when there was none. */
  remove(): boolean;
  sync(): void;
}

export interface OracleLookaheadDeps {
  queue(): readonly unknown[];
  activeCards(): readonly ActiveCard[];
  familyId(id: CardOrId): string;
  limit(): number;
  consumeForecast(): NextPieceChoice;
  ensureForecasts(): void;
  push(choice: NextPieceChoice): void;
  pop(): void;
  refresh(): void;
}

/**
 * Shows one piece more for every Oracle card in effect. What it shows is taken from the one forecast that all
 * pieces come from, so the sequence of a match stays the same for everybody, whatever cards they hold.
 */
export function createOracleLookaheadSession(deps: OracleLookaheadDeps): OracleLookaheadSession {
  const wanted = (): number => {
    const inEffect = deps
      .activeCards()
      .filter(({ id, pendingActivation }) => !pendingActivation && deps.familyId(id) === 'oracle_peek');
    return Math.min(deps.limit(), inEffect.length);
  };

  return {
    add() {
      if (deps.queue().length >= deps.limit()) return false;
      deps.push(deps.consumeForecast());
      deps.ensureForecasts();
      deps.refresh();
      return true;
    },
    remove() {
      if (deps.queue().length === 0) return false;
      deps.pop();
      deps.refresh();
      return true;
    },
    sync() {
      const missing = wanted() - deps.queue().length;
      for (let piece = missing; piece < 0; piece++) deps.pop();
      for (let piece = 0; piece < missing; piece++) deps.push(deps.consumeForecast());
      deps.ensureForecasts();
      deps.refresh();
    },
  };
}
