import { CLASSIC_UNLOCK_CARD } from '../game/cards/classic-unlock-card';
import type { SpecialIntroSession } from '../game/launch/hints/special-intro-session';
import type { CampaignProgressSummary } from '../rules/profile-progress';
import {
  type ClassicUnlockTexts,
  renderClassicUnlockCard,
  showClassicUnlockCard,
} from './classic-unlock-view';

/** Long enough that nobody closes the card by playing on. */
const MINIMUM_SHOWN_MS = 700;

const { id: CARD_ID, asset: CARD_ART = '' } = CLASSIC_UNLOCK_CARD;

/** What this device remembers for each player. */
interface Receipt {
  earned?: boolean;
  /** The reward card has been shown. */
  notified?: boolean;
}

export interface ClassicUnlockDeps extends ClassicUnlockTexts {
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  /** Absent for a guest. */
  playerId(): string | undefined;
  /** The cards of the player's profile. */
  profileCards(): readonly string[];
  readCampaignProgress(): CampaignProgressSummary;
  /** How many levels the first world has. */
  firstWorldLength(): number;
  isLegalProgressSession(): boolean;
  syncMenuLayout(): void;
  hintDialog(): SpecialIntroSession;
  /** Milliseconds, on the clock of the hint dialog. */
  now(): number;
  playSound(): void;
}

/** The classic mode, which the first campaign world opens for good. */
export interface ClassicUnlock {
  isUnlocked(): boolean;
  markCompleted(globalLevel: number): void;
  hasPendingReward(): boolean;
  /** The cards, with the classic one among them once it is earned. */
  ownedCards(cards: readonly string[]): readonly string[];
  /** False when there is nothing to show, or no room for it now. Then `afterClose` isn't called. */
  showReward(afterClose?: () => void): boolean;
}

export function createClassicUnlock(deps: ClassicUnlockDeps): ClassicUnlock {
  const { storage } = deps;

  const receiptKey = (): string => `qv_classic_unlock:${deps.playerId() || 'guest'}`;

  function readReceipt(key: string): Receipt {
    try {
      return JSON.parse(storage.getItem(key) || '{}') ?? {};
    } catch {
      return {};
    }
  }

  function writeReceipt(key: string, receipt: Receipt): void {
    try {
      storage.setItem(key, JSON.stringify(receipt));
    } catch {
      // The progress and the owned card unlock the mode as well.
    }
  }

  function isUnlocked(): boolean {
    if (readReceipt(receiptKey()).earned === true || deps.profileCards().includes(CARD_ID)) return true;
    const length = deps.firstWorldLength();
    return length > 0 && deps.readCampaignProgress().maxCompletedGlobalLevel >= length;
  }

  const hasPendingReward = () => isUnlocked() && readReceipt(receiptKey()).notified !== true;

  return Object.freeze({
    isUnlocked,
    hasPendingReward,

    markCompleted(globalLevel: number) {
      if (!deps.isLegalProgressSession() || !Number.isFinite(globalLevel)) return;
      const length = deps.firstWorldLength();
      if (!(length > 0) || globalLevel < length) return;
      const key = receiptKey();
      writeReceipt(key, { ...readReceipt(key), earned: true });
      deps.syncMenuLayout();
    },

    ownedCards: (cards: readonly string[]) =>
      cards.includes(CARD_ID) || !isUnlocked() ? cards : [...cards, CARD_ID],

    showReward(afterClose?: () => void) {
      const dialog = deps.hintDialog();
      if (dialog.active || !hasPendingReward()) return false;
      // The player may sign out while the card is open.
      const key = receiptKey();
      const receipt = readReceipt(key);
      const view = dialog.ensureView();
      renderClassicUnlockCard(view.card, CARD_ART, deps);
      Object.assign(dialog, {
        helperKey: '',
        helperVersion: 1,
        continueOnAnyKey: true,
        resumeRunning: false,
        canCloseAt: deps.now() + MINIMUM_SHOWN_MS,
        afterClose() {
          writeReceipt(key, { ...receipt, earned: true, notified: true });
          afterClose?.();
        },
        active: true,
        closing: false,
      } satisfies Partial<SpecialIntroSession>);
      deps.playSound();
      showClassicUnlockCard(view);
      return true;
    },
  });
}
