/** Every deadline and lease of a challenge, in milliseconds. */
export const MATCH_TIMINGS = Object.freeze({
  /** An invitation without a reply counts as declined. */
  replyMs: 120_000,
  /** Who doesn't fetch the inbox for this long has left the room. */
  roomLeaseMs: 90_000,
  chooseMs: 20_000,
  /** The chooser's own client draws a world at the deadline; the service only steps in after this. */
  chooseGraceMs: 5000,
  guideMs: 45_000,
  prepareMs: 45_000,
  launchMs: 5000,
  /** Nobody completes a level in less. */
  fastestLevelMs: 1000,
  nextLevelMs: 4000,
  /** Three heartbeats. */
  beatLeaseMs: 30_000,
  /** A slow page sends nothing while it loads the game. */
  firstBeatMs: 45_000,
  coopSilenceMs: 60_000,
  /** But for races, the clock runs out for everybody, though the reports don't arrive together. */
  timeoutHoldMs: 3000,
  /** How long a closed challenge stays in the inboxes. */
  inboxMs: 600_000,
  /** How often the deadlines are looked at and renewed leases are written. */
  sweepMs: 1000,
  /** After a longer gap between two looks, the service was away. */
  absenceMs: 5000,
  /** A page that lost its connection meanwhile reports that within this time, and nobody loses for it. */
  forgivenMs: 30_000,
  /** The same while another process stands still: its sockets look open for nearly a minute. */
  forgivenLongMs: 60_000,
});

export type MatchTimings = Record<keyof typeof MATCH_TIMINGS, number>;
