import type { XpStateFields } from '../types';

/** What fills the bar outside online matches. */
export const DEFAULT_XP_MAX = 1500;

/** The name under which a saved or suspended game keeps each field. */
const SAVED_KEYS = {
  threshold: 'xpThreshold',
  value: 'xpValue',
  kbIdx: 'xpKbIdx',
  cardSelected: 'xpCardSelected',
  dialogOpen: 'xpDialogOpen',
  rewardQueued: 'xpRewardQueued',
  pendingValue: 'xpPendingValue',
  rewardDeferred: 'xpRewardDeferred',
  deferRewardUntilBoardSettled: 'deferXPRewardUntilBoardSettled',
  dialogCycle: 'xpDialogCycle',
  dialogClosing: 'xpDialogClosing',
  rerollsRemaining: 'xpRerollsRemaining',
  rerollAnimating: 'xpRerollAnimating',
  actionFocus: 'xpActionFocus',
  levelBonusDeferredResolution: 'levelBonusXPDeferredResolution',
  deferredRewardChoices: 'xpDeferredRewardChoices',
  dialogUsesDeferredChoice: 'xpDialogUsesDeferredChoice',
  forcedLegendaryCardId: 'xpForcedLegendaryCardId',
} as const satisfies Partial<Record<keyof XpStateFields, string>>;

type SavedFields = typeof SAVED_KEYS;
type SavedField = keyof SavedFields;

/** The experience's part of a saved or suspended game. */
export type ExperienceSnapshot = { [Field in SavedField as SavedFields[Field]]: XpStateFields[Field] };

export interface ExperienceState extends XpStateFields {
  /**
   * Hands back the item that pays for the choice under way, should the choice fail. Null when experience pays:
   * the bar then simply stays full.
   */
  returnPayment: (() => void) | null;
  /** No choice is open or owed any more. The bar stays; whoever holds the reveal timer ends it. */
  resetDialog(): void;
  snapshot(): ExperienceSnapshot;
  /** Revives no timer and no dialog: a choice that was under way is owed again. */
  restore(snapshot: Partial<ExperienceSnapshot>): void;
}

/** What belongs to a choice and ends with it. */
const WITHOUT_CHOICE = {
  dialogOpen: false,
  rewardQueued: false,
  rewardTimer: null,
  pendingValue: 0,
  rewardDeferred: false,
  deferRewardUntilBoardSettled: false,
  dialogClosing: false,
  rerollsRemaining: 0,
  rerollAnimating: false,
  actionFocus: '',
  levelBonusDeferredResolution: false,
  deferredRewardChoices: 0,
  dialogUsesDeferredChoice: false,
  levelStartContinuation: null,
  forcedLegendaryCardId: '',
  returnPayment: null,
} as const satisfies Partial<ExperienceState>;

export function createExperienceRuntimeState(defaultThreshold = DEFAULT_XP_MAX): ExperienceState {
  const state: ExperienceState = {
    ...WITHOUT_CHOICE,
    threshold: defaultThreshold,
    value: 0,
    kbIdx: 0,
    cardSelected: false,
    dialogCycle: 0,
    resetDialog() {
      Object.assign(state, WITHOUT_CHOICE);
      state.dialogCycle++;
    },
    snapshot() {
      const fields = Object.entries(SAVED_KEYS) as [SavedField, string][];
      return Object.fromEntries(fields.map(([field, key]) => [key, state[field]])) as ExperienceSnapshot;
    },
    restore(snapshot) {
      for (const [field, key] of Object.entries(SAVED_KEYS) as [SavedField, keyof ExperienceSnapshot][]) {
        // Games saved before a field existed lack its key.
        if (snapshot[key] !== undefined) Object.assign(state, { [field]: snapshot[key] });
      }
      const saved = Number(snapshot.xpThreshold);
      state.threshold = saved > 0 ? saved : defaultThreshold;
      state.forcedLegendaryCardId = snapshot.xpForcedLegendaryCardId || '';
      state.levelStartContinuation = null;
      state.returnPayment = null;
      state.rewardTimer = null;

      const wasShown = Boolean(snapshot.xpDialogOpen || snapshot.xpDialogClosing);
      state.rewardDeferred = Boolean(snapshot.xpRewardDeferred || snapshot.xpRewardQueued || wasShown);
      state.rewardQueued = false;
      if (!wasShown) return;
      state.dialogOpen = false;
      state.dialogClosing = false;
      state.cardSelected = false;
      state.rerollAnimating = false;
      state.actionFocus = '';
    },
  };
  return state;
}
