/*
 * Connects the attack dispatcher to the parts of the game that carry each attack out. Timed
 * effects are built first from the shared attack state and then given to the dispatcher, next to
 * the start functions of wall, zone and mess. Thefts, exchanges and world changes go out through
 * callbacks into the ports or the combat record. Nothing is struck while wiring; the effects
 * follow when the returned dispatcher is used.
 */
import { MIN_BOARD_COLS } from '../../../../rules/board-tuning';
import {
  VERSUS_FALL_SPEED_ATTACK_BONUS,
  VERSUS_MISSION_COMBO_STEAL_AMOUNT,
  VERSUS_MISSION_SCORE_STEAL_AMOUNT,
  VERSUS_TIME_SPEED_ATTACK_BONUS,
} from '../../../../rules/versus/attack-tuning';
import {
  type AttackDispatcher,
  createVersusAttackEffectDispatcher,
} from '../../../../versus/attacks/attack-dispatcher';
import type { BoardAttacks } from '../../../../versus/attacks/board-attack-composition';
import { useStealGuard } from '../../../../versus/attacks/steal-guard';
import { createVersusTimedAttackEffects } from '../../../../versus/attacks/timed-attack-effects';
import type { VersusCombatComposition } from './combat-composition';
import { statusNotices } from './combat-page';
import type { CombatPorts } from './combat-ports';

/** Joins each kind of attack to the part of the game that suffers it. */
export function wireAttackEffects(
  api: CombatPorts,
  combat: VersusCombatComposition,
  { wall, zone, mess }: BoardAttacks,
): AttackDispatcher {
  // Held as an object so that the mode flags are read at each call and not frozen at wiring time.
  const { _runMode: run } = api;
  const { _versusAttackState: state } = combat;

  const timed = createVersusTimedAttackEffects({
    state,
    // Either mode is enough, so timed attacks also work in an inferno run without rivals.
    isActive: () => run.versus || run.inferno,
    fallBonus: VERSUS_FALL_SPEED_ATTACK_BONUS,
    timeBonus: VERSUS_TIME_SPEED_ATTACK_BONUS,
    // Wrapped in arrows, this and the callbacks after it look up their port when called; the
    // port's owner may therefore be put in place after the wiring.
    resetHorizontalInput: () => api._resetVersusHorizontalControlInput(),
    botActive: () => run.adminBot,
    invalidateBotPiece: () => api._botMovement.invalidatePiece(),
    refreshNextDisplay: () => api.refreshNextDisplay(),
    playFallSpeed: () => api.playVersusFallSpeedAttackSound(),
    playReverse: () => api.playVersusReverseAttackSound(),
    playTimeSpeed: () => api.playVersusTimeSpeedAttackSound(),
    playHideNext: () => api.playVersusHideNextAttackSound(),
    showStatus: statusNotices(api),
  });

  return createVersusAttackEffectDispatcher({
    state,
    timed,
    queues: api._versusAttackSession,
    isVersus: () => run.versus,
    isInferno: () => run.inferno,
    // A function, since zone attacks alter the width during a match, while the minimum beside it
    // stays constant.
    cols: () => api._boardDimensions.cols,
    minCols: MIN_BOARD_COLS,
    scoreStealLimit: VERSUS_MISSION_SCORE_STEAL_AMOUNT,
    comboStealLimit: VERSUS_MISSION_COMBO_STEAL_AMOUNT,
    // The name inside the body is the imported function, so this does not call itself. The guard
    // count is read afresh for each theft.
    useStealGuard: () =>
      useStealGuard({
        count: () => api._cardState.versusStealGuardCount,
        cards: api._cardActivationRules,
        renderUpgrades: () => api._pauseUpgradesView.renderIfOpen(),
      }),

    // Wraps the bare number for the dispatcher: 25 stolen becomes { amount: 25 }. The mission
    // theft below is wrapped the same way, while item and card thefts pass their result through
    // unchanged.
    stealXP: () => ({ amount: combat._stealVersusLocalXP() }),
    stealItem: () => api._stealRandomVersusInventoryItem(),
    stealCard: () => api._stealRandomVersusInventoryCard(),
    stealMissionProgress: (kind, amount) => ({
      amount: combat._stealVersusDuelMissionProgress(kind, amount),
    }),
    flailDamage: (percent, attackerId) => api._applyDeathmatchFlailDamage(percent, attackerId),
    exchangeObjects: combat._versusInventoryExchangeSession.apply,
    // Unlike this arrow, the inventory exchange above and the parasite swarm below are read from
    // combat at once. Both must already be there when the wiring runs, and neither may depend on
    // this.
    exchangeBoard: (id, board) => api._applyVersusBoardExchangeAttack(id, board),
    levelBack: () => api._versusWorldShift.back(),
    randomTeleport: () => api._versusWorldShift.teleport(),
    hallucinations: (seconds) => api._versusHallucinations.start(seconds),
    pieceRain: () => api._versusPieceRain.start({ append: true }),
    flipBoard: () => api._requestBoardFlip({ queue: true }),
    parasiteSwarm: combat._applyVersusParasiteSwarmAttack,
    startMess: mess.start,
    startShrinkZone: zone.startShrink,
    startWall: wall.start,
  });
}
