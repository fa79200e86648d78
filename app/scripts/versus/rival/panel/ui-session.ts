/*
 * Holds what is known of the watched rival (board sample, player card, intel and level context)
 * and passes each change on to the stored rank and the redraws. Boards come in through `setBoard`,
 * which also starts or stops the animations, and intel through `setIntel`. The drawing code reads
 * back through `renderSample` and `displayedCols`, which may lag behind the real board while a
 * change is animated. The items view and the switch pulse are built here and share this session's
 * life. `release` empties everything, and its `revision` counter voids redraws that are still
 * queued.
 */
import { clamp } from '../../../rules/numbers';
import { VERSUS_SHRINK_ZONE_DURATION_MS } from '../../../rules/versus/attack-tuning';
import type { PlayerCard } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { type BoardSample, META } from '../../stream/board-frame';
import type { NormalizedIntel, RankValues } from '../../stream/intel-types';
import { createItemsView, type ItemsView, type ItemsViewDeps } from './items-view';
import type { OpponentLevelContext } from './level-context';
import { createOpponentLevelTransition } from './level-transition';
import { rankOfBoard, rankOfIntel } from './progress';
import { createSwitchPulse, type SwitchPulseDeps } from './switch-pulse';

export interface VersusOpponentUiSessionDeps
  extends ItemsViewDeps,
    SwitchPulseDeps,
    Pick<RuntimeEnvironment, 'enqueueMicrotask'> {
  now(): number;
  /** Null for what fails the check. */
  normalizeIntel(payload: unknown): NormalizedIntel | null;
  storeLiveRank(playerId: string, values: Partial<RankValues>): unknown;
  renderIntel(): void;
  renderStats(): void;
  /** Redraws the portraits. */
  syncTargetSelection(): void;
  resolveLevelContext?(sample: BoardSample | null, card: PlayerCard | null): OpponentLevelContext | null;
  onLevelContextChanged?(context: OpponentLevelContext | null): void;
}

/** All that the player's view knows of the rival who is watched. */
export interface VersusOpponentUiSession extends ItemsView {
  setBoard(sample: BoardSample | null, card: PlayerCard | null): void;
  /** As the rival sent it. Without an id it belongs to the held card's player. */
  setIntel(payload: unknown, playerId?: string): void;
  /** True when it differs from the last one. */
  setLevelContext(context: OpponentLevelContext | null): boolean;
  /** The width to draw: fractional while the board narrows. */
  displayedCols(time: number, logicalCols: number): number;
  /** The sample as a change of level shows it. For drawing only: aiming and rules read `sample`. */
  renderSample(time?: number): BoardSample | null;
  /** The stream's own record, not a copy. */
  sample(): BoardSample | null;
  card(): PlayerCard | null;
  intel(): NormalizedIntel | null;
  levelContext(): OpponentLevelContext | null;
  /** 0 without intel. */
  intelReceivedAt(): number;
  /** Empty without intel. */
  intelPlayerId(): string;
  /** One redraw after the current task, however often it is asked for. */
  queueIntelRender(): void;
  /** Shows the switch button of that side as pressed for a moment. */
  pulseSwitch(direction: number): void;
  /** Forgets the rival; the session then serves the next match. */
  release(): void;
}

interface ColumnTween {
  fromCols: number;
  toCols: number;
  startedAt: number;
}

/**
 * Contexts are compared by these five values, not by identity. Null gives an empty text, so going
 * to or from null counts as a change.
 */
const signatureOf = (context: OpponentLevelContext | null): string =>
  context
    ? [context.cardId, context.level, context.slotCols, context.world.id, context.timeMs].join(':')
    : '';

export function createVersusOpponentUiSession(deps: VersusOpponentUiSessionDeps): VersusOpponentUiSession {
  // `close` is held back from the returned session; `release` is its caller here.
  const { close: closeItemsView, ...itemsView } = createItemsView(deps);
  const switchPulse = createSwitchPulse(deps);
  const levelTransition = createOpponentLevelTransition();

  let revision = 0;
  let intelQueued = false;
  let sample: BoardSample | null = null;
  let card: PlayerCard | null = null;
  let intel: NormalizedIntel | null = null;
  let intelReceivedAt = 0;
  let intelPlayerId = '';
  let levelContext: OpponentLevelContext | null = null;
  let columnTween: ColumnTween | null = null;

  function setLevelContext(next: OpponentLevelContext | null): boolean {
    const changed = signatureOf(next) !== signatureOf(levelContext);
    // Stored even when the signature is equal, so readers get the newest object.
    levelContext = next;
    return changed;
  }

  function displayedCols(time: number, logicalCols: number): number {
    // A change that leads to another width than the one asked for doesn't apply, and the caller
    // gets its own number back.
    if (!columnTween || columnTween.toCols !== logicalCols) return logicalCols;
    const { fromCols, toCols, startedAt } = columnTween;
    const progress = clamp((time - startedAt) / VERSUS_SHRINK_ZONE_DURATION_MS, 0, 1);
    if (progress === 1) columnTween = null;
    // Cubic ease-out, quick at first and slow at the end. From 8 to 7 columns, half the time gives
    // 8 - 0.875 = 7.125. At the full time the result is exactly `toCols`, so clearing the tween
    // above causes no jump.
    return fromCols + (toCols - fromCols) * (1 - (1 - progress) ** 3);
  }

  function stopMotion(): void {
    columnTween = null;
    levelTransition.reset();
  }

  /** Between two samples of one rival. */
  function animateChange(held: BoardSample, next: BoardSample, time: number): void {
    const [heldCols, , heldLevel] = held.current.meta;
    const cols = next.current.meta[META.cols];
    // A new level has its own transition, so a difference in width between two levels isn't shown
    // as shrinking.
    if (heldLevel !== next.current.meta[META.level]) {
      levelTransition.begin(held, next, time);
      columnTween = null;
    } else if (cols < heldCols) {
      // Starts from the width on show: if the board is still narrowing, `displayedCols` gives the
      // value in between. The right side is evaluated before the old tween is replaced.
      columnTween = { fromCols: displayedCols(time, heldCols), toCols: cols, startedAt: time };
    } else if (cols > heldCols) {
      columnTween = null;
    }
  }

  function setBoard(nextSample: BoardSample | null, nextCard: PlayerCard | null): void {
    const contextChanged =
      deps.resolveLevelContext && setLevelContext(deps.resolveLevelContext(nextSample, nextCard));
    // Animates only between two samples of the same player. A first board, a missing one or a
    // switch of rival stops all motion. This has to run while `sample` and `card` still hold the
    // previous values.
    if (sample && nextSample && nextCard?.id && nextCard.id === card?.id)
      animateChange(sample, nextSample, deps.now());
    else stopMotion();

    sample = nextSample;
    card = nextCard;
    // Goes before the redraws, so that stats which read the stored rank find this board's values.
    if (card?.id && sample) deps.storeLiveRank(card.id, rankOfBoard(sample.current.meta));
    deps.syncTargetSelection();
    deps.renderStats();
    // Comes last, so a listener that reads the session finds the new sample, card and context.
    if (contextChanged) deps.onLevelContextChanged?.(levelContext);
  }

  function setIntel(payload: unknown, playerId = ''): void {
    // An empty payload clears the intel without asking the check; one that fails the check clears
    // it too. The time and the player id below then fall back to 0 and an empty text.
    intel = payload ? deps.normalizeIntel(payload) : null;
    intelReceivedAt = intel ? deps.now() : 0;
    intelPlayerId = intel ? playerId || card?.id || '' : '';
    if (card?.id && intel) deps.storeLiveRank(card.id, rankOfIntel(intel));
    deps.renderIntel();
    // The items panel is redrawn only while something holds the view open.
    if (itemsView.itemsViewSource()) deps.updateItemsPanel();
  }

  function queueIntelRender(): void {
    if (intelQueued) return;
    intelQueued = true;
    // Remembers the revision of this request, so that its microtask can tell whether a `release`
    // came in between.
    const queuedUnder = revision;
    deps.enqueueMicrotask(() => {
      // Returns before it touches `intelQueued`: after a `release` that flag may already belong to
      // a newer request.
      if (revision !== queuedUnder) return;
      intelQueued = false;
      deps.renderIntel();
      itemsView.syncItemsEligibility();
    });
  }

  function release(): void {
    // Voids the queued microtask, which can't be taken back. Clearing the flag next lets the
    // following match queue its own redraw straight away.
    revision++;
    intelQueued = false;
    closeItemsView();
    sample = null;
    card = null;
    intel = null;
    intelReceivedAt = 0;
    intelPlayerId = '';
    levelContext = null;
    stopMotion();
    switchPulse.release();
  }

  return {
    ...itemsView,
    setBoard,
    setIntel,
    setLevelContext,
    displayedCols,
    // The time defaults to now; the held sample itself isn't changed by what is drawn here.
    renderSample: (time = deps.now()) => levelTransition.sample(sample, time),
    sample: () => sample,
    card: () => card,
    intel: () => intel,
    levelContext: () => levelContext,
    intelReceivedAt: () => intelReceivedAt,
    intelPlayerId: () => intelPlayerId,
    queueIntelRender,
    pulseSwitch: switchPulse.pulse,
    release,
  };
}
