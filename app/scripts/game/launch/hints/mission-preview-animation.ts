/*
 * Chooses the scene for a mission and plays its phases one after the other on a canvas. `render`
 * picks the blocks and hands over to one of the `start…` methods, which pass a phase builder to
 * `play`. There a frame loop adds up the seconds, draws the current phase and moves on when its
 * time is over. After the last phase it calls `onComplete` if there is one, and otherwise begins
 * again. `running` is shared by all of them and tells a loop whether it is still the current one.
 */
import type { BlockDef } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import {
  airPhases,
  comboPhases,
  type PreviewPhase,
  pairPhases,
  quartetPhases,
  trioPhases,
} from './mission-preview-scenes';
import { createPreviewStage, type PreviewStage, type PreviewStageDeps } from './mission-preview-stage';
import type { ComboPreviewOptions, LinkPreviewOptions, MissionPreviewState } from './mission-preview-types';

export interface MissionPreviewDeps extends PreviewStageDeps {
  BLOCK_DEFS: readonly BlockDef[];
  MATCH_BREAK_DURATION_MS: number;
  NORMAL_BLOCK_COUNT: number;
  configuredStandardTypes(count: number): readonly BlockType[];
  _missionComboTargetLabel(size: number): string;
  _missionTeamComboTargetLabel(size: number): string;
}

/**
 * Plays on a canvas what a mission asks for. One animation at a time: each start ends the one before. Size the
 * canvas first.
 */
export interface MissionPreviewAnimation {
  /** So many standard blocks in the order in which levels introduce them. */
  demoBlocks(count: number): BlockDef[];
  render(canvas: HTMLCanvasElement | null | undefined, state?: MissionPreviewState): void;
  startFall(canvas: HTMLCanvasElement, def: BlockDef, options?: LinkPreviewOptions): void;
  startAir(canvas: HTMLCanvasElement, def: BlockDef): void;
  startDouble(canvas: HTMLCanvasElement, def: BlockDef, other: BlockDef, options?: LinkPreviewOptions): void;
  startTriple(
    canvas: HTMLCanvasElement,
    def: BlockDef,
    otherLeft: BlockDef,
    otherRight: BlockDef,
    options?: LinkPreviewOptions,
  ): void;
  startCombo(
    canvas: HTMLCanvasElement,
    second: BlockDef,
    first: BlockDef,
    other: BlockDef,
    options?: ComboPreviewOptions,
  ): void;
  /** The last picture stays. */
  stop(): void;
}

/** On faster screens too, about 60 pictures a second are enough. */
const MIN_STEP_MS = 14;
/**
 * After a long pause, such as in a hidden tab, the animation goes on where it was: a gap of 2
 * seconds counts as 0.05.
 */
const MAX_STEP_SECONDS = 0.05;

export function createMissionPreviewAnimation(deps: MissionPreviewDeps): MissionPreviewAnimation {
  const { BLOCK_DEFS } = deps;
  const breakSeconds = deps.MATCH_BREAK_DURATION_MS / 1000;
  // A new object for each start, so a step can tell by identity whether its own animation is still
  // running.
  let running: { page: Window; frame: number } | null = null;

  function stop(): void {
    running?.page.cancelAnimationFrame(running.frame);
    running = null;
  }

  function play(
    canvas: HTMLCanvasElement,
    defs: readonly BlockDef[],
    createPhases: (stage: PreviewStage) => readonly PreviewPhase[],
    onComplete?: () => void,
  ): void {
    stop();
    // The canvas may lie in another page than the game that it explains.
    const page = canvas.ownerDocument.defaultView;
    // The old animation has ended by now, even if this canvas gives no stage and nothing new
    // begins.
    const stage = createPreviewStage(canvas, defs, deps);
    if (!page || !stage) return;
    const phases = createPhases(stage);
    let index = 0;
    let seconds = 0;
    let lastMs: number | null = null;
    const run = { page, frame: page.requestAnimationFrame(step) };
    running = run;

    function next(): void {
      run.frame = run.page.requestAnimationFrame(step);
    }

    function step(nowMs: number): void {
      // `lastMs` stays as it is, so the skipped time isn't lost. At 120 Hz a frame after 8.3 ms is
      // skipped and the next, after 16.7 ms, is drawn.
      if (lastMs !== null && nowMs - lastMs < MIN_STEP_MS) {
        next();
        return;
      }
      seconds += lastMs === null ? 0 : Math.min(MAX_STEP_SECONDS, (nowMs - lastMs) / 1000);
      lastMs = nowMs;
      // Keeps the phase that has ended, because `index` moves on before its `onEnd` is called.
      const ended = seconds >= phases[index]!.seconds ? phases[index] : null;
      const isOver = ended !== null && index === phases.length - 1;
      if (ended) {
        seconds = 0;
        if (!isOver) index += 1;
      }
      stage!.context.clearRect(0, 0, stage!.width, stage!.height);
      phases[index]!.draw(seconds);

      // Called after drawing, so that whatever the callback does to the canvas isn't cleared by
      // this step.
      ended?.onEnd?.();
      // The callback may have stopped this animation or started another.
      if (running !== run) return;
      if (isOver && onComplete) {
        // Cleared first, and no frame is requested, so the callback finds the animation ended and
        // may start the next one.
        running = null;
        onComplete();
        return;
      }
      if (isOver) {
        index = 0;
        // The first frame of the new round then adds no time, as at the very start.
        lastMs = null;
      }
      next();
    }
  }

  function demoBlocks(count: number): BlockDef[] {
    const standard = deps.configuredStandardTypes(deps.NORMAL_BLOCK_COUNT).map((type) => BLOCK_DEFS[type]!);
    // Starts over when there are fewer standard types than asked for: of two types, three blocks
    // are first, second, first. At least one type must be configured.
    return Array.from({ length: count }, (_, index) => standard[index % standard.length]!);
  }

  const animation: MissionPreviewAnimation = {
    demoBlocks,
    stop,

    startFall(canvas, def, options = {}) {
      play(canvas, [def], (stage) => pairPhases(stage, def, breakSeconds, options), options.onComplete);
    },
    startAir(canvas, def) {
      // Takes no options, so an air link has no callbacks and repeats until it is stopped.
      play(canvas, [def], (stage) => airPhases(stage, def, breakSeconds));
    },
    startDouble(canvas, def, other, options = {}) {
      const phases = (stage: PreviewStage) => trioPhases(stage, def, other, breakSeconds, options);
      play(canvas, [def, other], phases, options.onComplete);
    },
    startTriple(canvas, def, left, right, options = {}) {
      const phases = (stage: PreviewStage) => quartetPhases(stage, def, left, right, breakSeconds, options);
      play(canvas, [def, left, right], phases, options.onComplete);
    },
    startCombo(canvas, second, first, other, { comboSize = 2, teamCombo, showComboText } = {}) {
      const isTeam = teamCombo === true;
      // The label function is called without its object, so neither of the two may rely on `this`.
      const labelOf = isTeam ? deps._missionTeamComboTargetLabel : deps._missionComboTargetLabel;
      // The default covers only a missing size; `|| 2` covers 0 too. An empty label stands for no
      // text.
      const label = showComboText === false ? '' : labelOf(comboSize || 2);
      // No `onComplete` is passed on, so a combo repeats until `stop` or another start.
      play(canvas, [first, second, other], (stage) =>
        comboPhases(stage, { first, second, other, isTeam, label }),
      );
    },

    render(canvas, state = {}) {
      // Returns before `stop`: without a canvas, an animation that is already playing goes on.
      if (!canvas) return;
      stop();
      const [a, b, c] = demoBlocks(3) as [BlockDef, BlockDef, BlockDef];
      if (state.type === 'combo') {
        animation.startCombo(canvas, a, b, c, state);
        return;
      }
      const named = state.type === 'block' && BLOCK_DEFS.find(({ id }) => id === state.blockId);
      // An unknown block id falls back to the first standard block.
      const shown = named || a;
      // Neighbours must differ from the linked block. With diamond, cross and circle as the demo
      // blocks, a diamond gets cross and circle, while a skull, which isn't among them, gets
      // diamond and cross.
      const [second, third] = [a, b, c].filter((def) => def !== shown) as [BlockDef, BlockDef];
      if (state.linkSize === 'air') animation.startAir(canvas, shown);
      else if (state.linkSize === 'double') animation.startDouble(canvas, shown, second, state);
      else if (state.linkSize === 'triple') animation.startTriple(canvas, shown, second, third, state);
      else animation.startFall(canvas, shown, state);
    },
  };
  return animation;
}
