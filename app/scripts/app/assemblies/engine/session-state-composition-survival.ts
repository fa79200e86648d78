/*
 * Maps the game's ports to what the survival runtime asks for, so that a run can advance its level
 * and start walls, shrinking zones, messes and parasites through the versus ports. Records are
 * passed on as shared objects, while many calls are wrapped so that their port is looked up when
 * used. What follows a new level is left to the caller's `onLevelAdvanced`.
 */
import type { CardDefinition } from '../../../game/cards/types';
import type { GameplayStateRuntime } from '../../../game/engine/gameplay-state-runtime';
import type { SurvivalRuntimeDeps } from '../../../game/survival/survival-runtime';
import type { SessionStatePorts } from './session-state-composition-parts';

/** What a survival run asks of the rest of the game. Its hazards borrow the attacks of versus. */
export function survivalRuntimeDeps(
  api: SessionStatePorts,
  game: GameplayStateRuntime,
  onLevelAdvanced: () => void,
): SurvivalRuntimeDeps {
  return {
    runMode: api._runMode,
    runProgress: game.progress,
    timing: game.timing,
    boardDimensions: {
      // A getter, so a board that changes its width is followed; a copied number would stay at the
      // old width.
      get cols() {
        return api._boardDimensions.cols;
      },
    },
    attackState: api._versusAttackState,
    attackSession: api._versusAttackSession,
    effects: api.survivalEffects,
    specialConfiguration: api._survivalSpecialConfiguration,
    fallMs: api._survivalFallMs,
    updateUI: api.updateUI,
    refreshNext: () => void api.refreshNextDisplay(),
    playLevelSound: () => api.playCampaignPracticeAdvanceSound(),
    showNotice: (...notice) => api.showFloatingText(...notice),
    translate: api.t,
    cardDefinitions: () => api.CARD_DEFS,
    // A missing card or label becomes an empty text instead of an error.
    cardLabel: (card: CardDefinition | undefined) => api._cardText(card?.label || ''),
    steamAchievement: (id) => api._steamAchievement(id),
    onLevelAdvanced,

    canStartBoardHazard: () => api._versusWallAttackCanStart(),
    consumeMirror: () => api._versusMagicMirror.consume(),
    playMirrorSound: () => api.playVersusMagicMirrorSound('activated'),
    showMirrorReflection: () => api._showVersusMagicMirrorReflection(),
    newId: () => api.crypto.randomUUID(),
    // Prepares an offer with `Math.random` at each call and returns its rows, so two calls may
    // differ.
    wallRows: () => api._versusWallRowsForOffer(api._prepareVersusWallCardOffer(Math.random)),
    startWall: () => api._startNextVersusWallAttack(),
    startShrinkZone: () => api._startNextVersusShrinkZoneAttack(),
    startMess: () => api._startNextVersusMessAttack(),
    applyParasiteSwarm: (id, source) => api._applyVersusParasiteSwarmAttack(id, source),
    playHideNextSound: () => api.playVersusHideNextAttackSound(),
  };
}
