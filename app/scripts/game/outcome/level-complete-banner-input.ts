/*
 * Decides what one confirmation does while the banner of a won level stands: skip the bonus tally,
 * ask the co-op partner, leave a playtest or resume play. `pointer` first checks that something
 * waits for the player, then goes through the same `advance` that answers whether the confirmation
 * was used up. All state is read through the ports at each call.
 */
import { isForVersusNotice } from '../../runtime/versus-notices';
import type { BonusPhase } from './bonus/tally';

export interface LevelCompleteInputPorts {
  /** A level of a match waits for the server. */
  versusWaiting(): boolean;
  isVersusRace(): boolean;
  bonusPhase(): BonusPhase;
  skipBonus(): void;
  bonusDone(): void;
  isCoop(): boolean;
  /** False when the partners have no common way on. */
  requestCoopContinue(): boolean;
  waitingForSpace(): boolean;
  setWaitingForSpace(waiting: boolean): void;
  isEditorPlaytest(): boolean;
  dismissEditorCompletion(): void;
  hideBanner(): void;
  prepareRating(): void;
  ratingPending(): boolean;
  openRating(onClose: () => void): void;
  returnToEditor(): void;
  resumeGameplay(): void;
  pendingCoopAdvanceKey(): string;
  bannerVisible(): boolean;
  getAudioContext(): unknown;
}

/** What a key or a press does while the banner of a won level stands. */
export interface LevelCompleteInput {
  /** True when it took the confirmation. */
  advance(): boolean;
  pointer(event: PointerEvent): void;
}

const PRIMARY_BUTTON = 0;

export const isTallyRunning = (phase: BonusPhase): boolean => phase !== null && phase !== 'done';

export function createLevelCompleteInput(ports: LevelCompleteInputPorts): Readonly<LevelCompleteInput> {
  // The rating is prepared before asking whether one is pending; if so, the editor opens only
  // after it closes.
  function leavePlaytest(): void {
    ports.dismissEditorCompletion();
    ports.setWaitingForSpace(false);
    ports.hideBanner();
    ports.prepareRating();
    if (ports.ratingPending()) ports.openRating(ports.returnToEditor);
    else ports.returnToEditor();
  }

  function advance(): boolean {
    const versusWaiting = ports.versusWaiting();
    // Outside a race, a waiting match swallows the confirmation, even during the tally.
    if (versusWaiting && !ports.isVersusRace()) return true;
    if (isTallyRunning(ports.bonusPhase())) {
      ports.skipBonus();
      ports.bonusDone();
      // In co-op the press that skips the tally also asks to continue; its answer doesn't matter
      // here.
      if (ports.isCoop()) ports.requestCoopContinue();
      return true;
    }
    // When the partners have no common way on, co-op falls through to the ordinary wait below.
    if ((ports.isCoop() && ports.requestCoopContinue()) || versusWaiting) return true;
    if (!ports.waitingForSpace()) return false;
    if (ports.isEditorPlaytest()) leavePlaytest();
    else ports.resumeGameplay();
    return true;
  }

  const waitsForPlayer = (): boolean =>
    isTallyRunning(ports.bonusPhase()) ||
    ports.waitingForSpace() ||
    (ports.isCoop() && ports.pendingCoopAdvanceKey() !== '' && ports.bannerVisible());

  return Object.freeze<LevelCompleteInput>({
    advance,
    pointer(event) {
      if (event.button !== PRIMARY_BUTTON || isForVersusNotice(event) || !waitsForPlayer()) return;
      event.preventDefault();
      // Keeps later listeners from acting on the same press.
      event.stopImmediatePropagation();
      ports.getAudioContext();
      advance();
    },
  });
}
