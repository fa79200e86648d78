import type { StreamCaptures, VersusStream } from './stream-types';

type CaptureSetters = Pick<
  VersusStream,
  'setCapture' | 'setCaptureIntel' | 'setCaptureRank' | 'setCaptureSummary' | 'ownRank'
>;

/** The operations through which a game tells its stream how to sample it. They fill `captures`. */
export const captureSetters = (captures: StreamCaptures): CaptureSetters => ({
  setCapture(capture) {
    captures.frame = capture;
  },
  setCaptureIntel(capture) {
    captures.intel = capture;
  },
  setCaptureRank(capture) {
    captures.rank = capture;
  },
  setCaptureSummary(capture) {
    captures.summary = capture;
  },
  ownRank() {
    const { score, health } = captures.rank?.() ?? {};
    return { score, health };
  },
});
