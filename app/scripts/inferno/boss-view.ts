/*
 * Draws the boss as a picture, a gem and a health bar on the stage, and keeps all three over the
 * middle of the board's canvas. Nothing exists until `mount`; before it and after `release` the
 * other methods do nothing or answer null. `play` and `tick` move `shown` through the frames,
 * `setFocus` turns one number into zoom, blur and grid opacity, and observers call `place`
 * whenever canvas or frame change.
 */
import { createNoticeElement } from '../game/effects/floating-notice-element';
import {
  advanceBossFrame,
  allBossFrames,
  BOSS_FRAME_SECONDS,
  BOSS_GEM_ART,
  type BossFrame,
  bossFrameArt,
  bossFrameCount,
  isBossAnimation,
} from './boss-frames';
import type { BossAttackCard, InfernoBossView, InfernoBossViewDeps } from './boss-view-types';

/**
 * The bar is full at mount, until the first `update` brings real numbers.
 */
const FULL_HEALTH = 10_000;
/** Of the board's canvas. */
const BODY_SIZE = 0.9;
/** Of the frame's width: on a narrow board he is smaller, so that the gem in his hand stays inside. */
const BODY_REACH = 1.23;
const FAR_ZOOM = 0.75;
const FAR_BLUR_PX = 4;
/**
 * Focus this close to 0 or 1 snaps to it, since `is-front` asks for exactly 1 and a sum of small
 * steps may just miss it.
 */
const FOCUS_TOLERANCE = 1e-6;
/** Of time that doesn't fit a float exactly. */
const TIME_TOLERANCE = 1e-9;

/**
 * `core` lies inside `gem`, and `fill` inside `track` inside `health`, so removing `image`, `gem`
 * and `health` takes everything off the page.
 */
interface BossElements {
  image: HTMLImageElement;
  gem: HTMLElement;
  core: HTMLImageElement;
  health: HTMLElement;
  track: HTMLElement;
  fill: HTMLElement;
}

/**
 * Only builds and nests the elements; `mount` puts them on the stage.
 */
function createElements(document: Document): BossElements {
  function make<Tag extends 'div' | 'img'>(tag: Tag, name: string): HTMLElementTagNameMap[Tag] {
    const element = document.createElement(tag);
    element.className = name;
    return element;
  }
  const picture = (name: string): HTMLImageElement => {
    const image = make('img', name);
    image.alt = '';
    image.draggable = false;
    return image;
  };

  const image = picture('inferno-demon');
  const gem = make('div', 'inferno-demon-gem');
  const core = picture('inferno-gem-core');
  const health = make('div', 'inferno-health');
  const title = make('div', 'inferno-health-title');
  const track = make('div', 'inferno-health-track');
  const fill = make('div', 'inferno-health-fill');

  // Picture and gem are decoration for a screen reader; the health bar speaks for the boss.
  image.setAttribute('aria-hidden', 'true');
  gem.setAttribute('aria-hidden', 'true');
  core.src = BOSS_GEM_ART;
  gem.append(core);
  title.textContent = 'ZIRAROZ, EL DEVORADOR DE MUNDOS';
  track.setAttribute('role', 'progressbar');
  track.setAttribute('aria-label', 'Ziraroz, el Devorador de Mundos');
  track.setAttribute('aria-valuemin', '0');
  track.append(fill);
  health.append(title, track);
  return { image, gem, core, health, track, fill };
}

/** The boss, drawn on the stage behind the board. It changes nothing in the game. */
export function createInfernoBossView(deps: InfernoBossViewDeps): InfernoBossView {
  const { document, window, rectToBodyRect } = deps;
  let elements: BossElements | null = null;
  let card: HTMLElement | null = null;
  let stopWatching: (() => void) | null = null;
  let shown: BossFrame = { animation: 'idle', frame: 0 };
  let sinceFrame = 0;
  /** All frames, held: a first blow would pass before its pictures have come. */
  let _frames: HTMLImageElement[] = [];

  // Empty while unmounted, so the loops over it need no check of their own.
  const body = (): HTMLElement[] => (elements ? [elements.image, elements.gem] : []);

  function showFrame({ animation, frame }: BossFrame): void {
    if (!elements) return;
    elements.image.src = bossFrameArt(animation, frame);
    elements.gem.classList.toggle('is-ko', animation === 'ko');
  }

  // Centres everything on the canvas, in coordinates relative to the stage. The `left` and `top`
  // written here are the middle of the canvas, not a corner.
  function place(stage: HTMLElement, board: HTMLElement): void {
    // An observer may still report after an element has left the page, when its measures would
    // mean nothing.
    if (!elements?.image.isConnected || !board.isConnected) return;
    const stageRect = rectToBodyRect(stage.getBoundingClientRect());
    const boardRect = rectToBodyRect(board.getBoundingClientRect());
    const { width, height } = boardRect;
    const left = `${boardRect.left - stageRect.left + width / 2}px`;
    const top = `${boardRect.top - stageRect.top + height / 2}px`;
    const frameWidth = document.getElementById('game-frame')?.offsetWidth;
    const reach = Math.min(width, height) * BODY_SIZE;
    // For a canvas of 1078 × 978, `reach` is 880.2. A frame of 381 allows 468.63, so the scale
    // falls to 0.9 × 468.63 / 880.2 ≈ 0.479; from about 716 on it stays 0.9. Without a frame there
    // is no limit.
    const scale = BODY_SIZE * (frameWidth ? Math.min(1, (frameWidth * BODY_REACH) / reach) : 1);
    const gemSize = `${Math.min(width, height) * scale}px`;
    Object.assign(elements.image.style, {
      left,
      top,
      width: `${width * scale}px`,
      height: `${height * scale}px`,
    });
    if (frameWidth) elements.image.style.setProperty('--inferno-frame-width', `${frameWidth}px`);
    Object.assign(elements.gem.style, { left, top, width: gemSize, height: gemSize });
    if (card) Object.assign(card.style, { left, top });
  }

  /** The canvas moves and grows with the window and with attacks, the frame with the board's columns. */
  function follow(stage: HTMLElement, board: HTMLElement): () => void {
    const update = (): void => place(stage, board);
    const sizes = window.ResizeObserver && new window.ResizeObserver(update);
    const styles = window.MutationObserver && new window.MutationObserver(update);
    sizes?.observe(board);
    const frame = document.getElementById('game-frame');
    if (frame) sizes?.observe(frame);
    // A size observer doesn't notice a canvas that moves without growing, so its `style` is
    // watched too.
    styles?.observe(board, { attributes: true, attributeFilter: ['style'] });
    // Places once by hand, because either observer may be missing in this window.
    update();
    return () => {
      sizes?.disconnect();
      styles?.disconnect();
    };
  }

  const preload = (src: string): HTMLImageElement => Object.assign(new window.Image(), { src });

  function update({ health, maxHealth }: { health: number; maxHealth: number }): void {
    if (!elements) return;
    // 2500 of 10000 gives a width of 25%. Values are written as they come, without clamping.
    elements.fill.style.width = `${(100 * health) / maxHealth}%`;
    elements.track.setAttribute('aria-valuenow', String(health));
    elements.track.setAttribute('aria-valuemax', String(maxHealth));
  }

  function setFocus(progress: number): void {
    if (!elements) return;
    // NaN and other non-numbers count as 0, and the rest is clamped to the range from 0 to 1.
    let focus = Math.min(1, Math.max(0, Number(progress) || 0));
    if (focus < FOCUS_TOLERANCE) focus = 0;
    if (focus > 1 - FOCUS_TOLERANCE) focus = 1;
    for (const { style } of body()) {
      style.setProperty('--inferno-demon-zoom', String(FAR_ZOOM + (1 - FAR_ZOOM) * focus));
      style.setProperty('--inferno-demon-blur', `${FAR_BLUR_PX * (1 - focus)}px`);
    }
    elements.gem.classList.toggle('is-front', focus === 1);
    deps.setBoardGridOpacity(1 - focus);
  }

  // An unknown name leaves the running animation alone. A known one starts over even if it is
  // already playing, and drops the time saved towards the next frame.
  function play(animation: unknown = 'idle'): void {
    if (!elements || !isBossAnimation(animation)) return;
    shown = { animation, frame: 0 };
    sinceFrame = 0;
    showFrame(shown);
  }

  function clearAttackCard(): void {
    card?.remove();
    card = null;
  }

  // Also runs at the start of `mount`, so it must work with nothing mounted. `elements` is cleared
  // last because `body` reads it.
  function release(): void {
    deps.setBoardGridOpacity(1);
    stopWatching?.();
    stopWatching = null;
    _frames = [];
    clearAttackCard();
    for (const element of body()) element.remove();
    elements?.health.remove();
    elements = null;
  }

  // The position given here doesn't last: `showAttackCard` sets `left` and `top` before the card
  // enters the page.
  function createCard({ title, asset, attribution }: BossAttackCard): HTMLElement {
    const element = createNoticeElement(document, {
      text: attribution,
      reward: title,
      pickup: { src: asset },
      kind: 'item notice-bronze floating-versus-attack inferno-attack-card',
      x: 0,
      y: 0,
      lifetimeMs: 0,
    });
    // Has a screen reader announce the attack without interrupting what it is saying.
    element.setAttribute('role', 'status');
    element.setAttribute('aria-label', title);
    return element;
  }

  return {
    mount() {
      release();
      const stage = document.getElementById('stage');
      const board = document.getElementById('game-canvas');
      if (!stage || !board) return;
      elements = createElements(document);
      stage.append(elements.image, elements.gem, elements.health);
      // Must follow the append, since `place` ignores a picture that isn't in the page.
      stopWatching = follow(stage, board);
      if (window.Image) _frames = allBossFrames().map(preload);
      update({ health: FULL_HEALTH, maxHealth: FULL_HEALTH });
      play();
      setFocus(0);
    },

    play,

    tick(seconds) {
      if (!elements) return;
      sinceFrame += Math.max(0, Number(seconds) || 0);
      // Without the tolerance, a sum that lands a hair below a whole frame would show it one tick
      // late.
      const steps = Math.floor(sinceFrame / BOSS_FRAME_SECONDS + TIME_TOLERANCE);
      if (steps === 0) return;
      // The tolerance can round up to a step that wasn't quite full; the remainder must not go
      // below 0 then.
      sinceFrame = Math.max(0, sinceFrame - steps * BOSS_FRAME_SECONDS);
      shown = advanceBossFrame(shown, steps);
      showFrame(shown);
    },

    // Draws the wanted frame but sets `shown` to the end of the knock-out, so the next whole frame
    // of time continues from there. The index is cut to a whole number and clamped: 2.7 gives 2,
    // NaN gives 0, and too large a number the last frame.
    holdFrame(animation, index) {
      if (!elements || !isBossAnimation(animation)) return;
      const last = bossFrameCount(animation) - 1;
      showFrame({ animation, frame: Math.min(last, Math.max(0, Math.trunc(Number(index) || 0))) });
      // Only the end of the knock-out lasts.
      shown = { animation: 'ko', frame: bossFrameCount('ko') - 1 };
    },

    setFocus,

    setFloating(enabled) {
      for (const { classList } of body()) classList.toggle('is-floating', enabled);
    },

    setCinematic(enabled) {
      for (const { classList } of body()) classList.toggle('is-cinematic', enabled);
    },

    // Overrides only the blur, and only until the next `setFocus` writes it again.
    setSharp() {
      for (const { style } of body()) style.setProperty('--inferno-demon-blur', '0px');
    },

    update,
    setHealthClear: (enabled) => void elements?.health.classList.toggle('is-clear', enabled),
    fadeHealth: () => elements?.health.classList.add('is-fading'),

    showAttackCard(presentation) {
      clearAttackCard();
      if (!elements || !presentation) return;
      card = createCard(presentation);
      // `place` moves the card only when something changes, so a new one copies the position that
      // the picture has now.
      const { left, top } = elements.image.style;
      Object.assign(card.style, { left, top });
      elements.image.parentElement?.append(card);
    },

    clearAttackCard,
    release,
    image: () => elements?.image ?? null,
    gemCore: () => elements?.core ?? null,
    animationDuration: (animation) =>
      isBossAnimation(animation) ? bossFrameCount(animation) * BOSS_FRAME_SECONDS : 0,
  };
}
