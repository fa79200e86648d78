/** How the players liked a world or a campaign, and who plays it best. */
export interface RatingSummary {
  count?: number;
  /** The share of "up" votes, in percent. */
  positivePct?: number;
  champion?: { name?: string } | null;
}

/** So few votes aren't worth counting aloud. */
const FEW_VOTES = 10;

/** Empty while nobody has voted. */
export function onlineWorldRatingMarkup(summary: RatingSummary | null | undefined): string {
  const count = Number(summary?.count) || 0;
  if (count <= 0) return '';
  const share = Math.round(Number(summary?.positivePct) || 0);
  const votes = count > FEW_VOTES ? `<span class="owc-rating-count">(${count})</span>` : '';
  return `<div class="owc-rating"><span class="owc-rating-score"><span class="owc-rating-thumb">👍</span> ${share}%</span>${votes}</div>`;
}
