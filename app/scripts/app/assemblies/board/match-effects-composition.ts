/*
 * Composes the rules for matches, the search for them and what follows from them: rewards, blasts,
 * anvils, notices and the shake for a wrong orientation. The rules and the detector depend on each
 * other, so the rules are built first and reach the detector only when asked for groups. Rewards
 * and blasts are prepared next, because the anvils use them. Everything is then merged into one
 * object.
 */
import { bombBlastCellsForGroup } from '../../../game/blocks/bomb/blast';
import { createHiddenRewardRevealSession } from '../../../game/blocks/hidden-reward/reveal';
import { createMatchDetector, type MatchDetector } from '../../../game/board/matching/match-detector';
import { createBoardMatchRules } from '../../../game/board/matching/match-rules';
import { createOrientationMismatchView } from '../../../game/effects/orientation-mismatch-view';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { givesObstacleTime } from '../../../game/survival/obstacle-time';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { createAnvilMechanisms } from './match-effects-anvils';
import { createStageNotices } from './match-effects-notices';
import type { MatchEffectsComposition, MatchEffectsPorts } from './match-effects-types';

export function createMatchEffectsComposition(api: MatchEffectsPorts): MatchEffectsComposition {
  const { _gameBoard: board, _runMode: runMode, cellPos } = api;
  const getGrid = () => board.grid;
  const getCols = () => api._boardDimensions.cols;
  // Gives undefined for a row outside the grid, so callers can look past the edge without a check.
  const getCell = (row: number, col: number) => board.grid[row]?.[col];

  const rules = createBoardMatchRules({
    getGrid,
    getGearLandingBypassCell: () => api._boardLevelState.gearLandingMatchBypassCell,
    cellPos,
    // `detector` does not exist yet at this point, but it needs `rules.isMatchableCell` right
    // away. The rules must therefore not search for groups while they are being built.
    findMatchGroups: (anchor) => detector.findMatchGroups(anchor),
  });
  const detector: MatchDetector = createMatchDetector({
    getGrid,
    getCols,
    isMatchableCell: rules.isMatchableCell,
    normalizedRotation: api._normalizedBlockRotation,
    // A type without an entry in the table gives undefined instead of throwing.
    blockPoints: (type) => BLOCK_DEFS[type]?.points,
  });

  const rewards = createHiddenRewardRevealSession({
    // Time is given only for obstacles and only while a survival game is running. The economy is
    // not touched before that is known, so the other modes can do without one.
    onDestroyed(cell) {
      const survives = runMode.survival && runMode.running;
      if (survives && givesObstacleTime(cell)) api._survivalProgress.economy.awardObstacle(cell);
    },
    potionAvailable: api._isPotionAvailable,
    gogglesAvailable: api._secretGogglesAvailableForActiveLevel,
    isUnlimitedTime: isUnlimitedTimeMs,
    levelTimeMs: () => api._runProgress.activeLevelConfig.timeMs,
    createBlock: api.createBlockGroup,
    cellPos,
    addToScene: (obj) => void api.scene.add(obj),
    // Unlike `getCell`, this needs a row that exists; writing to one outside the grid would throw.
    setCell(row, col, cell) {
      board.grid[row][col] = cell;
    },
    getCell,
  });
  // Kept apart so that the anvils can take these two functions before the full composition is
  // there.
  const rewardsAndBombs: Pick<MatchEffectsComposition, 'bombBlastCellsForGroup' | 'revealBrickHiddenReward'> =
    {
      revealBrickHiddenReward: rewards.reveal,
      // Inside the function, the name means the imported one, so it does not call itself. The
      // bonus is read for each blast, so a card picked up during play counts from the next one.
      bombBlastCellsForGroup: (group) =>
        bombBlastCellsForGroup(group, {
          grid: board.grid,
          cols: getCols(),
          radiusBonus: api._cardState.bombExpandBonus,
        }),
    };

  const mismatch = createOrientationMismatchView({ getCell, cellPos });

  return {
    ...rewardsAndBombs,
    ...createAnvilMechanisms(api, rewardsAndBombs),
    ...createStageNotices(api),

    _boardMatchRules: rules,
    isBombType: rules.isBombType,
    isMatchableCell: rules.isMatchableCell,
    groupCenter: rules.groupCenter,

    anchoredMatchGroup: detector.anchoredMatchGroup,
    findMatchGroups: detector.findMatchGroups,
    findMatchGroupsForAnchors: detector.findMatchGroupsForAnchors,
    findSecretMatchesForAnchors: detector.findSecretMatchesForAnchors,

    _orientationMismatchView: mismatch,
    updateOrientationMismatchShakes: mismatch.update,
    // The two searches are passed along with each trigger, so the view itself can be built without
    // the detector.
    triggerOrientationMismatchFeedback: (row, col) =>
      mismatch.trigger(row, col, detector.anchoredMatchGroup, detector.theoreticalOrientationMatchGroup),
  };
}
