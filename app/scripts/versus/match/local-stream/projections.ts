/** What each capture needs to know of the running game. */
import type { LocalBoardActivityState } from '../../stream/capture/board-activity';
import type { BoardCaptureState } from '../../stream/capture/board-snapshot';
import type { BotSummaryState, IntelCaptureState } from '../../stream/capture/intel-snapshot';
import type { AttackEffect } from '../../stream/intel-types';
import type { RankState } from '../../stream/live-rank-session';
import { captureVersusAttackEffects } from './attack-effects';
import type { LiveRun } from './live-run';

export function activityState(run: LiveRun): LocalBoardActivityState {
  const { mode, completion, jackpot, xp } = run;
  const { transitionStarted, pendingCascade, waitingForSpace } = completion;
  // A pending advance counts twice: as a flag of its own and as one of the four signs of a
  // finished level. With only `waitingForSpace` set, `levelComplete` is true while
  // `pendingAdvance` and `transitionStarted` stay false.
  const pendingAdvance = Boolean(completion.pendingAdvance);
  // Missing parts of the run read as false: without a start screen no map is open, and outside
  // versus a challenge that is still set makes no campaign race. A jackpot counts as active during
  // its round or while a sequence is set.
  return {
    campaignRace: mode.versus && run.challenge?.match?.world.mode === 'campaign_race',
    mapOpen: run.startScreen?.classList.contains('campaign-worlds-open') ?? false,
    running: mode.running,
    paused: mode.paused,
    pendingAdvance,
    transitionStarted,
    jackpotActive: Boolean(jackpot.round?.active || jackpot.sequence),
    xpDialogVisible: xp.dialogOpen || xp.dialogClosing,
    levelComplete: transitionStarted || pendingCascade || waitingForSpace || pendingAdvance,
  };
}

/**
 * Nothing is copied here; grid, piece and config are whatever the run holds. The caller works out
 * `activity` beforehand, since that takes its own projection.
 */
export const boardState = (run: LiveRun, activity: number): BoardCaptureState => ({
  versus: run.mode.versus,
  paused: run.mode.paused,
  running: run.mode.running,
  grid: run.board.grid,
  current: run.board.current,
  earthquakeActive: Boolean(run.earthquake.state),
  bombEarthquakeActive: Boolean(run.bombEarthquake.state()),
  boardIceAsyncResolution: run.boardLevel.iceAsyncResolution,
  inboundInvader: run.invasion.inbound?.activePiece,
  cols: run.dimensions.cols,
  rows: run.rows,
  config: run.progress.activeLevelConfig,
  boardRotation: run.boardRotation,
  level: run.progress.level,
  score: run.progress.score,
  xpValue: run.xp.value,
  xpMax: run.xp.threshold,
  timeLeftMs: run.timing.timeLeftMs,
  centinelCount: run.cards.centinelCount,
  hallucinating: run.hallucinations.active,
  activity,
});

/**
 * Shared by `intelState` and the intel runtime's own `attackEffects`, so both derive the list from
 * the same six sources.
 */
export const attackEffects = (run: LiveRun): AttackEffect[] =>
  captureVersusAttackEffects({
    state: run.attack,
    hallucinations: run.hallucinations,
    parasites: run.parasites.entries,
    pieceRain: run.pieceRain,
    invasion: run.invasion,
    invasionVariants: run.invasionVariants,
  });

/**
 * Health and its maximum are filled in whatever the mode, beside the `deathmatch` value.
 */
export const intelState = (run: LiveRun): IntelCaptureState => ({
  versus: run.mode.versus,
  activeCards: run.cards.activeCards,
  attackEffects: attackEffects(run),
  iceBootActive: run.boardLevel.iceBootActive,
  hookShieldActive: run.boardLevel.hookShieldActive,
  itemSlots: run.inventory.visible,
  queuedItemSlots: run.inventory.queued,
  missions: run.missions.currentMissions,
  deathmatch: run.deathmatch(),
  health: run.deathmatchRun.health,
  maxHealth: run.versusRules.deathmatchMaxHealth,
});

/**
 * Builds on `intelState`, so each summary gathers the attack effects anew. A field added there
 * reaches the summary too, unless a key below the spread has the same name.
 */
export const summaryState = (run: LiveRun, activity: number): BotSummaryState => ({
  ...intelState(run),
  grid: run.board.grid,
  rows: run.rows,
  cols: run.dimensions.cols,
  activity,
  score: run.progress.score,
  xp: run.xp.value,
  xpMax: run.xp.threshold,
});

/**
 * The level comes from `routeLevel()`, whereas `boardState` reports `progress.level`; the two are
 * separate sources and must not be swapped.
 */
export const rankState = (run: LiveRun): RankState => ({
  // Rivals take no rank of a lower level than the last: after a teleport they would refuse all that follow.
  level: run.routeLevel(),
  score: run.progress.score,
  xp: run.xp.value,
  xpMax: run.xp.threshold,
  missions: run.missions.currentMissions,
  deathmatch: run.deathmatch(),
  health: run.deathmatchRun.health,
});
