/** Every phase answers true when it did its work in this frame. */
export interface BoardResolutionPipelineDeps {
  /** Whether the game runs and no potion is completing the level. */
  canResolve(): boolean;
  earthquakeActive(): boolean;
  resolveEarthquake(): boolean;
  resolvePortals(): boolean;
  resolvePushedSkullDeaths(): boolean;
  resolveSkullDeaths(): boolean;
  resolveIceLandings(): boolean;
  resolveJokers(): boolean;
  resolvePushedMatches(): unknown;
  resolveMysteryReveals(): boolean;
  resolveAnvilImpacts(): boolean;
  resolveCombo(): unknown;
}

export interface BoardResolutionPipeline {
  /** Resolves what the settled board has pending, by priority. Once per frame. */
  resolve(): void;
}

export function createBoardResolutionPipeline(deps: BoardResolutionPipelineDeps): BoardResolutionPipeline {
  return {
    resolve() {
      if (!deps.canResolve()) return;
      if (deps.earthquakeActive() || deps.resolveEarthquake()) return;
      if (deps.resolvePortals()) return;
      if (deps.resolvePushedSkullDeaths()) return;
      if (deps.resolveSkullDeaths()) return;

      const iceSlid = deps.resolveIceLandings();
      const jokerStarted = !iceSlid && deps.resolveJokers();
      if (!iceSlid && !jokerStarted) deps.resolvePushedMatches();

      if (deps.resolveMysteryReveals()) return;
      if (jokerStarted || deps.resolveJokers()) return;
      if (deps.resolveAnvilImpacts()) return;
      deps.resolveCombo();
    },
  };
}
