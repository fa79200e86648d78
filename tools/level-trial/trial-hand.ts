import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import { missionAssigneeAllowsOwner } from '../../app/scripts/game/outcome/missions/mission-records';
import type { FallingPiece } from '../../app/scripts/game/piece/types';
import type { PlainItemKind } from '../../app/scripts/inventory/types';
import { SKULL_TYPE } from '../../app/scripts/rules/block-table';
import { BOARD_ROWS } from '../../app/scripts/rules/board-tuning';
import type { Landing, TrialPlayer } from './trial-player';

/** How long the player looks at a dialog, or at a reel of the jackpot. */
const DIALOG_MS = 500;
/** Nobody answers a new piece sooner. */
const REFLEX_MS = 500;
/** After so many steps with one piece the player gives way: two who push each other would never land. */
const MOST_STEPS = 16;

const PIECES_BETWEEN_ITEMS = 3;
/** With each step of a piece. */
const ITEM_CHANCE = 0.15;
/** All but the potion, which wins the level. */
const ITEMS: readonly PlainItemKind[] = [
  'ice_boot',
  'hook_shield',
  'earthquake',
  'board_clear',
  'card_upgrade',
  'secret_goggles',
];

/** A player at the keys of one game. */
export interface TrialHand {
  readonly pieces: number;
  /** Answers what the game asks. True while it asks something. */
  answer(now: number): boolean;
  steer(now: number): void;
}

/** Who tries everything takes cards and uses items; they would make the level easier than it is. */
export function createTrialHand(
  game: GamePorts,
  player: TrialPlayer,
  whim: () => number,
  triesEverything = false,
): TrialHand {
  let piece: FallingPiece | null = null;
  let target: Landing = { col: 0, turns: 0 };
  let partnersPiece = '';
  let actAt = 0;
  let pieces = 0;
  let steps = 0;

  const ownMissions = () => {
    const { playerIndex, hostPlayerIndex } = game._coopSessionState;
    return game._missionState.currentMissions.filter((mission) =>
      missionAssigneeAllowsOwner(mission, playerIndex, { coop: game._runMode.coop, hostPlayerIndex }),
    );
  };

  const topOf = (col: number): number => {
    const row = game._gameBoard.grid.findIndex((cells) => cells[col]);
    return row < 0 ? BOARD_ROWS : row;
  };

  /** Where a piece lands soon, the player decides while there is still time for a few steps. */
  function thinkingMs({ row, col }: FallingPiece): number {
    const fallMs = ((topOf(col) - 1 - row) / game.normalFallCellsPerSecond()) * 1000;
    return Math.min(player.thinkMs, Math.max(REFLEX_MS, fallMs - 3 * player.moveMs));
  }

  function aim({ type, col, _rotation: rotation = 0 }: FallingPiece): void {
    target = player.choose(
      {
        grid: game._gameBoard.grid,
        piece: { type, col, rotation },
        next: game._nextPieceChoices.type,
        missions: ownMissions(),
        typeCount: game._runProgress.activeLevelConfig.maxTypes,
        mayTurn: game._canRotateCurrentBlock(),
      },
      whim,
    );
    if (whim() >= player.slips) return;
    const beside = target.col + (whim() < 0.5 ? -1 : 1);
    // Beside a skull, everybody takes care.
    if (game._gameBoard.grid[topOf(beside)]?.[beside]?.type === SKULL_TYPE) return;
    target.col = Math.max(0, Math.min(game._boardDimensions.cols - 1, beside));
  }

  /** The partner's piece, when a mission wants the two to meet in the air. */
  function twinOf({ type }: FallingPiece) {
    const { piece: other } = game._coopPeerPieceSession;
    const isWanted = ownMissions().some(({ kind, completed, count }) => kind === 'air' && completed < count);
    return isWanted && other?.type === type ? other : null;
  }

  function question(): (() => unknown) | null {
    const { active, started, isOwner } = game._coopModal;
    if (active && !(started && isOwner)) return () => {};
    if (game._jackpotRuntimeState.round) return () => game._jackpotStopNextReel();
    if (triesEverything && game._xpState.dialogOpen) {
      return () => game._selectXPCard(0, game._cardState.pendingCardRoll[0]);
    }
    if (active?.type === 'cards') return () => game._coopModal.action({ op: 'skip' });
    if (game._xpState.dialogOpen) return () => game._closeExperienceDialog();
    if (game._creatorHint.key) return () => game._creatorHint.continueHint();
    if (game._specialIntroSession.active) return () => game._closeSpecialIntro();
    return null;
  }

  function getItem(): void {
    if (pieces % PIECES_BETWEEN_ITEMS > 0) return;
    game._awardItem(ITEMS[Math.floor(whim() * ITEMS.length)], { silent: true });
  }

  function useItem(): void {
    const { visible } = game._inventoryState;
    const kinds = [...new Set(visible)];
    if (kinds.length > 0) game._useItem(visible.indexOf(kinds[Math.floor(whim() * kinds.length)]));
  }

  return {
    get pieces() {
      return pieces;
    },

    answer(now) {
      if (!triesEverything) game._xpState.value = 0;
      const reply = question();
      if (reply && now >= actAt) {
        actAt = now + DIALOG_MS;
        reply();
      }
      return reply !== null;
    },

    steer(now) {
      const { current } = game._gameBoard;
      if (!current || !game._runMode.running) return;
      const partners = game._coopPeerPieceSession.piece?.pieceId ?? '';
      if (current !== piece) {
        piece = current;
        pieces++;
        steps = 0;
        actAt = now + thinkingMs(current);
        aim(current);
        if (triesEverything) getItem();
      } else if (partners !== partnersPiece) aim(current);
      partnersPiece = partners;

      if (now < actAt) return;
      actAt = now + player.moveMs;
      if (triesEverything && whim() < ITEM_CHANCE) return useItem();
      const twin = twinOf(current);
      const { col } = steps < MOST_STEPS ? (twin ?? target) : current;
      if (col !== current.col) steps++;
      if (target.turns > 0) {
        target.turns--;
        game._rotateCurrentBlockClockwise();
      } else if (current.col > col) game.moveLeft();
      else if (current.col < col) game.moveRight();
      else if (twin ? current.vy > twin.vy : player.dropsFast) game.hardDrop();
    },
  };
}
