type AbortHandle = Pick<AbortController, 'abort'>;

/** Tells late work of the editor that its visit has ended, and aborts the loads of that visit. */
export interface EditorSessionGeneration {
  /** Starts a visit and answers its token. */
  begin(): number;
  /** Ends the visit. */
  invalidate(): number;
  sequence(): number;
  isCurrent(token: number): boolean;
  worldLoadActive(): boolean;
  /** Aborts the load registered before. */
  setWorldLoad(handle: AbortHandle): void;
  setAssetLoad(handle: AbortHandle): void;
  /** Leaves a newer load registered. */
  finishWorldLoad(handle: AbortHandle): void;
  finishAssetLoad(handle: AbortHandle): void;
}

function createLoadSlot() {
  let current: AbortHandle | null = null;
  return {
    active: () => current !== null,
    replace(handle: AbortHandle | null): void {
      const previous = current;
      current = handle;
      previous?.abort();
    },
    finish(handle: AbortHandle): void {
      if (current === handle) current = null;
    },
  };
}

export function createEditorSessionGeneration(): EditorSessionGeneration {
  const worldLoad = createLoadSlot();
  const assetLoad = createLoadSlot();
  let sequence = 0;

  function advance(): number {
    sequence += 1;
    worldLoad.replace(null);
    assetLoad.replace(null);
    return sequence;
  }

  return {
    begin: advance,
    invalidate: advance,
    sequence: () => sequence,
    isCurrent: (token) => token === sequence,
    worldLoadActive: worldLoad.active,
    setWorldLoad: worldLoad.replace,
    setAssetLoad: assetLoad.replace,
    finishWorldLoad: worldLoad.finish,
    finishAssetLoad: assetLoad.finish,
  };
}
