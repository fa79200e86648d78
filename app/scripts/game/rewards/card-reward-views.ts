/*
 * Wires the display of active cards to the running game, once for the HUD and once for the pause
 * menu. Both views draw on the same card list and definitions through small getters, and their
 * methods are returned under the port names the rest of the game calls.
 */
import { matchStream } from '../../runtime/lobby-window';
import { createActiveEffectsRuntimeDomain } from '../cards/active-effects-runtime';
import { createPauseUpgradesView } from '../outcome/pause/cards-view';
import type { RewardPorts, RewardSystemParts } from './reward-ports';

const isTimedMode = ({ versus, survival, inferno }: RewardPorts['_runMode']): boolean =>
  versus || survival || inferno;

/** The cards at work: a strip in the HUD, a row in the pause menu. */
export function createCardRewardViews(
  api: RewardPorts,
  { collectOpponentActiveEffects }: Pick<RewardSystemParts, 'collectOpponentActiveEffects'>,
) {
  const { document, _runMode: runMode } = api;
  // These getters look the value up on each call, so the views also see a list or session that has
  // been replaced since they were built.
  const activeCards = () => api._cardState.activeCards;
  const cardDefs = () => api.CARD_DEFS;
  const rival = () => api._versusOpponentUiSession;

  const effects = createActiveEffectsRuntimeDomain({
    document,
    isPlaying: () => runMode.running && !runMode.paused,
    isVersus: () => runMode.versus,
    isTimedMode: () => isTimedMode(runMode),
    playExpiryTick: api.playEffectExpiryTick,
    activeCards,
    statusEffects: api._captureVersusAttackEffects,
    cardDefs,
    iceBootActive: () => api._boardLevelState.iceBootActive,
    hookShieldActive: () => api._boardLevelState.hookShieldActive,
    cardText: api._cardText,
    durationLabel: api._activeCardDurationLabel,
    translate: api.t,
    // The stream is cast to a shape with an optional `selected`. A missing stream, a missing
    // method and an empty id all end as an empty string, so the caller need not tell them apart.
    selectedOpponentId: () =>
      (matchStream(api.window) as { selected?(): string } | undefined)?.selected?.() || '',
    opponentIntel: () => rival().intel(),
    opponentIntelPlayerId: () => rival().intelPlayerId(),
    opponentIntelReceivedAt: () => rival().intelReceivedAt(),
    opponentRank: (id) => api._versusLiveRankByPlayer.get(id),
    collectOpponentActiveEffects,
    // Called on its object, because the browser's `performance.now` throws when it is detached
    // from it.
    now: () => api.performance.now(),
  });

  const pause = createPauseUpgradesView({
    document,
    computedStyle: api.computedStyle,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    getBodyScale: () => api.getBodyTransformInfo().scale,
    cardDefs,
    activeCards,
    isConsumable: api._isConsumableActiveCard,
    durationLabel: api._activeCardDurationLabel,
    cardMarkup: api._cardInnerMarkup,
    activeCardMode: api._activeCardMode,
    cardText: api._cardText,
    translate: api.t,
    renderOpponentIntel: api._renderVersusOpponentIntel,
  });

  // The pause methods are handed out apart from their object, so they have to work without `this`.
  return {
    _activeEffectsRuntime: effects,
    _opponentActiveEffectsView: effects.opponent,
    _pauseUpgradesView: pause,
    renderPauseActiveCards: pause.render,
    scrollPauseActiveCards: pause.scrollPage,
    updatePauseActiveScrollArrows: pause.updateArrows,
    _startPauseActiveDrag: pause.startDrag,
    _movePauseActiveDrag: pause.moveDrag,
    _endPauseActiveDrag: pause.endDrag,
  } satisfies Partial<RewardPorts>;
}
