/*
 * Sways the board for a limited play time and, every few seconds, turns the falling piece and the
 * next type into others. start or restore opens the effect with a first morph; tick then counts
 * down, advances the morph, updates the sway and opens further cycles until clear ends it all. A
 * morph picks its targets when it opens and applies them at half time, under the blur. What has
 * been changed stays changed after the effect.
 */
import type { BlockType } from '../../game/board/types';
import type { FallingPiece } from '../../game/piece/types';
import type { VersusHallucinationDeps, VersusHallucinationSession } from '../card-attack-types';

const DEFAULT_SECONDS = 15;
/** How often the pieces turn into others, and how long that takes. */
const CYCLE_SECONDS = 3;
const MORPH_SECONDS = 0.15;
const VISUAL_UPDATE_SECONDS = 0.05;
const SKEW_DEGREES = 1.3;
/** The blur covers a cell and a little more. */
const OVERLAY_CELLS = 1.12;

const SKEW = '--versus-hallucination-skew';
const STAGE_CLASS = 'versus-hallucinating';
const MORPH_CLASS = 'versus-hallucination-morph';
const OVERLAY_CLASS = 'versus-hallucination-piece-blur';

/** The pieces are turning into others behind a blur. */
interface Morph {
  elapsed: number;
  swapped: boolean;
  /**
   * The piece that fell when the morph opened. It must still be the current one at the swap, just
   * as sourceNext must still be next.
   */
  piece: FallingPiece | null;
  sourceNext: BlockType;
  next: BlockType;
  falling: BlockType;
}

/** The board sways, and what falls and what comes next turn into other symbols: for real, not only to the eye. */
export function createVersusHallucinationSession(
  deps: VersusHallucinationDeps,
): Readonly<VersusHallucinationSession> {
  let active = false;
  let remaining = 0;
  let sinceCycle = 0;
  let visualTime = 0;
  let sinceVisual = 0;
  let lastSkew = '';
  let morph: Morph | null = null;
  let overlay: HTMLElement | null = null;
  let swaying: HTMLElement[] = [];

  function sway(skew: string): void {
    if (skew === lastSkew) return;
    lastSkew = skew;
    for (const element of swaying) element.style.setProperty(SKEW, skew);
  }

  // With several types the present one is left out: from 0, 1 and 2 with 1 present, a random 0.7
  // gives floor(0.7 * 2) = 1 and picks 2. A lone type is taken even if it is the present one, and
  // an empty list keeps the present one.
  function choose(types: readonly BlockType[], previous: BlockType): BlockType {
    if (types.length <= 1) return types[0] ?? previous;
    const others = types.filter((type) => type !== previous);
    return others[Math.min(others.length - 1, Math.floor(deps.random() * others.length))]!;
  }

  function placeOverlay(): void {
    if (!overlay) return;
    const stage = deps.stage();
    const canvas = deps.canvas();
    const camera = deps.camera() as { top?: number; bottom?: number } | null;
    const obj = deps.current()?.obj;
    // A world unit counts as a cell: top 10 and bottom -10 on a canvas 600 pixels high give 30
    // pixels a cell and an overlay of 33.6. A missing camera gives 0, which hides the overlay
    // before anything is projected.
    const cellsHigh = (camera?.top ?? 0) - (camera?.bottom ?? 0);
    overlay.hidden = !stage || !canvas || !obj || cellsHigh <= 0;
    if (overlay.hidden) return;
    const place = obj!.getWorldPosition(new deps.Vector3()).project(deps.camera()!);
    const canvasRect = deps.rectToBodyRect(canvas!.getBoundingClientRect());
    const stageRect = deps.rectToBodyRect(stage!.getBoundingClientRect());
    const side = (canvasRect.height / cellsHigh) * OVERLAY_CELLS;
    const { style } = overlay;
    // Projected coordinates run from -1 to 1 with y upwards, while the page counts downwards,
    // hence 1 - y. The middle of a canvas 300 wide is (0 + 1) * 300 / 2 = 150.
    style.left = `${canvasRect.left - stageRect.left + ((place.x + 1) * canvasRect.width) / 2}px`;
    style.top = `${canvasRect.top - stageRect.top + ((1 - place.y) * canvasRect.height) / 2}px`;
    style.width = `${side}px`;
    style.height = `${side}px`;
  }

  function blurPiece(): void {
    const stage = deps.stage();
    if (!stage) return;
    if (overlay?.parentElement !== stage) {
      overlay?.remove();
      overlay = stage.ownerDocument.createElement('span');
      overlay.className = OVERLAY_CLASS;
      overlay.setAttribute('aria-hidden', 'true');
      stage.append(overlay);
    }
    overlay.classList.remove('is-active');
    // Reading the width forces a layout; without it, taking the class off and putting it back
    // would not restart a CSS animation.
    void overlay.offsetWidth;
    overlay.classList.add('is-active');
    placeOverlay();
  }

  function startCycle(): void {
    const types = deps.types();
    if (types.length === 0) return;
    const piece = deps.current();
    const sourceNext = deps.nextType();
    const next = choose(types, sourceNext);
    const falling = choose(types, piece?.type ?? -1);
    morph = { elapsed: 0, swapped: false, piece, sourceNext, next, falling };
    deps.morphClassTarget().classList.add(MORPH_CLASS);
    blurPiece();
  }

  function changePiece({ piece, falling: type }: Morph): void {
    if (!piece?.obj || piece !== deps.current() || piece.type === type) return;
    // A piece in the middle of a portal or an ice slide keeps its block, though the next type may
    // still have changed.
    if (piece.portalAnim || piece.iceSlide) return;
    const old = piece.obj;
    const obj = deps.createBlock(type);
    obj.position.copy(old.position);
    obj.rotation.copy(old.rotation);
    obj.scale.copy(old.scale);
    deps.addObject(obj);
    deps.removeObject(old);
    // The piece takes the new block and type before the ghost and the turn are renewed, so that
    // they match the new face.
    piece.obj = obj;
    piece.type = type;
    delete piece.mysteryTargetType;
    delete piece.anvilStrength;
    // It would land as the brick or the anvil that went into the portal, with a symbol's face.
    if ((piece.portalSourceCell?.kind ?? 'block') !== 'block') delete piece.portalSourceCell;
    deps.replaceGhost(type);
    deps.showTurn();
  }

  function endMorph(): void {
    morph = null;
    overlay?.classList.remove('is-active');
    deps.morphClassTarget().classList.remove(MORPH_CLASS);
  }

  function advanceMorph(seconds: number): void {
    if (!morph) return;
    morph.elapsed += seconds;
    placeOverlay();
    // Due after 0.075 seconds. The flag allows one change per morph, and a single tick of 0.15 or
    // more both changes the pieces and ends the morph.
    if (!morph.swapped && morph.elapsed >= MORPH_SECONDS / 2) {
      morph.swapped = true;
      // A piece that has come since then is left alone.
      if (deps.nextType() === morph.sourceNext) {
        deps.setNext(morph.next);
        deps.refreshNext();
      }
      changePiece(morph);
    }
    if (morph.elapsed >= MORPH_SECONDS) endMorph();
  }

  function clear(): void {
    active = false;
    remaining = 0;
    sinceCycle = 0;
    visualTime = 0;
    sinceVisual = 0;
    for (const element of swaying) element.style.removeProperty(SKEW);
    swaying = [];
    lastSkew = '';
    endMorph();
    overlay?.remove();
    overlay = null;
    deps.stage()?.classList.remove(STAGE_CLASS);
  }

  function start(seconds = DEFAULT_SECONDS, restoring = false): boolean {
    if (!restoring && !deps.allowed()) return false;
    const durations = deps.allowedDurations();
    // A restored effect may have any time left up to the longest duration; a fresh one must match
    // a listed duration exactly.
    const isAllowed = restoring
      ? seconds > 0 && seconds <= Math.max(...durations)
      : durations.includes(seconds);
    if (!isAllowed) return false;
    active = true;
    remaining = seconds;
    sinceCycle = 0;
    visualTime = 0;
    sinceVisual = 0;
    // Forgotten, so that '0deg' is written to the new elements even if it was the last skew.
    lastSkew = '';
    swaying = [deps.canvas(), deps.frame()].filter((element) => element !== null);
    sway('0deg');
    deps.stage()?.classList.add(STAGE_CLASS);
    startCycle();
    return true;
  }

  function tick(deltaSeconds: number): void {
    if (!active || !deps.running()) return;
    // NaN and negative steps count as 0, so the time left never grows.
    const seconds = Math.max(0, deltaSeconds || 0);
    remaining -= seconds;
    if (remaining <= 0) {
      clear();
      return;
    }
    // Runs before a new cycle can open below, so a fresh morph is not charged with time from
    // before it began.
    advanceMorph(seconds);
    sinceCycle += seconds;
    visualTime += seconds;
    sinceVisual += seconds;
    if (sinceVisual >= VISUAL_UPDATE_SECONDS) {
      sinceVisual %= VISUAL_UPDATE_SECONDS;
      // Sways up to 1.3 degrees each way, once in about 2.6 seconds; 0.65 seconds in, the first
      // crest gives '1.300deg'.
      sway(`${(Math.sin(2.4 * visualTime) * SKEW_DEGREES).toFixed(3)}deg`);
    }
    if (sinceCycle >= CYCLE_SECONDS) {
      // Keeps the remainder, so cycles do not drift: 3.02 seconds carry 0.02 over.
      sinceCycle %= CYCLE_SECONDS;
      startCycle();
    }
  }

  return Object.freeze({
    start,
    tick,
    clear,
    restore(seconds: number) {
      clear();
      if (seconds > 0) start(seconds, true);
    },
    get active() {
      return active;
    },
    get secondsRemaining() {
      return Math.max(0, remaining);
    },
  });
}
