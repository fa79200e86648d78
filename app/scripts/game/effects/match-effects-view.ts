/*
 * Shows two short effects as page elements over the stage: an image for a bomb blast and an SVG
 * line drawing for a secret match. Showing one appends its element, adds it to a live list, places
 * it and starts a timer; the timer and the clear methods all end in the same finish function.
 * Effects remember board positions and not pixels, so layout can project them again after the
 * stage has changed size. Without a stage nothing is created and the show methods return null.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { GridPosition, ScenePoint, SecretMatch } from '../board/types';
import type { StagePoint } from '../render/stage-projection';

export const BOMB_BLAST_FX_DURATION_MS = 500;
/** A little longer than its animation. */
export const SECRET_MATCH_TRACE_DURATION_MS = 820;

export interface MatchEffectsViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  /** Null while no board is shown. */
  getStage(): HTMLElement | null | undefined;
  cellPos(row: number, col: number): ScenePoint;
  stagePointFromWorld(x: number, y: number): StagePoint;
  now(): number;
  bombDurationMs?: number;
  secretDurationMs?: number;
}

/**
 * The part that both effects share and that finish needs. The timer is optional because it is set
 * after the effect has been listed and placed.
 */
interface StageEffect<Shown extends Element> {
  readonly element: Shown;
  done: boolean;
  timer?: TimerHandle;
}

/**
 * Holds the place in scene coordinates, from which layoutBomb works out the pixels anew.
 */
export interface BombBlastFx extends StageEffect<HTMLImageElement> {
  /** The bomb's place on the board. */
  readonly x: number;
  readonly y: number;
  /** When it ends, by the page's clock: earthquakes wait for it. */
  readonly endAt: number;
}

export interface SecretTrace extends StageEffect<SVGSVGElement> {
  readonly match: SecretMatch;
}

/** What bursts and glows over the stage when a wave matches something great. */
export interface MatchEffectsView {
  /** What runs at the moment, the oldest first. */
  readonly bombs: BombBlastFx[];
  readonly secretTraces: SecretTrace[];
  /** The blast of a bomb triple. Null without a stage, as below. */
  showBomb(row: number, col: number): BombBlastFx | null;
  layoutBomb(bomb: BombBlastFx): void;
  finishBomb(bomb: BombBlastFx): void;
  /** Draws the diamond of a secret match. */
  showSecret(match: SecretMatch): SecretTrace | null;
  layoutSecret(trace: SecretTrace): void;
  finishSecret(trace: SecretTrace): void;
  clearBombs(): void;
  clearSecrets(): void;
  /** Places everything anew. */
  layout(): void;
}

/**
 * SVG elements must be created in this namespace; plain createElement would make unknown HTML
 * elements that draw nothing.
 */
const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
/**
 * SVG paints in document order, so the core lies on top of the glow.
 */
const TRACE_PATHS = ['glow', 'core'] as const;

/** How many cells wide a blast has grown when it begins to fade, and when that is. */
const BLAST_CELLS = 4;
const BLAST_FADE_START = 0.65;

const at = ({ x, y }: StagePoint): string => `${x} ${y}`;

export function createMatchEffectsView(deps: MatchEffectsViewDeps): MatchEffectsView {
  const { document, stagePointFromWorld } = deps;
  const { bombDurationMs = BOMB_BLAST_FX_DURATION_MS } = deps;
  const { secretDurationMs = SECRET_MATCH_TRACE_DURATION_MS } = deps;
  // These arrays are handed out as they are, so they must be changed in place and not replaced.
  const bombs: BombBlastFx[] = [];
  const secretTraces: SecretTrace[] = [];

  // Ends an effect once, whether its timer or a caller comes first. The done flag makes a second
  // call harmless; without it indexOf would give -1 and splice would cut off the newest running
  // effect.
  function finish<Effect extends StageEffect<Element>>(effect: Effect, running: Effect[]): void {
    if (effect.done) return;
    effect.done = true;
    deps.cancelTimeout(effect.timer);
    effect.element.remove();
    running.splice(running.indexOf(effect), 1);
  }

  const finishBomb = (bomb: BombBlastFx) => finish(bomb, bombs);
  const finishSecret = (trace: SecretTrace) => finish(trace, secretTraces);

  function layoutBomb({ element, x, y }: BombBlastFx): void {
    const center = stagePointFromWorld(x, y);
    // One cell in pixels, measured between two projected points one unit apart. The minimum of 1
    // keeps the division below finite when the stage has no size.
    const cell = Math.max(1, Math.abs(stagePointFromWorld(x + 1, y).x - center.x));
    const width = BLAST_CELLS * cell;
    // The blast starts one pixel wide. With cells of 40 pixels the width is 160, the start scale
    // 0.00625 and the final scale about 1.535, so it ends a little over six cells wide.
    const startScale = 1 / width;
    // It keeps growing at the same speed while it fades.
    const finalScale = startScale + (1 - startScale) / BLAST_FADE_START;
    element.style.left = `${center.x}px`;
    element.style.top = `${center.y}px`;
    element.style.setProperty('--bomb-blast-width', `${width}px`);
    element.style.setProperty('--bomb-blast-start-scale', `${startScale}`);
    element.style.setProperty('--bomb-blast-final-scale', `${finalScale}`);
  }

  function cellPoint({ row, col }: GridPosition): StagePoint {
    const { x, y } = deps.cellPos(row, col);
    return stagePointFromWorld(x, y);
  }

  function layoutSecret({ element, match }: SecretTrace): void {
    const stage = deps.getStage();
    if (!stage) return;
    const center = at(cellPoint(match.center));
    // The path relies on this order: neighbours in the ring are joined by an edge, and the last is
    // joined to the first. In the spokes, the lines to the right and bottom corners are drawn out
    // and back.
    const [top, right, bottom, left] = match.ring.map((cell) => at(cellPoint(cell)));
    // The diamond, then its spokes, without lifting the pen: dashes begin anew wherever a path is interrupted.
    const corners = [top, right, bottom, left, top, center, right, center, bottom, center, left];
    const path = `M ${corners.join(' L ')}`;
    for (const part of element.children) part.setAttribute('d', path);
    // The view box equals the stage in pixels, so projected points can be used unchanged. A width
    // or height of 0 would stop the SVG from being drawn.
    const width = Math.max(1, stage.clientWidth);
    const height = Math.max(1, stage.clientHeight);
    element.setAttribute('viewBox', `0 0 ${width} ${height}`);
  }

  function createTraceElement(): SVGSVGElement {
    const element = document.createElementNS(SVG_NAMESPACE, 'svg');
    element.setAttribute('class', 'secret-match-trace');
    element.setAttribute('aria-hidden', 'true');
    for (const name of TRACE_PATHS) {
      const path = document.createElementNS(SVG_NAMESPACE, 'path');
      path.setAttribute('class', `secret-match-trace-${name}`);
      // Makes dash lengths fractions of the whole path, so the same style fits a diamond of any
      // size.
      path.setAttribute('pathLength', '1');
      element.append(path);
    }
    return element;
  }

  return {
    bombs,
    secretTraces,
    showBomb(row, col) {
      const stage = deps.getStage();
      if (!stage) return null;
      const element = document.createElement('img');
      element.className = 'bomb-blast-fx';
      element.alt = '';
      element.draggable = false;
      element.src = 'assets/boom.png';
      const { x, y } = deps.cellPos(row, col);
      // The end time and the timer use the same duration, so whoever waits for endAt waits about
      // as long as the image stays.
      const bomb: BombBlastFx = { element, x, y, done: false, endAt: deps.now() + bombDurationMs };
      stage.append(element);
      bombs.push(bomb);
      layoutBomb(bomb);
      bomb.timer = deps.startTimeout(() => finishBomb(bomb), bombDurationMs);
      return bomb;
    },
    layoutBomb,
    finishBomb,
    showSecret(match) {
      const stage = deps.getStage();
      if (!stage) return null;
      const trace: SecretTrace = { element: createTraceElement(), match, done: false };
      stage.append(trace.element);
      secretTraces.push(trace);
      layoutSecret(trace);
      trace.timer = deps.startTimeout(() => finishSecret(trace), secretDurationMs);
      return trace;
    },
    layoutSecret,
    finishSecret,
    clearBombs() {
      // Iterates over a copy because finishing removes the entry from the list; on the list
      // itself, every second bomb would be skipped.
      for (const bomb of [...bombs]) finishBomb(bomb);
    },
    clearSecrets() {
      for (const trace of [...secretTraces]) finishSecret(trace);
    },
    layout() {
      bombs.forEach(layoutBomb);
      secretTraces.forEach(layoutSecret);
    },
  };
}
