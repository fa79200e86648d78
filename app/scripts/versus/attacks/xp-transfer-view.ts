/*
 * Plays the visual side of an experience transfer: classes on the panel, a short badge, draining
 * bars and flying orbs. A loss drains the player's own bar, while a gain empties the rival's bar
 * and sends orbs from there to the player's. Both begin by clearing what the last transfer left,
 * so they can be called at any time. Animations, timers and added elements are kept in three sets
 * so that `clear` can stop them together, and a generation number silences callbacks that arrive
 * late.
 */
import type { EdgeRect, LogicalViewport } from '../../runtime/logical-viewport';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

export const VERSUS_XP_STEAL_DURATION_MS = 1080;

export interface XpTransferViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  rectToBodyRect: LogicalViewport['rectToBodyRect'];
  translate(key: string): string;
  /** What fills the bar. */
  getXPMax(): number;
  updateXPUI(): void;
  durationMs: number;
}

/** Experience on its way from one player to another. Only the latest transfer shows. */
export interface XpTransferView {
  clear(): void;
  animateStolen(amount: number, fromValue: number): void;
  animateGained(amount: number): void;
  /** Changes with every transfer, so that others know when theirs is over. */
  generation(): number;
}

/**
 * Counted apart from `durationMs`, so a badge can outlast the highlight of its transfer.
 */
const BADGE_MS = 1250;
const MINUS = '−';
const EASING = 'cubic-bezier(.3, .04, .16, 1)';

const ORBS = 9;
const ORB_MS = 680;
/**
 * The ninth orb starts after 8 * 42 = 336 ms and lands at 1016 ms.
 */
const ORB_STAGGER_MS = 42;

const LOST_CLASS = 'versus-xp-stolen';
const GAINED_CLASS = 'versus-xp-gained';
const ROBBED_CLASS = 'is-being-stolen';

const centerOf = ({ left, top, width, height }: EdgeRect) => ({ x: left + width / 2, y: top + height / 2 });
const percent = (value: number): string => `${value.toFixed(1)}%`;

export function createVersusXPTransferView(deps: XpTransferViewDeps): XpTransferView {
  const { document, durationMs } = deps;
  const animations = new Set<Animation>();
  const timers = new Set<TimerHandle>();
  const elements = new Set<HTMLElement>();
  let generation = 0;

  // Looked up on every use, so a panel that is missing or has been rebuilt does no harm.
  const panel = () => document.getElementById('xp-panel');
  const rivalRow = () => document.querySelector<HTMLElement>('.versus-opponent-stat[data-stat="xp"]');

  function after(ms: number, run: () => void): void {
    const timer = deps.startTimeout(() => {
      // Forgotten before it runs, so the set holds only timers that can still be cancelled.
      timers.delete(timer);
      run();
    }, ms);
    timers.add(timer);
  }

  function add(parent: HTMLElement, className: string, text = ''): HTMLElement {
    const element = document.createElement('span');
    element.className = className;
    element.textContent = text;
    parent.append(element);
    // Everything added is recorded here, so `clear` can take it out even if its own timer or
    // animation never ends.
    elements.add(element);
    return element;
  }

  function remove(element: HTMLElement): void {
    elements.delete(element);
    element.remove();
  }

  /** False where elements can't move. `done` runs at the end or when it is cut short. */
  function animate(
    element: HTMLElement | null | undefined,
    frames: Keyframe[],
    options: KeyframeAnimationOptions,
    done?: () => void,
  ): boolean {
    if (typeof element?.animate !== 'function') return false;
    const animation = element.animate(frames, options);
    animations.add(animation);
    const end = (): void => {
      animations.delete(animation);
      done?.();
    };
    // Cancelling an animation rejects `finished`, so the same handler serves both outcomes and no
    // rejection goes unhandled. It runs only after the code that cancelled has returned.
    animation.finished.then(end, end);
    return true;
  }

  function showBadge(className: string, text: string): void {
    const parent = panel();
    if (!parent || !text) return;
    const badge = add(parent, className, text);
    after(BADGE_MS, () => remove(badge));
  }

  function clear(): void {
    // Cancelled animations still call their `done` a moment later; the new number lets the wrapped
    // ones see that they are out of date.
    generation++;
    for (const animation of animations) animation.cancel();
    for (const timer of timers) deps.cancelTimeout(timer);
    for (const element of elements) element.remove();
    animations.clear();
    timers.clear();
    elements.clear();
    panel()?.classList.remove(LOST_CLASS, GAINED_CLASS);
    rivalRow()?.classList.remove(ROBBED_CLASS);
  }

  /** Starts a new transfer. What it answers runs things only while no other has begun. */
  function begin(): (run: () => void) => () => void {
    clear();
    // Read after `clear`, which has just raised it. If this transfer holds 4, the next one makes
    // it 5, and callbacks wrapped here then do nothing.
    const own = generation;
    return (run) => () => {
      if (own === generation) run();
    };
  }

  function drainRivalBar(row: HTMLElement): void {
    const fill = row.querySelector<HTMLElement>('.versus-opponent-stat-fill');
    if (!fill) return;
    // Read before the width is overwritten below. An inline width is preferred, then the computed
    // one.
    const from = fill.style.width || document.defaultView?.getComputedStyle(fill).width || '0%';
    // The animation has no fill mode, so the bar shows its style again at the end; setting that to
    // zero first keeps it empty.
    fill.style.width = '0%';
    animate(
      fill,
      [
        { width: from, filter: 'brightness(2)' },
        { width: '0%', filter: 'brightness(0.6)' },
      ],
      { duration: durationMs, easing: EASING },
    );
  }

  function flyOrbs(from: HTMLElement | null | undefined, to: HTMLElement | null | undefined): void {
    if (!from || !to) return;
    // Orbs hang from the body, so both rectangles are converted to its coordinates.
    const source = deps.rectToBodyRect(from.getBoundingClientRect());
    const target = deps.rectToBodyRect(to.getBoundingClientRect());
    // A bar without width isn't laid out, so there is no place to fly from or to.
    if (source.width <= 0 || target.width <= 0) return;
    const start = centerOf(source);
    const end = centerOf(target);
    for (let index = 0; index < ORBS; index++) {
      // Runs from -4 to 4 around the middle orb: the first starts 20px to the left and fans out to
      // 52px.
      const place = index - (ORBS - 1) / 2;
      const orb = add(document.body, 'versus-xp-orb');
      orb.style.left = `${start.x + place * 5}px`;
      orb.style.top = `${start.y + Math.sin(index) * 4}px`;
      // Filling both ways keeps an orb invisible in its first frame until its delay is over.
      const flies = animate(
        orb,
        [
          { transform: 'translate(0, 0) scale(0.35)', opacity: 0 },
          { transform: `translate(${place * 13}px, -20px) scale(1.15)`, opacity: 1, offset: 0.2 },
          { transform: `translate(${end.x - start.x}px, ${end.y - start.y}px) scale(0.45)`, opacity: 0.9 },
        ],
        {
          duration: ORB_MS,
          delay: index * ORB_STAGGER_MS,
          easing: 'cubic-bezier(.28, .02, .25, 1)',
          fill: 'both',
        },
        () => remove(orb),
      );
      // Without animation support `done` would never run, so the orb goes at once.
      if (!flies) remove(orb);
    }
  }

  return {
    clear,
    generation: () => generation,

    animateStolen(amount, fromValue) {
      // Must come first, because it clears the very classes and badges that are set below.
      const ifLatest = begin();
      panel()?.classList.add(LOST_CLASS);
      showBadge('versus-xp-theft-badge', `${deps.translate('versus.xpStolen')} ${MINUS}${amount}`);

      // A zero maximum with a zero value gives NaN, which becomes 0. 150 of 200 gives 75%, which
      // drops to 31.5% midway; a full bar would drop to 42% but is held to 38%.
      const from = Math.min(100, Math.max(0, (fromValue / deps.getXPMax()) * 100 || 0));
      const drains = animate(
        document.getElementById('xp-fill'),
        [
          { width: percent(from), offset: 0 },
          { width: percent(from), filter: 'brightness(2.1) hue-rotate(-35deg)', offset: 0.14 },
          { width: percent(Math.min(from * 0.42, 38)), offset: 0.62 },
          { width: '0%', filter: 'brightness(0.55)', offset: 1 },
        ],
        { duration: durationMs, easing: EASING },
        ifLatest(() => {
          panel()?.classList.remove(LOST_CLASS);
          deps.updateXPUI();
        }),
      );
      // Needs no `ifLatest`: `clear` cancels this timer when the next transfer begins.
      if (!drains) after(durationMs, () => panel()?.classList.remove(LOST_CLASS));
    },

    animateGained(amount) {
      const ifLatest = begin();
      const row = rivalRow();
      row?.classList.add(ROBBED_CLASS);
      panel()?.classList.add(GAINED_CLASS);
      showBadge(
        'versus-xp-theft-badge is-gain',
        deps.translate('versus.xpGained').replace('{n}', String(amount)),
      );
      if (row) drainRivalBar(row);
      flyOrbs(
        row?.querySelector<HTMLElement>('.versus-opponent-stat-bar'),
        panel()?.querySelector<HTMLElement>('.xp-bar-wrap'),
      );
      // A timer ends the highlight here, since the bar and the orbs may be missing or unable to
      // move.
      after(
        durationMs,
        ifLatest(() => {
          row?.classList.remove(ROBBED_CLASS);
          panel()?.classList.remove(GAINED_CLASS);
        }),
      );
    },
  };
}
