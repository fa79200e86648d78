import type { XpTransferView } from '../../../versus/attacks/xp-transfer-view';
import type { BoardMeta, BoardStreamState } from '../../../versus/stream/board-frame';
import type { RunMode } from '../../engine/types';
import type { ExperienceState } from '../experience/experience-state';

type RivalState = Pick<BoardStreamState, 'meta'> | null | undefined;

export interface XpTheftDeps {
  runMode: Pick<RunMode, 'versus' | 'inferno'>;
  xpState: Pick<ExperienceState, 'value' | 'pendingValue' | 'dialogOpen' | 'dialogClosing' | 'rewardQueued'>;
  /** The most that one theft moves. */
  maxXp: number;
  updateXpUi(): void;
  /** Moves earned experience into the bar. */
  drainXpQueue(): void;
  opponentUiSession: { sample(): { current?: RivalState; previous?: RivalState } | null | undefined };
  transferView: Pick<XpTransferView, 'animateStolen' | 'animateGained'>;
  playSound(direction: 'lost' | 'gained'): void;
}

/** Experience that changes hands. Both answer how much did. */
export interface XpTheft {
  /** Empties the player's bar, unless a card choice is due. */
  steal(): number;
  /** What the player has taken from a rival. */
  credit(amount: unknown): number;
}

const withEmptyBar = ([cols, rows, level, score, activity, , ...rest]: BoardMeta): BoardMeta => [
  cols,
  rows,
  level,
  score,
  activity,
  0,
  ...rest,
];

export function createVersusXpTheftRuntime(deps: XpTheftDeps): Readonly<XpTheft> {
  const { runMode, xpState, maxXp, transferView } = deps;
  const limit = (amount: unknown): number => Math.min(maxXp, Math.max(0, Math.floor(Number(amount) || 0)));

  return Object.freeze({
    steal() {
      const { value } = xpState;
      const isChoiceDue = xpState.dialogOpen || xpState.dialogClosing || xpState.rewardQueued;
      const amount = limit(value);
      if ((!runMode.versus && !runMode.inferno) || isChoiceDue || amount === 0) return 0;
      xpState.value = 0;
      xpState.pendingValue = 0;
      deps.updateXpUi();
      transferView.animateStolen(amount, value);
      deps.playSound('lost');
      return amount;
    },
    credit(amount: unknown) {
      const accepted = limit(amount);
      if (accepted === 0) return 0;
      xpState.pendingValue += accepted;
      deps.drainXpQueue();
      deps.updateXpUi();
      // The rival's bar reads empty until its game says otherwise.
      const sample = deps.opponentUiSession.sample();
      for (const state of [sample?.current, sample?.previous]) {
        if (state) state.meta = withEmptyBar(state.meta);
      }
      transferView.animateGained(accepted);
      deps.playSound('gained');
      return accepted;
    },
  });
}
