/*
 * Connects the boss encounter to the running game by turning the game's wide set of ports into the
 * narrow callbacks that the encounter, its views, its attacks and its policies take. Most
 * callbacks look their port up when called, so the encounter works on the present board, XP and
 * missions, not on those of the moment it was built. Attacks, actions and policies are built first
 * and handed to the encounter, and the last two reach back to it through closures. The result
 * offers the encounter itself and a function that launches its level.
 */
import { pointsText } from '../../../game/effects/points-text';
import { createInfernoAttackAdapter, type InfernoAttackAdapter } from '../../../inferno/attack-adapter';
import { createInfernoBossView } from '../../../inferno/boss-view';
import { createInfernoRuntimeDomain } from '../../../inferno/encounter';
import type { InfernoEncounter } from '../../../inferno/encounter-types';
import { infernoWorldAfter } from '../../../inferno/inferno-world';
import { createInfernoPortalFinaleView } from '../../../inferno/portal-finale-view';
import { createInfernoRuntimeActions } from '../../../inferno/runtime-actions';
import { createInfernoRuntimePolicies } from '../../../inferno/runtime-policies';
import { PORTAL_TYPE, SKULL_TYPE } from '../../../rules/block-table';
import { extendPorts } from '../../../runtime/extend-ports';
import { LEVEL_GENERATION_FIELDS } from '../../../versus/attacks/attack-state';
import type { InfernoRuntimeShell, InfernoRuntimeShellPorts } from '../../ports/inferno-runtime';

const HEAL_NOTICE = { x: 0, y: 2.2, lifetimeMs: 1800 } as const;

function createAttacks(api: InfernoRuntimeShellPorts): InfernoAttackAdapter {
  // The kind selects a field name, and that field of the shared attack state is read anew on each
  // call. Holding on to an earlier number therefore lets a caller notice that the generation has
  // changed since.
  const generation = (kind: keyof typeof LEVEL_GENERATION_FIELDS): number =>
    api._versusAttackState[LEVEL_GENERATION_FIELDS[kind]];

  return createInfernoAttackAdapter({
    cols: () => api._boardDimensions.cols,
    minCols: api.MIN_BOARD_COLS,
    // Columns, XP and board are functions because they change during play, while `minCols` is read
    // once as the adapter is built.
    xp: () => api._xpState.value,
    board: () => api._gameBoard,
    isMessReplaceable: (cell) => api._isVersusMessReplaceableCell(cell),
    isParasiteHost: (cell) => api._versusParasiteRules.isHostCell(cell),
    newId: () => api.crypto.randomUUID(),
    // The offer is prepared on each call with `Math.random` as its source of chance, so don't
    // count on two calls giving the same rows.
    wallRows: () => api._versusWallRowsForOffer(api._prepareVersusWallCardOffer(Math.random)),
    messGeneration: () => generation('mess'),
    shrinkGeneration: () => generation('shrink_zone'),
    generation,
    dispatch: (payload, context) => api._versusAttackEffects.apply(payload, context),
    clearWall: () => api._clearVersusWallAttackState(),
    clearShrink: () => api._clearVersusShrinkZoneAttackState(),
    clearMess: () => api._clearVersusMessAttackState(),
    clearParasites: () => api._clearVersusParasiteState(),
    releaseState: () => api._versusAttackState.release(),
  });
}

/** The boss encounter on the live game. */
export function createInfernoRuntimeShell(api: InfernoRuntimeShellPorts): InfernoRuntimeShell {
  const attacks = createAttacks(api);
  // `encounter` is a `const` declared further down, so `phase` and `damageBoss` may run only once
  // this function has got past it. Calling either while the actions or policies are being built
  // would throw a ReferenceError.
  const actions = createInfernoRuntimeActions(extendPorts(api, { phase: () => encounter.phase }));
  const policies = createInfernoRuntimePolicies(
    extendPorts(api, { damageBoss: (amount: number) => void encounter.damage(amount) }),
  );

  const page = {
    document: api.document,
    window: api.window,
    rectToBodyRect: api.rectToBodyRect,
  };
  // This view has to stand before the encounter is built, since the finale view takes its `image`
  // at that moment.
  const bossView = createInfernoBossView({
    ...page,
    setBoardGridOpacity: (factor) => api._boardGridVisuals.setOpacity(factor),
  });

  const encounter: InfernoEncounter = createInfernoRuntimeDomain({
    bossView,
    finaleView: createInfernoPortalFinaleView({ ...page, bossImage: bossView.image }),
    startTimeout: (callback, delayMs) => api.window.setTimeout(callback, delayMs),
    // A timer that was never started may be null. It becomes undefined here, and `clearTimeout`
    // does nothing with that.
    cancelTimeout: (timer) => api.window.clearTimeout(timer ?? undefined),
    nextUid: () => api._missionState.nextUid(),
    getEligibleBlockTypes: actions.eligibleBlockTypes,
    getMissions: () => api._missionState.currentMissions,
    setMissions(missions) {
      api._missionState.currentMissions = missions;
    },
    onMissionsChanged: () => api._missionPanelController.render(),
    setDropMs(fallMs) {
      api._gameplayTiming.dropMs = fallMs;
    },
    skullType: SKULL_TYPE,
    portalType: PORTAL_TYPE,
    showSkullHeal(amount) {
      // With a string as its pattern, `replace` fills the first `{n}` only, so a translation
      // should hold the placeholder once.
      const text = api.t('inferno.skullHeal').replace('{n}', pointsText(amount, api.localeForLang()));
      api.showFloatingText(text, HEAL_NOTICE.x, HEAL_NOTICE.y, 'danger', 0, HEAL_NOTICE.lifetimeMs);
    },
    playSkullHealLaugh: () => api.playInfernoHealLaugh(),
    playDamageSound: () => api.playInfernoHurt(),
    playFinaleNo: () => api.playInfernoNo(),
    obstacleRain: actions.obstacleRain,
    showStory: actions.showStory,
    freezeGameplay: actions.freezeGameplay,
    clearBoard: actions.clearBoard,
    availableAttack: attacks.available,
    applyAttack: attacks.apply,
    clearAttackEffects: attacks.clear,
    ...policies,
    cancelStory: () => api._infernoIntro.cancel(),
    resetVictory() {
      api._infernoVictoryView.release();
      api._infernoVictoryFlow.reset();
    },
    onVictory: (gem, options) => api._beginInfernoVictory(gem, options),
  });

  return {
    _inferno: encounter,
    // The level number follows the last one of the campaign: with 50 campaign levels this starts
    // level 51. World and total are read at the start, not when the shell is built, and without
    // `transitionOptions` both the gate and `wonCampaign` are undefined.
    _startInferno: (transitionOptions) =>
      api._launchPreparedGameplay({
        worldRef: infernoWorldAfter(api.getCampaignMapWorlds()),
        startLevel: api.campaignTotalLevels() + 1,
        options: {
          inferno: true,
          mapRevealGate: transitionOptions?.revealGate,
          wonCampaign: transitionOptions?.wonCampaign,
        },
      }),
  };
}
