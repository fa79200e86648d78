import { META } from './board-frame';
import type { BotSummary } from './intel-types';
import type { VersusStream } from './stream-types';

/** What a card must know of the selected rival's board before it is played. */
export type RivalGlance = Partial<Pick<BotSummary, 'cols' | 'activity' | 'xp' | 'xpMax'>>;

/** A player gets frames of that board; a bot, only a summary. */
export interface GlancingStream extends Pick<VersusStream, 'state'> {
  opponentSummary?(): RivalGlance | null;
}

/** Empty until anything of the board has come. */
export function glanceAtRival(stream: GlancingStream): RivalGlance {
  const meta = stream.state()?.meta;
  if (!meta) return stream.opponentSummary?.() ?? {};
  return { cols: meta[META.cols], activity: meta[META.activity], xp: meta[META.xp], xpMax: meta[META.xpMax] };
}
