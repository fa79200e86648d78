import { type ActiveEffect, crossesExpiryTick, finalSecondsOpacity } from './active-effects';

export interface ActiveEffectsViewDeps {
  document: Document;
  effects(): readonly ActiveEffect[];
  /** A timed effect enters one of its last three seconds. */
  playTick?(): void;
  /** Milliseconds. */
  now(): number;
  containerId?: string;
  /** The frame whose board's width the icons share. */
  frameSelector?: string;
  /** Of an icon, in pixels. */
  minSize?: number;
  maxSize?: number;
  gap?: number;
  /** Whose effects are shown. Another's appear at once, without animation. */
  contextKey?(): string;
  /** Icons blink in their last three seconds. */
  pulseOnExpiry?: boolean;
  animateEntry?: boolean;
}

/** One row of icons. */
export interface ActiveEffectsView {
  /** On every frame; touches the page only where something changed. */
  update(): void;
}

const MOTION_MS = 300;
const MOTION_EASING = 'cubic-bezier(.22,.82,.24,1)';
/** Logical pixels below which a move isn't worth an animation. */
const SMALLEST_MOVE = 0.5;
const DEFAULT_FRAME_WIDTH = 540;

interface Point {
  x: number;
  y: number;
}

interface DisplayedEffect {
  effect: ActiveEffect;
  entering: boolean;
  exiting: boolean;
  /** When it has come or gone altogether. */
  until?: number;
}

/** What the row remembers from one update to the next. */
interface RowMemory {
  container: HTMLElement;
  context: string;
  signature: string;
  shown: Map<string, ActiveEffect>;
  enteringUntil: Map<string, number>;
  exiting: Map<string, { effect: ActiveEffect; until: number }>;
  icons: Map<string, HTMLElement>;
  /** Nothing has been shown yet: what is there has been there before. */
  fresh: boolean;
}

const newMemory = (container: HTMLElement, context: string): RowMemory => ({
  container,
  context,
  signature: '',
  shown: new Map(),
  enteringUntil: new Map(),
  exiting: new Map(),
  icons: new Map(),
  fresh: true,
});

const titleOf = ({ label, duration }: ActiveEffect): string => (duration ? `${label} · ${duration}` : label);

/** Where an icon stands in its row, also in the middle of a move. In logical pixels. */
function placeOf(icon: HTMLElement, container: HTMLElement): Point {
  const box = icon.getBoundingClientRect?.();
  const row = container.getBoundingClientRect?.();
  const scale = row ? row.width / container.offsetWidth : 0;
  if (!box || !row || !(scale > 0)) return { x: icon.offsetLeft, y: icon.offsetTop };
  return { x: (box.left - row.left) / scale, y: (box.top - row.top) / scale };
}

export function createActiveEffectsView({
  document,
  effects,
  playTick = () => {},
  now,
  containerId = 'game-active-effects',
  frameSelector = '#game-frame',
  minSize = 32,
  maxSize = 52,
  gap = 6,
  contextKey = () => '',
  pulseOnExpiry = true,
  animateEntry = false,
}: ActiveEffectsViewDeps): ActiveEffectsView {
  let memory: RowMemory | null = null;

  function rowMemory(): RowMemory | null {
    const container = document.getElementById(containerId);
    if (!container) return null;
    const context = contextKey();
    if (memory?.container === container && memory.context === context) return memory;
    return newMemory(container, context);
  }

  function frameWidth(): number {
    const frame = document.querySelector<HTMLElement>(frameSelector);
    const width = Number.parseFloat(frame?.style.getPropertyValue('--game-frame-center-w') ?? '');
    return Number.isFinite(width) ? width : DEFAULT_FRAME_WIDTH;
  }

  /** Notes what came and what left; true when a last second began. */
  function follow(row: RowMemory, items: readonly ActiveEffect[], time: number): boolean {
    let tickDue = false;
    for (const item of items) {
      const before = row.shown.get(item.key);
      tickDue ||= pulseOnExpiry && crossesExpiryTick(before?.secondsRemaining, item.secondsRemaining);
      if (animateEntry && !before && !row.fresh) row.enteringUntil.set(item.key, time + MOTION_MS);
      row.exiting.delete(item.key);
    }
    for (const [key, effect] of row.shown) {
      if (items.some((item) => item.key === key)) continue;
      row.exiting.set(key, { effect, until: time + MOTION_MS });
      row.enteringUntil.delete(key);
    }
    for (const [key, until] of row.enteringUntil) if (time >= until) row.enteringUntil.delete(key);
    for (const [key, { until }] of row.exiting) if (time >= until) row.exiting.delete(key);
    return tickDue;
  }

  function iconFor({ effect, entering, exiting, until }: DisplayedEffect, time: number): HTMLElement {
    const icon = document.createElement('div');
    icon.className = `game-active-effect${entering ? ' is-entering' : ''}${exiting ? ' is-expiring' : ''}`;
    icon.setAttribute('data-effect-key', effect.key);
    icon.setAttribute('role', 'img');
    icon.setAttribute('title', titleOf(effect));
    icon.setAttribute('aria-label', titleOf(effect));
    // The row may be drawn anew in the middle of the animation, which then goes on.
    if (until !== undefined) icon.style.animationDelay = `${until - MOTION_MS - time}ms`;
    const picture = document.createElement('img');
    picture.src = effect.asset;
    picture.alt = '';
    picture.draggable = false;
    icon.append(picture);
    return icon;
  }

  function slide(icon: HTMLElement, from: Point, to: Point): void {
    const x = from.x - to.x;
    const y = from.y - to.y;
    if (Math.abs(x) <= SMALLEST_MOVE && Math.abs(y) <= SMALLEST_MOVE) return;
    icon.animate?.([{ transform: `translate(${x}px, ${y}px)` }, { transform: 'none' }], {
      duration: MOTION_MS,
      easing: MOTION_EASING,
    });
  }

  function draw(row: RowMemory, displayed: readonly DisplayedEffect[], width: number, time: number): void {
    const { container } = row;
    const before = new Map<string, Point>();
    for (const [key, icon] of row.icons) if (row.shown.has(key)) before.set(key, placeOf(icon, container));

    row.icons = new Map(displayed.map((item) => [item.effect.key, iconFor(item, time)]));
    container.textContent = '';
    container.append(...row.icons.values());
    container.hidden = displayed.length === 0;
    const count = Math.max(1, displayed.length);
    const size = Math.max(minSize, Math.min(maxSize, Math.floor((width - gap * (count - 1)) / count)));
    container.style.setProperty('--active-effect-size', `${size}px`);

    for (const { effect, entering, exiting } of displayed) {
      const from = before.get(effect.key);
      const icon = row.icons.get(effect.key)!;
      if (from && !entering && !exiting) slide(icon, from, placeOf(icon, container));
    }
  }

  function refresh(row: RowMemory, { effect, entering, exiting }: DisplayedEffect): void {
    const icon = row.icons.get(effect.key);
    if (!icon || exiting) return;
    if (!entering) {
      const opacity = String(pulseOnExpiry ? finalSecondsOpacity(effect.secondsRemaining) : 1);
      if (icon.style.opacity !== opacity) icon.style.opacity = opacity;
    }
    const title = titleOf(effect);
    if (icon.getAttribute('title') === title) return;
    icon.setAttribute('title', title);
    icon.setAttribute('aria-label', title);
  }

  return {
    update() {
      memory = rowMemory();
      if (!memory) return;
      const row = memory;
      const items = effects();
      // Mostly there is nothing, and it is looked for on every frame.
      if (!row.fresh && items.length + row.shown.size + row.exiting.size === 0) return;
      const time = now();
      if (follow(row, items, time)) playTick();

      const displayed: DisplayedEffect[] = items.map((effect) => ({
        effect,
        entering: row.enteringUntil.has(effect.key),
        exiting: false,
        until: row.enteringUntil.get(effect.key),
      }));
      for (const { effect, until } of row.exiting.values()) {
        displayed.push({ effect, entering: false, exiting: true, until });
      }

      const width = frameWidth();
      const signature = `${displayed
        .map(({ effect, entering, exiting }) =>
          [effect.key, effect.asset, effect.label, entering, exiting].join(' '),
        )
        .join('\n')}|${width}`;
      if (signature !== row.signature) {
        draw(row, displayed, width, time);
        row.signature = signature;
      }
      for (const item of displayed) refresh(row, item);

      row.shown = new Map(items.map((item) => [item.key, item]));
      row.fresh = false;
    },
  };
}
