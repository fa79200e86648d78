/** What a player holds of one sort that can be exchanged: items, or active cards. */
export interface ExchangeGoods<Good> {
  /** Null when they can't be told. */
  held(): Good[] | null;
  replace(goods: Good[]): boolean;
  /** What a rival sent in a form that is safe to use, or null. */
  normalize(goods: unknown): Good[] | null;
  /** The same for like goods. */
  keyOf(good: Good): string;
}

/** `goods`, in their order, less one for each of `taken`. */
export function without<Good>(
  goods: readonly Good[],
  taken: readonly Good[],
  keyOf: (good: Good) => string,
): Good[] {
  const keys = taken.map(keyOf);
  return goods.filter((good) => {
    const index = keys.indexOf(keyOf(good));
    if (index >= 0) keys.splice(index, 1);
    return index < 0;
  });
}
