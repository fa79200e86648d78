import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType } from '../../board/types';
import type { CardStateFields } from '../../cards/types';
import type { NextPieceChoice, PieceChoiceInput, PieceDetails } from '../types';
import type { LevelSpawnChoiceOptions } from './level-spawn-choice';

/** The Oracle's forecast: three lists that change together, the nearest piece first. */
export type LookaheadQueues = Pick<
  CardStateFields,
  'lookaheadQueue' | 'lookaheadLuckyQueue' | 'lookaheadDetailsQueue'
>;

export interface NextPieceChoiceDeps {
  /** Asked at every use: an interrupted game swaps the lists for others. */
  lookahead(): LookaheadQueues;
  /** Draws the details that this choice still lacks, into the record itself. */
  prepareChoice(choice: NextPieceChoice): void;
  randomLevelSpawnChoice(options?: LevelSpawnChoiceOptions): NextPieceChoice;
  isVersusMode(): boolean;
  /** Whether the players of the match share one sequence of pieces. */
  piecesSynchronized(): boolean;
  /** The level's stream of that sequence. */
  pieceRandom(): RandomSource | null;
  isProgressiveMode(): boolean;
  /** Counts how long no bomb has come. */
  recordSpecialGeneratedChoice(type: BlockType): void;
  /** Makes this the next choice that the forecast hands out. */
  prependHiddenChoice(choice: NextPieceChoice): void;
}

export interface NextPieceChoices {
  readonly type: BlockType;
  readonly lucky: boolean;
  readonly details: PieceDetails;
  normalize(choice: PieceChoiceInput): NextPieceChoice;
  /** A fresh choice; the next piece stays what it is. */
  randomNextType(): NextPieceChoice;
  setNextChoice(choice: PieceChoiceInput): void;
  /** Without details, those of the present choice stay when the type does. */
  setNextType(type: BlockType, lucky?: boolean, details?: PieceDetails): void;
  pushLookaheadChoice(choice: PieceChoiceInput): void;
  /** Drops the furthest piece of the forecast. */
  popLookaheadChoice(): void;
}

/** Choices also come from saved games and from other players: only what a choice may hold gets through. */
function normalizePieceChoice(choice: PieceChoiceInput): NextPieceChoice {
  if (typeof choice === 'number') return { type: choice, lucky: false };
  const { type, lucky, boardFlipIntervalMs, mysteryTargetType, hiddenRewardType, brickColor } = choice;
  const normalized: NextPieceChoice = { type: Number.isInteger(type) ? type : 0, lucky: Boolean(lucky) };
  if (Number.isInteger(boardFlipIntervalMs)) normalized.boardFlipIntervalMs = boardFlipIntervalMs;
  if (Number.isInteger(mysteryTargetType)) normalized.mysteryTargetType = mysteryTargetType;
  if (hiddenRewardType === null || Number.isInteger(hiddenRewardType)) {
    normalized.hiddenRewardType = hiddenRewardType;
  }
  if (typeof brickColor === 'string') normalized.brickColor = brickColor;
  return normalized;
}

export function createNextPieceChoiceSession(deps: NextPieceChoiceDeps): NextPieceChoices {
  let next: { type: BlockType; lucky: boolean; details: PieceDetails } = {
    type: 0,
    lucky: false,
    details: {},
  };

  function prepare(choice: PieceChoiceInput): NextPieceChoice {
    const prepared = normalizePieceChoice(choice);
    deps.prepareChoice(prepared);
    return prepared;
  }

  function setNextChoice(choice: PieceChoiceInput): void {
    const { type, lucky, ...details } = prepare(choice);
    next = { type, lucky, details };
  }

  return {
    get type() {
      return next.type;
    },
    get lucky() {
      return next.lucky;
    },
    get details() {
      return next.details;
    },
    normalize: normalizePieceChoice,
    randomNextType() {
      const shared = deps.isVersusMode() && deps.piecesSynchronized();
      const choice = deps.randomLevelSpawnChoice(
        shared ? { random: deps.pieceRandom() ?? undefined, consumeBaseBeforeLuck: true } : undefined,
      );
      if (deps.isProgressiveMode()) deps.recordSpecialGeneratedChoice(choice.type);
      return prepare(choice);
    },
    setNextChoice,
    setNextType(type, lucky = false, details = type === next.type ? next.details : {}) {
      setNextChoice({ ...details, type, lucky });
    },
    pushLookaheadChoice(choice) {
      const { type, lucky, ...details } = prepare(choice);
      const { lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue } = deps.lookahead();
      lookaheadQueue.push(type);
      lookaheadLuckyQueue.push(lucky);
      lookaheadDetailsQueue.push(details);
    },
    popLookaheadChoice() {
      const { lookaheadQueue, lookaheadLuckyQueue, lookaheadDetailsQueue } = deps.lookahead();
      const type = lookaheadQueue.pop();
      const lucky = Boolean(lookaheadLuckyQueue.pop());
      const details = lookaheadDetailsQueue.pop();
      // The shared sequence must lose nothing when one player sees less of it.
      if (deps.isVersusMode() && type !== undefined) deps.prependHiddenChoice({ ...details, type, lucky });
    },
  };
}
