import type { ActiveLevelConfig } from '../../launch/types';
import type { NextPieceChoice, PieceChoiceInput } from '../types';

/** How many pieces a bot thinks ahead. */
export const ADMIN_BOT_LOOKAHEAD_LIMIT = 4;

export interface BotForecastPorts {
  /** The level in force. */
  config(): ActiveLevelConfig;
  level(): number;
  /** Whether a bot or the demo plays and wants to think ahead. */
  active(): boolean;
  limit(): number;
  /** How many pieces the Oracle shows beyond the next one. */
  visibleCount(): number;
  normalize(choice: PieceChoiceInput): NextPieceChoice;
  randomNextType(): NextPieceChoice;
  /** A rival's attack hides the preview. */
  previewCovered(): boolean;
  /** What a player sees: the next piece, then the Oracle's forecast. */
  visibleChoices(): NextPieceChoice[];
}

export interface BotForecastSnapshot {
  choices: NextPieceChoice[];
  levelKey: string;
}

/** Draws pieces ahead of their time. Every new piece of the game comes from here, with or without a bot. */
export interface BotForecastSession {
  currentLevelKey(): string;
  reset(): void;
  /** Starts the present level afresh. */
  resetForLevel(): void;
  /** Forgets what was drawn for another level. */
  discardStale(): void;
  prependHiddenChoice(choice: PieceChoiceInput): void;
  /** Draws as far ahead as an active bot thinks. */
  ensure(): void;
  /** The next choice of the level's sequence. */
  consume(): NextPieceChoice;
  /** What a bot may know: no more than a player sees. */
  upcoming(limit?: number): NextPieceChoice[];
  pendingChoices(): NextPieceChoice[];
  snapshot(): BotForecastSnapshot;
  restore(saved: Partial<BotForecastSnapshot> | null | undefined): void;
}

const copies = (choices: readonly NextPieceChoice[] | undefined): NextPieceChoice[] =>
  (choices ?? []).map((choice) => ({ ...choice }));

export function createAdminBotForecastSession(ports: BotForecastPorts): BotForecastSession {
  let hidden: NextPieceChoice[] = [];
  let levelKey = '';

  function currentLevelKey(): string {
    const { globalLevel, level, maxTypes, specialSpawnChance, allowedSpecials } = ports.config();
    const numbers = [globalLevel ?? ports.level(), level, maxTypes, specialSpawnChance];
    return [...numbers.map((value) => Number(value) || 0), JSON.stringify(allowedSpecials ?? {})].join('|');
  }

  function resetForLevel(): void {
    hidden = [];
    levelKey = currentLevelKey();
  }

  function discardStale(): void {
    if (levelKey !== currentLevelKey()) resetForLevel();
  }

  const drawChoice = (): NextPieceChoice => ports.normalize(ports.randomNextType());

  function ensure(): void {
    discardStale();
    if (!ports.active()) return;
    const wanted = ports.limit() - 1 - ports.visibleCount();
    while (hidden.length < wanted) hidden.push(drawChoice());
  }

  return {
    currentLevelKey,
    reset() {
      hidden = [];
      levelKey = '';
    },
    resetForLevel,
    discardStale,
    prependHiddenChoice(choice) {
      discardStale();
      hidden.unshift(ports.normalize(choice));
    },
    ensure,
    consume() {
      discardStale();
      return hidden.shift() ?? drawChoice();
    },
    upcoming(limit = ports.limit()) {
      if (ports.previewCovered()) return [];
      ensure();
      return ports.visibleChoices().slice(0, limit);
    },
    pendingChoices: () => copies(hidden),
    snapshot: () => ({ choices: copies(hidden), levelKey }),
    restore(saved) {
      hidden = copies(saved?.choices);
      levelKey = saved?.levelKey ?? '';
    },
  };
}
