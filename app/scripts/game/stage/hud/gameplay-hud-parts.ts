/** What other rooms put into the HUD. */
export interface GameplayHudParts {
  /** The drawn middle of a black hole: it has no picture file. */
  blackHoleCoreUrl(document: Document): string;
}
