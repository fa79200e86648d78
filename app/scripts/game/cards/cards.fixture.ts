/*
 * Builds a bench for card tests: cards whose effects write to a log, and the activation rules,
 * application and effect lifecycle wired around one runtime state. These parts share the same
 * definitions, active cards and durations, so they work on the same run. Ports that would reach
 * the rest of the game do nothing, give a fixed answer or add a line to the log. The log therefore
 * shows which effects and ports ran, and in what order.
 */
import { LUCK_MAX_STACKS } from '../board/spawn/luck-spawn-rules';
import { createCardActivationRules } from './card-activation-rules';
import { type CardApplicationPorts, createCardApplication } from './card-application';
import { createCardDurationRules } from './card-durations';
import { type CardEffectLifecyclePorts, createCardEffectLifecycle } from './card-effect-lifecycle';
import { cardStackLimits } from './card-families';
import { normalizeCardDefinition } from './card-modes';
import { createCardRunModes } from './card-run-modes';
import { createCardRuntimeState } from './card-runtime-state';
import type { CardDefinition } from './types';

export interface BenchRun {
  versus?: boolean;
  inferno?: boolean;
  survival?: boolean;
  deathmatch?: boolean;
}

/** A card whose effects write down what they did. */
export function loggingCard(
  log: string[],
  id: string,
  details: Partial<CardDefinition> = {},
  { paysAtLevelStart = false } = {},
): CardDefinition {
  // A level-start card logs which keys its context held, such as `pay a x,y` for a context of x
  // and y. `details` is spread last, so it can replace any field, the logging effects included.
  return {
    id,
    label: id,
    desc: id,
    ...(paysAtLevelStart
      ? { levelStartEffect: (context) => void log.push(`pay ${id} ${Object.keys(context).join()}`) }
      : { effect: () => void log.push(`on ${id}`), removeEffect: () => void log.push(`off ${id}`) }),
    ...details,
  };
}

/** The rules for cards around a run of their own, without a game. Whatever else they touch is in `log`. */
export function createCardsBench({
  cards,
  log = [],
  run = {},
  ports = {},
}: {
  cards: readonly CardDefinition[];
  log?: string[];
  run?: BenchRun;
  ports?: Partial<CardApplicationPorts & CardEffectLifecyclePorts>;
}) {
  const definitions = cards.map(normalizeCardDefinition);
  // The modes get this new object, so later changes to the caller's `run` don't reach versus,
  // inferno or survival. Deathmatch differs: it is read from the caller's object at each call.
  const runMode = { versus: Boolean(run.versus), inferno: Boolean(run.inferno), survival: run.survival };
  const modes = createCardRunModes({ runMode, isDeathmatchMode: () => Boolean(run.deathmatch) });
  const durations = createCardDurationRules(modes.lasting);
  const state = createCardRuntimeState();
  // Held in an object so that a test can set `between.levels` after the bench is built;
  // betweenLevels reads it at each call.
  const between = { levels: false };
  const note =
    (what: string) =>
    (...details: unknown[]) => {
      // Strings go in bare and other values as JSON: `store` with the id a and { n: 1 } gives
      // `store a {"n":1}`.
      log.push(
        [
          what,
          ...details.map((detail) => (typeof detail === 'string' ? detail : JSON.stringify(detail))),
        ].join(' '),
      );
    };

  const shared = {
    definitions: () => definitions,
    activeCards: () => state.activeCards,
    durations,
    isDeathmatch: modes.lasting.isDeathmatch,
    isSurvival: modes.lasting.isSurvival,
    syncLookahead: () => {},
    updateItemsPanel: note('items'),
  };
  const rules = createCardActivationRules({ ...shared, stackLimits: () => cardStackLimits(LUCK_MAX_STACKS) });
  const application = createCardApplication({
    ...shared,
    isRealAdminUser: () => false,
    isAdminModeActive: () => false,
    forcedLegendaryCardId: () => '',
    clearForcedLegendaryCard: note('clear forced'),
    canOfferCollectible: () => true,
    resetLegendaryResonance: note('reset resonance'),
    saveOwnedCard: async (id) => {
      log.push(`save ${id}`);
      return true;
    },
    isEditorPreviewSession: () => false,
    isDemo: () => false,
    steamAchievement: note('achieve'),
    awardItem: (item, options) => {
      note('award')(item, options);
      return true;
    },
    storeInventoryCard: (card, options) => {
      note('store')(card.id, options);
      return true;
    },
    canApplyCard: rules.canApply,
    queueUpgradeCardsTip: () => {},
    betweenLevels: () => between.levels,
    ...ports,
  });
  // The same `ports` are spread last here and in the application, so one override replaces the
  // default in both.
  const lifecycle = createCardEffectLifecycle({
    ...shared,
    updateItems: note('items'),
    renderPauseUpgrades: () => {},
    tickVersusAttackTurns: () => false,
    clearCardVisualEffects: () => {},
    resetEffects: state.resetEffects,
    refreshBrickRewardOverlays: () => {},
    restoreSpecialTextures: () => {},
    clearOffers: state.clearOffers,
    releaseDecodedImages: () => {},
    clearPendingSecretHint: () => {},
    clearLookahead: state.clearLookahead,
    cancelIntroTimeBonus: () => {},
    releaseXPFlow: () => {},
    cancelVersusXPSkip: () => {},
    resetXPDialog: () => {},
    clearWaitingForXPReward: () => {},
    ...ports,
  });

  // takeLog empties the array in place, so cards made with the same `log` keep writing to the one
  // that the bench reads.
  return {
    state,
    log,
    run: runMode,
    modes,
    durations,
    rules,
    application,
    lifecycle,
    between,
    ids: () => state.activeCards.map(({ id }) => id),
    /** What happened since the last look. */
    takeLog: () => log.splice(0),
  };
}
