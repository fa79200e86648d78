/*
 * Queues short messages and shows them over the stage, one at a time unless the caller allows
 * more. Notices enter the queue at once or after a delay; drain moves them to the active list
 * while there is room, and each one's timer takes it down, tells its owner and drains again.
 * Without a stage they stay queued until a later drain finds one. The two show methods build
 * notices for a secret match or a picked-up item and feed them into the same path.
 */
import type { BlockDef } from '../../rules/block-data';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { ScenePoint, SecretMatch } from '../board/types';
import { createNoticeElement, type FloatingNotice, type NoticePickup } from './floating-notice-element';
import { createFloatingNoticeLayout, type FloatingNoticeLayoutDeps } from './floating-notice-layout';
import { signedPointsText } from './points-text';

export const FLOATING_TEXT_MAX_VISIBLE = 1;

export interface FloatingNoticeViewDeps
  extends FloatingNoticeLayoutDeps,
    Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  playPickupSound(): void;
  /** Lays out everything that floats over the stage; ends with this view's `layout`. */
  onLayout(): void;
  maxVisible?: number;
  cellPos(row: number, col: number): ScenePoint;
  blockDefs: readonly BlockDef[];
  translate(key: string): string;
  /** Of numbers and of letters, like `en-US`. */
  locale(): string;
  /** Where a block's present artwork lies. */
  assetUrl(def: BlockDef): string;
}

export interface ItemPickupOptions extends Pick<FloatingNotice, 'onDone' | 'priority'> {
  playSound?: boolean;
  stationary?: boolean;
}

/** Short messages over the board, one after the other. */
export interface FloatingNoticeView {
  /** Who appends to it directly calls `drain` afterwards. */
  readonly queue: FloatingNotice[];
  readonly active: readonly FloatingNotice[];
  readonly delayTimers: ReadonlySet<TimerHandle>;
  /** Places one notice, also one of another view. */
  layoutEntry(notice: Pick<FloatingNotice, 'x' | 'y' | 'element' | 'pickup'>): void;
  layout(): void;
  /** Tells the notice's owner that it is over; only once. */
  finish(notice: FloatingNotice, end?: { cancelled?: boolean }): void;
  /** Shows what waits, as far as there is room. */
  drain(): void;
  enqueue(notice: FloatingNotice, options?: { priority?: boolean; delayMs?: number }): void;
  /** Drops everything and answers the notices, which the caller finishes. */
  clear(): FloatingNotice[];
  showSecretMatch(match: SecretMatch, points: number, onDone?: FloatingNotice['onDone']): void;
  /** `source` is a point of the board or a place on the page. */
  showItemPickup(
    meta: { src: string; label: string },
    source?: (Partial<ScenePoint> & Pick<NoticePickup, 'sourceRect'>) | null,
    options?: ItemPickupOptions,
  ): void;
}

/** Centred, in the upper part of the board. */
const ANCHOR = { x: 0, y: 4.2 };
const SECRET_MATCH_MS = 1800;
const ITEM_PICKUP_MS = 1500;

export function createFloatingNoticeView(deps: FloatingNoticeViewDeps): FloatingNoticeView {
  const { document, maxVisible = FLOATING_TEXT_MAX_VISIBLE } = deps;
  const queue: FloatingNotice[] = [];
  const active: FloatingNotice[] = [];
  const delayTimers = new Set<TimerHandle>();
  const layoutEntry = createFloatingNoticeLayout(deps);

  function finish(notice: FloatingNotice, { cancelled = false } = {}): void {
    // Marked before the callback runs, so that an onDone which calls finish again does not fire
    // twice.
    if (notice.done) return;
    notice.done = true;
    notice.onDone?.({ cancelled });
  }

  function takeDown(notice: FloatingNotice): void {
    deps.cancelTimeout(notice.timer);
    notice.element?.remove();
    const index = active.indexOf(notice);
    if (index >= 0) active.splice(index, 1);
  }

  function show(notice: FloatingNotice, stage: HTMLElement): void {
    notice.element = createNoticeElement(document, notice);
    stage.append(notice.element);
    active.push(notice);
    if (notice.pickup && notice.pickup.playSound !== false) deps.playPickupSound();
    notice.timer = deps.startTimeout(() => {
      // The place is freed before the owner is told, so a notice that onDone enqueues can show at
      // once; drain then fills what room is left.
      takeDown(notice);
      finish(notice);
      drain();
    }, notice.lifetimeMs);
  }

  function drain(): void {
    const stage = deps.getStage();
    if (!stage) return;
    while (active.length < maxVisible && queue.length > 0) show(queue.shift() as FloatingNotice, stage);
    // Comes after the elements are in the stage, because placing them needs their measured size.
    deps.onLayout();
  }

  function add(notice: FloatingNotice, priority: boolean): void {
    // Priority goes to the front but does not cut short what is showing; of two waiting priority
    // notices, the later one comes first.
    if (priority) queue.unshift(notice);
    else queue.push(notice);
    drain();
  }

  function enqueue(notice: FloatingNotice, { priority = false, delayMs = 0 } = {}): void {
    // Written this way round so that NaN, like 0 and negative values, means no delay.
    if (!(delayMs > 0)) {
      add(notice, priority);
      return;
    }
    // The notice takes its place in the queue when the delay ends, behind those added meanwhile
    // unless it has priority.
    const timer = deps.startTimeout(() => {
      delayTimers.delete(timer);
      add(notice, priority);
    }, delayMs);
    delayTimers.add(timer);
  }

  return {
    queue,
    active,
    delayTimers,
    layoutEntry,
    layout() {
      // With the default limit of one, the first entry is the only one.
      if (active.length > 0) layoutEntry(active[0]);
    },
    finish,
    drain,
    enqueue,
    clear() {
      for (const timer of delayTimers) deps.cancelTimeout(timer);
      delayTimers.clear();
      // Copied before the lists are emptied: the waiting notices first, then the showing ones. No
      // onDone runs here.
      const dropped = [...queue, ...active];
      queue.length = 0;
      // Loops over a copy, because takeDown splices active.
      for (const notice of [...active]) takeDown(notice);
      return dropped;
    },
    // The notice stands at the fixed anchor, while its picture flies in from the match's centre
    // cell without a pickup sound.
    showSecretMatch(match, points, onDone = null) {
      const { row, col } = match.center;
      const { x, y } = deps.cellPos(row, col);
      const notice: FloatingNotice = {
        ...ANCHOR,
        text: deps.translate('secret.match'),
        kind: 'item secret-match',
        lifetimeMs: SECRET_MATCH_MS,
        reward: signedPointsText(points, deps.locale()),
        pickup: {
          src: deps.assetUrl(deps.blockDefs[match.centerType]),
          source: { x, y },
          playSound: false,
        },
        onDone,
      };
      add(notice, true);
    },
    showItemPickup({ src, label }, source = null, options = {}) {
      const { onDone = null, playSound = true, priority = false, stationary = false } = options;
      const { x, y, sourceRect = null } = source ?? {};
      // A place on the page wins over a point, and a point needs both coordinates. With neither,
      // the picture starts from the layout's default spot on the stage.
      const isOnBoard = !sourceRect && Number.isFinite(x) && Number.isFinite(y);
      const notice: FloatingNotice = {
        ...ANCHOR,
        text: label.toLocaleUpperCase(deps.locale()),
        kind: 'item',
        lifetimeMs: ITEM_PICKUP_MS,
        pickup: {
          src,
          source: isOnBoard ? { x: x as number, y: y as number } : null,
          sourceRect,
          playSound,
          stationary,
        },
        onDone,
      };
      enqueue(notice, { priority });
    },
  };
}
