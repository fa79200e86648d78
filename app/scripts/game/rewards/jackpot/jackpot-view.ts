/*
 * Builds the jackpot overlay, keeps one for each document and changes its classes, texts and
 * animations as a round goes on. Mounting comes first: the later calls look the overlay up in a
 * shared map and leave the page alone when there is none. A round is then prepared, which hands
 * the caller fresh reel objects to move, and shown; results and instructions are written into the
 * same elements. The reel, timer and card drawing comes from neighbouring modules and is gathered
 * with the rest in one object, so that a caller can be given another view of the same shape.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import { renderJackpotActiveCards } from './jackpot-cards-view';
import { setJackpotInstructionText, setJackpotResultContent } from './jackpot-fitted-text';
import { createReelImages, renderJackpotReel } from './jackpot-reel-view';
import { renderJackpotReelTimer } from './jackpot-timer-view';
import {
  JACKPOT_REEL_COUNT,
  JACKPOT_RESULT_STATES,
  JACKPOT_RESULT_VARIANTS,
  type JackpotReel,
  type JackpotResultState,
  type JackpotResultVariant,
  type JackpotSymbol,
} from './jackpot-types';
import { REEL_STOP_MS } from './reel-physics';

export interface MountedJackpotView {
  overlay: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

/**
 * What differs from round to round; the overlay's elements themselves are reused.
 */
export interface JackpotRoundViewOptions {
  targetSrc: string;
  targetAlt: string;
  /** The strip. */
  symbols: readonly JackpotSymbol[];
  /** Shown on all reels until they spin. */
  targetSymbolIndex: number;
  /** Symbols per second. */
  reelSpeed: number;
  /** Asked once for each reel, from the left. */
  random: RandomSource;
}

const SPARKS = 22;

/** The lamps of the machine's left side, from the foot up, where assets/jackpot.png has them. */
const LAMPS =
  '108 880,108 846,108 797,108 748,108 704,108 660,108 616,108 572,108 527,108 484,107 441,106 399,112 362,' +
  '128 330,151 302,176 282,205 272,236 270,266 266,294 259,321 250,344 240,362 225,375 208,384 196';

/** Every other lamp, on both sides, as dots. */
const lampsOf = (turn: number): string =>
  LAMPS.split(',')
    .filter((_, index) => index % 2 === turn)
    .map((lamp) => {
      // The lamp `108 880` becomes `M108 880h0M916 880h0`: the second point is its mirror image
      // across the 1024 wide view box. A line of no length leaves a dot only when the stroke has
      // round or square caps, so the styling must supply them.
      const [x, y] = lamp.split(' ').map(Number);
      return `M${x} ${y}h0M${1024 - x} ${y}h0`;
    })
    .join('');

/**
 * The weak key lets a discarded document go together with its overlay.
 */
const mounted = new WeakMap<Document, HTMLElement>();

const repeat = (count: number, markup: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => markup(index)).join('');

/**
 * Put together once, when the module loads, from constants alone. The class names and ids are what
 * the lookups below and the timer's drawing search for, so they must change together.
 */
const MARKUP = `
<svg class="jackpot-filters" width="0" height="0" aria-hidden="true">
  <filter id="jackpot-spin-blur" x="0" y="0" width="100%" height="100%">
    <feGaussianBlur stdDeviation="0 3.2"/>
  </filter>
</svg>
<div class="jackpot-machine">
  <div class="jackpot-rays" aria-hidden="true"></div>
  ${repeat(JACKPOT_REEL_COUNT, (index) => `<div class="jackpot-reel" data-reel="${index}"></div>`)}
  <div class="jackpot-machine-body" aria-hidden="true"></div>
  <img class="jackpot-machine-art" src="assets/jackpot.png" alt="" draggable="false">
  <svg class="jackpot-bulbs" viewBox="0 0 1024 1024" aria-hidden="true">
    <path d="${lampsOf(0)}"/><path d="${lampsOf(1)}"/>
  </svg>
  <img id="jackpot-target" class="jackpot-target" alt="" draggable="false">
  <div id="jackpot-result" class="jackpot-result" aria-live="polite"></div>
  <div id="jackpot-instruction" class="jackpot-instruction"></div>
  <div class="jackpot-sparks" aria-hidden="true">${repeat(SPARKS, (index) => `<i style="--spark:${index}"></i>`)}</div>
</div>
<div id="jackpot-reel-timer" class="jackpot-reel-timer" aria-hidden="true">
  <div id="jackpot-reel-timer-segments"></div>
</div>
<aside id="jackpot-active-cards" class="jackpot-active-cards" aria-label="Active upgrades"
  data-i18n-aria="pause.activeUpgrades"></aside>`;

export function mountJackpotView(document: Document): MountedJackpotView {
  const present = mounted.get(document);
  // An overlay that something else has taken out of the page doesn't count as present, and a new
  // one replaces it in the map.
  if (present?.isConnected) return { overlay: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'jackpot-overlay';
  for (const [name, value] of [
    ['role', 'dialog'],
    ['aria-modal', 'true'],
    ['aria-hidden', 'true'],
    ['aria-label', 'Jackpot'],
    ['data-i18n-aria', 'jackpot.aria'],
  ]) {
    overlay.setAttribute(name, value);
  }
  overlay.innerHTML = MARKUP;
  // The machine's picture takes the place of the plain one once it is there.
  const art = overlay.querySelector<HTMLImageElement>('.jackpot-machine-art');
  // Load events arrive in a later task, so listening after the markup has been parsed still
  // catches this one.
  art?.addEventListener('load', () => art.classList.add('is-loaded'), { once: true });
  document.body.append(overlay);
  mounted.set(document, overlay);
  return { overlay, fresh: true };
}

export function releaseJackpotView(document: Document): void {
  const overlay = mounted.get(document);
  if (!overlay) return;
  const target = overlay.querySelector<HTMLImageElement>('.jackpot-target');
  // A picture that finishes loading after the release would otherwise still call its handler.
  if (target) target.onload = null;
  overlay.remove();
  mounted.delete(document);
  // This class sits on an element outside the overlay, so removing the overlay doesn't clear it.
  document.getElementById('pause-overlay')?.classList.remove('jackpot-pause');
}

function clearResult(result: HTMLElement): void {
  // The state and variant of the last result are unknown here, so all possible ones go; names that
  // aren't set are ignored.
  result.classList.remove('visible', ...JACKPOT_RESULT_STATES, ...JACKPOT_RESULT_VARIANTS);
}

/**
 * Keeps the target hidden until its new picture is there, so the symbol of the round before isn't
 * seen under the new label. A picture that fails to load stays hidden.
 */
function showTarget(target: HTMLImageElement, source: string, label: string): void {
  const reveal = () => {
    target.onload = null;
    target.hidden = false;
  };
  target.hidden = true;
  // Being a property, the handler replaces one left by an earlier call, and it is set before the
  // source so that no load is missed.
  target.onload = reveal;
  target.alt = label;
  target.src = source;
  // A cached picture can be complete at once. The width tells it from a broken one, which also
  // counts as complete but has no width.
  if (target.complete && target.naturalWidth > 0) reveal();
}

/** Readies the machine for a round. Null when a part of it is missing, or the strip is empty. */
export function prepareJackpotRoundView(
  document: Document,
  options: JackpotRoundViewOptions,
): JackpotReel[] | null {
  const overlay = mounted.get(document);
  const target = overlay?.querySelector<HTMLImageElement>('.jackpot-target');
  const result = overlay?.querySelector<HTMLElement>('.jackpot-result');
  const { symbols } = options;
  // Checked before anything is changed, so a null leaves the last round's view as it was.
  if (!overlay || !target || !result || symbols.length === 0) return null;
  showTarget(target, options.targetSrc, options.targetAlt);
  clearResult(result);
  setJackpotResultContent(result, '', '');

  return Array.from(overlay.querySelectorAll<HTMLElement>('.jackpot-reel'), (el): JackpotReel => {
    // The reel elements outlive a round and still carry its motion classes.
    el.classList.remove('spinning', 'stopping', 'stopped');
    const images = createReelImages(document);
    el.replaceChildren(...images);
    // The reel rests on the target, while its spin begins elsewhere: a random 0.25 on a strip of
    // 12 symbols gives a start phase of 3. Reels are built from left to right with one draw each,
    // so a seeded source repeats the same starts.
    return {
      el,
      images,
      symbols,
      phase: options.targetSymbolIndex,
      spinStartPhase: options.random() * symbols.length,
      speed: options.reelSpeed,
      spinning: false,
      stopping: false,
      stopped: false,
      stopFrom: 0,
      stopTo: 0,
      stopStartedAt: 0,
      stopDuration: REEL_STOP_MS,
    };
  });
}

export function showJackpotRoundView(document: Document): void {
  const overlay = mounted.get(document);
  if (!overlay) return;
  // A round may follow one that was closed without the overlay being released.
  overlay.classList.remove('closing');
  overlay.classList.add('active');
  overlay.setAttribute('aria-hidden', 'false');
  const machine = overlay.querySelector<HTMLElement>('.jackpot-machine');
  if (!machine) return;
  machine.style.animation = 'none';
  // The layout in between makes the entrance play again.
  void machine.offsetWidth;
  // An empty inline value hands the animation back to the stylesheet.
  machine.style.animation = '';
}

/**
 * Only marks the overlay. It stays mounted and keeps `active` until it is released, and the next
 * show takes the mark away.
 */
function closeJackpotView(document: Document): void {
  mounted.get(document)?.classList.add('closing');
}

function setJackpotViewPaused(document: Document, paused: boolean): void {
  mounted.get(document)?.classList.toggle('jackpot-paused', paused);
}

/**
 * Lets a new shake find an earlier one among the machine's animations.
 */
const SHAKE_ID = 'jackpot-fail-shake';

/** Offset, then hundredths of the surface's width and height, degrees and scale. */
const SHAKE: readonly (readonly [number, number, number, number, number])[] = [
  [0, 0, 0, 0, 1],
  [0.12, -1.25, 0.25, -1.25, 0.992],
  [0.24, 1.05, -0.18, 1.05, 1.006],
  [0.38, -0.78, 0.12, -0.72, 0.996],
  [0.52, 0.58, -0.08, 0.5, 1.003],
  [0.68, -0.34, 0.05, -0.28, 0.998],
  [0.84, 0.16, 0, 0.12, 1],
  [1, 0, 0, 0, 1],
];

/** The machine gives nothing and lets the player feel it. */
export function playJackpotFailShake(document: Document): void {
  const overlay = mounted.get(document);
  const machine = overlay?.querySelector<HTMLElement>('.jackpot-machine');
  // Without an open overlay, or where the platform has no `animate`, the shake is left out and the
  // round isn't disturbed.
  if (!overlay?.classList.contains('active') || typeof machine?.animate !== 'function') return;
  // Only an earlier shake is cancelled; the entrance and other animations of the machine run on.
  for (const animation of machine.getAnimations?.() ?? []) if (animation.id === SHAKE_ID) animation.cancel();
  // The easing applies to the whole run, so the offsets are shares of the eased progress and not
  // of the 580 ms. No fill is set and the last row is the resting place, so nothing remains
  // afterwards.
  machine.animate(
    SHAKE.map(([offset, x, y, turn, scale]) => ({
      offset,
      transform: `translate(calc(${x} * var(--qv-vw)), calc(${y} * var(--qv-vh))) rotate(${turn}deg) scale(${scale})`,
    })),
    { id: SHAKE_ID, duration: 580, easing: 'cubic-bezier(0.2, 0.78, 0.28, 1)' },
  );
}

export function setJackpotResult(
  document: Document,
  label: string,
  value: string,
  state: JackpotResultState = 'no-prize',
  variant?: JackpotResultVariant,
): void {
  const result = mounted.get(document)?.querySelector<HTMLElement>('.jackpot-result');
  if (!result) return;
  // The classes only add up, so those of the last result must go before the new ones are set.
  clearResult(result);
  result.classList.add(state);
  if (variant) result.classList.add(variant);
  setJackpotResultContent(result, label, value);
  // Reading the width forces a layout without `visible`, so adding the class counts as a change
  // even when a result was already on show.
  void result.offsetWidth;
  result.classList.add('visible');
}

export function renderJackpotInstruction(document: Document, text: string): void {
  const instruction = mounted.get(document)?.querySelector<HTMLElement>('.jackpot-instruction');
  if (instruction) setJackpotInstructionText(instruction, text);
}

/** Everything that draws the jackpot. */
export const JACKPOT_VIEW = {
  mountJackpotView,
  releaseJackpotView,
  prepareJackpotRoundView,
  showJackpotRoundView,
  closeJackpotView,
  setJackpotViewPaused,
  playJackpotFailShake,
  setJackpotResult,
  renderJackpotInstruction,
  renderJackpotActiveCards,
  renderJackpotReelTimer,
  renderJackpotReel,
};

export type JackpotView = typeof JACKPOT_VIEW;
