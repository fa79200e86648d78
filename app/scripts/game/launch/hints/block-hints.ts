/*
 * Decides when a special block or obstacle needs explaining and fills the card that explains it.
 * The functions that start with "maybe" hold the game's conditions and pass on to the show
 * functions, which hand the key, content and follow-up to the shared opener. Their boolean answer
 * is a contract: true means a hint opened and `afterClose` is left to it, false means the caller
 * must carry on by itself. What has been shown is remembered per block under a common key prefix.
 */
import { BLOCK_DEFS, type BlockDef } from '../../../rules/block-table';
import { DEFAULT_LINK_POINTS, groupScore, linkMultiplier } from '../../../rules/link-scoring';
import type { BlockInfo } from '../../board/block-info';
import type { BoardCell } from '../../board/types';
import type { GameplayIntroController, GameplayIntroControllerDeps } from './gameplay-intro-types';
import type { HintOpener } from './hint-opener';
import { renderSpecialBlockIntro, type ScorePill } from './special-intro-content';

const BLOCK_HINT_MS = 1000;

/**
 * Also the order of explanation: with lava and brick both new on the board, brick comes first.
 */
const OBSTACLES_IN_ORDER = ['brick', 'steel', 'lava', 'woodencrate'];
const OBSTACLE_COLORS: Readonly<Record<string, number>> = {
  lava: 0xff5a24,
  woodencrate: 0xb9783c,
  steel: 0xb8c2cc,
  cursed_statue: 0x7a3aaa,
};
const PLAIN_OBSTACLE_COLOR = 0x9ea8b4;

export type BlockHints = Pick<
  GameplayIntroController,
  | 'showFixedObstacle'
  | 'maybeShowFixedObstaclesBeforeSpawn'
  | 'showSpecial'
  | 'maybeShowSpecialForCurrent'
  | 'gridHasFixedObstacle'
>;

/** What linking so many blocks earns. */
export const pointsOf = (size: number, points: number): number =>
  groupScore(size, points) * linkMultiplier(size);

/** The hints about special blocks and obstacles. */
export function createBlockHints(deps: GameplayIntroControllerDeps, opener: HintOpener): BlockHints {
  const { keys, versions, t } = deps;
  const { isDue, open, actionsFor } = opener;

  function specialStats(def: BlockDef): ScorePill[] {
    // A hazard name takes precedence over a special name. Blocks outside the matchable set get no
    // point figures, since linking them isn't what the hint is about.
    if (!deps.matchableSpecials.has(def.hazard ?? def.special ?? '')) return [];
    const points = def.points ?? DEFAULT_LINK_POINTS;
    return [
      { label: t('match.blocks2'), points: pointsOf(2, points) },
      { label: t('match.blocks3'), points: pointsOf(3, points) },
      { label: t('match.blocks4'), points: pointsOf(4, points) },
    ];
  }

  function gridHas(isSought: (cell: BoardCell) => boolean): boolean {
    const grid = deps.getGrid();
    const cols = deps.cols();
    for (let row = 0; row < deps.rows; row++) {
      for (let col = 0; col < cols; col++) {
        // A row that doesn't exist is skipped like an empty cell, so a grid shorter than `rows`
        // doesn't throw.
        const cell = grid[row]?.[col];
        if (cell && isSought(cell)) return true;
      }
    }
    return false;
  }

  const gridHasFixedObstacle = (id: string): boolean => gridHas((cell) => cell.kind === id);

  /** The tag and the rule of a block or an obstacle. */
  function blockTexts(id: string): { tag: string; tagClass: string; desc: string } {
    // Texts a block lacks become empty strings, so the renderer always gets all three.
    const { tag = '', tagClass = '', desc = '' }: BlockInfo = deps.tBlockInfo(id);
    return { tag, tagClass, desc };
  }

  const hints: BlockHints = {
    gridHasFixedObstacle,

    showFixedObstacle(id, afterClose) {
      const type = deps.blockIdToIndexMap[id];
      // Compared with undefined because index 0 is a valid block type. There is no isDue check
      // here: the search before a spawn has already tested whether the obstacle was shown, and a
      // direct caller must decide for itself.
      if (type === undefined || deps.suppressOverlay()) return false;
      const key = keys.specialPrefix + id;
      const version = versions.special;
      return open({
        key,
        version,
        minimumMs: BLOCK_HINT_MS,
        render(card) {
          renderSpecialBlockIntro(card, {
            ...blockTexts(id),
            accent: deps.blockColorVar(OBSTACLE_COLORS[id] ?? PLAIN_OBSTACLE_COLOR),
            preview: deps.blockPreviewMarkupForType(type),
            kicker: deps.specialIntroNewText(),
            title: deps.fixedObstacleLabel(type),
            actions: actionsFor(key, version),
          });
        },
        pause: deps.pauseGameplayInput,
        afterClose,
        descriptor: { type: 'fixed', blockId: id, version },
      });
    },

    maybeShowFixedObstaclesBeforeSpawn(afterClose) {
      if (deps.isDemoMode() || !deps.tipsEnabled()) return false;
      // The cheap memory check runs first, so the grid is scanned only for obstacles that haven't
      // been explained.
      const unknown = OBSTACLES_IN_ORDER.find(
        (id) => !deps.hasShown(keys.specialPrefix + id, versions.special) && gridHasFixedObstacle(id),
      );
      if (unknown) {
        // Closing one hint searches again, so several new obstacles are explained one after
        // another. With brick and lava, brick's close opens lava, and lava's close finds nothing
        // more and runs `afterClose` once. The chain relies on a closed hint counting as shown;
        // otherwise the same obstacle would be found again.
        return hints.showFixedObstacle(unknown, () => {
          if (!hints.maybeShowFixedObstaclesBeforeSpawn(afterClose)) afterClose?.();
        });
      }
      // Reached only when no obstacle is left to explain. Here cells are compared by type index,
      // whereas obstacles are found by their `kind`.
      const clock = deps.blockIdToIndexMap.board_flip;
      if (clock === undefined || !gridHas((cell) => cell.type === clock)) return false;
      return hints.showSpecial(clock, { afterClose });
    },

    showSpecial(type, { force = false, afterClose } = {}) {
      const def = BLOCK_DEFS[type];
      // Plain blocks have neither a special nor a hazard and get no hint, not even with `force`.
      if (!def || !(def.special || def.hazard)) return false;
      const key = keys.specialPrefix + def.id;
      const version = versions.special;
      if (!isDue(key, version, { force })) return false;
      // With an `afterClose` the hint comes before a spawn, so the game isn't resumed on closing
      // and the descriptor says so. Without one, the fall in progress resumes.
      return open({
        key,
        version,
        minimumMs: BLOCK_HINT_MS,
        render(card) {
          const title = deps.tLabel(def);
          renderSpecialBlockIntro(card, {
            ...blockTexts(def.id),
            accent: deps.blockColorVar(def.color),
            preview: deps.blockPreviewMarkup(def, title, { active: true }),
            kicker: deps.specialIntroNewText(),
            title,
            stats: specialStats(def),
            actions: actionsFor(key, version),
          });
        },
        resumeRunning: !afterClose,
        pause: deps.pauseGameplayInput,
        afterClose,
        descriptor: {
          type: 'special',
          blockId: def.id,
          version,
          ...(afterClose && { beforeSpawn: true }),
        },
      });
    },

    maybeShowSpecialForCurrent() {
      const piece = deps.getCurrent();
      // A piece still in row 0 is turned away without being marked, so a later call can ask again
      // once it has moved down.
      if (deps.isDemoMode() || !piece || piece.specialIntroShown || piece.row === 0) return false;
      // Set before the hint is tried, so each piece asks once even if its hint turns out not to be
      // due.
      piece.specialIntroShown = true;
      return hints.showSpecial(piece.type);
    },
  };
  return hints;
}
