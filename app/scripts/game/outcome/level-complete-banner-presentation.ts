import { type BonusTally, bonusSeconds, emptyTopRows } from './bonus/tally';
import {
  bindLevelCompletePointerInput,
  presentLevelCompleteView,
  releaseLevelCompleteView,
} from './level-complete-banner-view';

export interface LevelCompletePresentationPorts {
  document: Document;
  tally: Pick<
    BonusTally,
    'phase' | 'cancel' | 'cancelStart' | 'reset' | 'scheduleStart' | 'skip' | 'startTime'
  >;
  translate(key: string): string;
  /** The world's picture for the banner. */
  imageSrc(): string;
  applyI18n(): void;
  pointer(event: PointerEvent): void;
  clearLavaHeat(): void;
  stopGame(): void;
  /** The player can't go on yet. */
  clearWaiting(): void;
  board(): readonly (readonly unknown[])[];
  timeLeft(): number;
  isVersus(): boolean;
  isBotRunner(): boolean;
  /** Waiting for the others earns experience. */
  startWaitTimer(): void;
  cancelWaitTimer(): void;
  playVictory(): void;
  stopVictory(): void;
  /** Names the way on that co-op partners share, and the one that the partner has taken already. */
  pendingCoopAdvanceKey(): string;
  confirmedCoopAdvanceKey(): string;
  bonusAllDone(): void;
  cancelSettleFrame(): void;
  cancelVersusCountdown(): void;
}

/** The celebration of a won level. */
export interface LevelCompletePresentation {
  show(): void;
  hide(): void;
}

export function createLevelCompletePresentation(
  ports: LevelCompletePresentationPorts,
): Readonly<LevelCompletePresentation> {
  const { document, tally } = ports;

  function clearLavaHeat(): void {
    try {
      ports.clearLavaHeat();
    } catch {
      // A glow that stays on the board is no reason to keep the player from the reward.
    }
  }

  function settleAtOnce(seconds: number): void {
    tally.startTime(seconds);
    if (tally.phase === 'done') return;
    tally.skip();
    ports.bonusAllDone();
  }

  function partnerWentOn(): boolean {
    const key = ports.pendingCoopAdvanceKey();
    return key !== '' && key === ports.confirmedCoopAdvanceKey();
  }

  return Object.freeze<LevelCompletePresentation>({
    show() {
      const versus = ports.isVersus();
      clearLavaHeat();
      const { fresh } = presentLevelCompleteView(document, {
        imageSrc: ports.imageSrc(),
        waiting: versus,
        translate: ports.translate,
      });
      bindLevelCompletePointerInput(document, ports.pointer);
      if (fresh) ports.applyI18n();
      tally.cancelStart();
      ports.stopGame();
      ports.clearWaiting();
      tally.reset(emptyTopRows(ports.board()));
      const seconds = bonusSeconds(ports.timeLeft());
      if (versus) ports.startWaitTimer();
      else ports.cancelWaitTimer();

      if (versus && ports.isBotRunner()) {
        settleAtOnce(seconds);
        return;
      }
      ports.playVictory();
      if (partnerWentOn()) settleAtOnce(seconds);
      else tally.scheduleStart(seconds);
    },
    hide() {
      if (tally.phase) ports.stopVictory();
      tally.cancel();
      ports.cancelSettleFrame();
      ports.cancelVersusCountdown();
      ports.cancelWaitTimer();
      releaseLevelCompleteView(document);
    },
  });
}
