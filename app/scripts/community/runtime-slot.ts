/*
 * Loads the community's module on demand and keeps at most one visit, which later openings reuse
 * until it closes. A generation number ties the calls together: open, close and cancelPending
 * raise it, and an opening that finds it changed after its load does nothing more.
 */
import type { CommunitySlot } from './community-slot-types';
import type { CommunityScreenController } from './screen/screen-controller';

/** What the slot needs of a visit. */
export interface CommunityVisit {
  screen: Pick<
    CommunityScreenController,
    'open' | 'close' | 'closeDetail' | 'refreshDetail' | 'refreshReader' | 'detailState'
  >;
  navigation: { readonly inputActive: boolean };
}

export interface CommunityRuntimeSlotDeps<Module> {
  loadDomain(): Promise<Module>;
  createDomain(module: Module): CommunityVisit;
  isAvailable(): boolean;
  /** Shows the player that the screen is on its way. What it returns ends that, also more than once. */
  coverWait(): () => void;
  logError(error: unknown): void;
}

export interface CommunityRuntimeSlot extends CommunitySlot {
  readonly mounted: boolean;
  /** The visit listens to the keys. */
  readonly inputActive: boolean;
  /** The screen has closed. */
  onClose(): void;
  release(): void;
}

export function createCommunityRuntimeSlot<Module>(
  deps: CommunityRuntimeSlotDeps<Module>,
): CommunityRuntimeSlot {
  let generation = 0;
  let visit: CommunityVisit | null = null;
  let uncover = () => {};

  // Besides outdating a pending opening, this ends its cover at once and lets an open page give
  // way, if it can.
  function cancelPending(): void {
    generation += 1;
    uncover();
    visit?.screen.detailState?.giveWay?.();
  }

  async function open(): Promise<void> {
    if (!deps.isAvailable()) return;
    const own = ++generation;
    uncover = deps.coverWait();
    try {
      const module = await deps.loadDomain();
      // Both may have changed during the load, so availability is asked a second time.
      if (own !== generation || !deps.isAvailable()) return;
      visit ??= deps.createDomain(module);
      visit.screen.open();
    } catch (error) {
      if (own === generation) deps.logError(error);
    } finally {
      // An overtaken opening must leave this alone: uncover may already belong to a newer one.
      if (own === generation) uncover();
    }
  }

  function close(): void {
    cancelPending();
    const closing = visit;
    closing?.screen.close();
    // Closing the screen may lead to onClose, which clears the visit itself. The comparison keeps
    // a visit that has taken its place meanwhile.
    if (visit === closing) visit = null;
  }

  return Object.freeze<CommunityRuntimeSlot>({
    get detailState() {
      return visit?.screen.detailState ?? null;
    },
    get mounted() {
      return visit !== null;
    },
    get inputActive() {
      return visit?.navigation.inputActive ?? false;
    },
    open,
    close,
    cancelPending,
    onClose() {
      cancelPending();
      visit = null;
    },
    closeDetail: (options) => visit?.screen.closeDetail(options),
    refreshDetail: () => visit?.screen.refreshDetail(),
    refreshReader: () => visit?.screen.refreshReader(),
    release: close,
  });
}
