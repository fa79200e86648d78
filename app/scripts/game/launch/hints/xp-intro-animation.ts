/*
 * Plays a list of links in an endless loop and moves their points into an experience bar. For each
 * step the preview draws the link. Its onMatch sends a label flying from the match to the bar, the
 * landing adds the points, and its onComplete begins the next step. The current run is shared by
 * all these callbacks, and each checks that it is still the current one before going on. Starting
 * ends the previous run first, so at most one is active.
 */
import type { MissionLinkSize } from '../../outcome/types';
import type { MissionPreviewAnimation } from './mission-preview-animation';
import type { PreviewPoint } from './mission-preview-types';

/** One link of the demonstration. */
export interface XPIntroStep {
  blockId: string;
  linkSize: MissionLinkSize;
  label: string;
  /** What the link earns. */
  points: number;
}

export interface XPIntroAnimationDeps {
  document: Document;
  getPreview(): MissionPreviewAnimation;
  getSteps(): readonly XPIntroStep[];
  /** What fills the bar. */
  getMaxXp(): number;
  /** The dialog is open and not on its way out. */
  isOverlayActive(): boolean;
}

/** Shows in the dialog about experience how ever larger links fill the bar, again and again. */
export interface XPIntroAnimation {
  start(card: HTMLElement): void;
  stop(): void;
}

const STEP_PAUSE_SECONDS = 1;
/** Time to look at the bar before it empties. */
const LAST_PAUSE_SECONDS = 1.6;

const FLIGHT_TIMING = { duration: 760, easing: 'cubic-bezier(.4,0,.2,1)' };
const FILL_TIMING = { duration: 420, easing: 'cubic-bezier(.2,.6,.3,1)' };
const GLOW_TIMING = { duration: 600 };

/**
 * State of one start. The object itself serves as the mark of the run, so a new start needs a new
 * object.
 */
interface Run {
  card: HTMLElement;
  animations: Set<Animation>;
  total: number;
}

export function createXPIntroAnimation(deps: XPIntroAnimationDeps): XPIntroAnimation {
  let running: Run | null = null;

  function play(run: Run, scene: HTMLElement, canvas: HTMLCanvasElement): void {
    const { card } = run;
    // The card must already hold the content of the dialog, as a missing element is not caught
    // here.
    const find = (className: string) => card.querySelector<HTMLElement>(`.${className}`)!;
    const bar = find('xp-bar-wrap');
    const fill = find('xp-bar-fill');
    const steps = deps.getSteps();
    const maxXp = deps.getMaxXp();
    // Comparing the object, not just testing for a run, also silences late callbacks of an earlier
    // run after a restart.
    const isLive = () => running === run && deps.isOverlayActive();
    // With 1500 as the maximum, a total of 750 gives 50%, and 1550 is held at 100%.
    const share = () => `${Math.min(100, (run.total / maxXp) * 100)}%`;

    /** The element shows its own style again at the end. */
    function animate(
      element: HTMLElement,
      frames: Keyframe[],
      timing: KeyframeAnimationOptions,
      onEnd?: () => void,
    ): void {
      const animation = element.animate(frames, timing);
      run.animations.add(animation);
      animation.onfinish = () => {
        run.animations.delete(animation);
        // Drops the effect, so that the width or glow set in the element's style counts again.
        animation.cancel();
        if (isLive()) onEnd?.();
      };
    }

    function showTotal(total: number): void {
      run.total = total;
      fill.style.width = share();
      find('xp-intro-value').textContent = `${total} / ${maxXp}`;
      bar.setAttribute('aria-valuenow', String(total));
    }

    function earn(points: number, index: number): void {
      // Has to be read before showTotal changes the total. The first 50 of 1500 points move the
      // bar from 0% to about 3.3%.
      const before = share();
      showTotal(run.total + points);
      animate(fill, [{ width: before }, { width: share() }], FILL_TIMING);
      // Later steps glow wider: 12px for the first, 21px for the second, 30px for the third.
      const glow = `0 0 ${12 + 9 * index}px rgba(255,140,66,.8)`;
      animate(bar, [{ boxShadow: glow }, { boxShadow: '0 0 0 1px rgba(255,140,66,.16)' }], GLOW_TIMING);
    }

    function flyGain({ x, y }: PreviewPoint, points: number, index: number): void {
      const label = deps.document.createElement('div');
      label.className = 'xp-intro-gain';
      label.setAttribute('aria-hidden', 'true');
      label.textContent = `+${points} XP`;
      label.style.left = `${x}px`;
      label.style.top = `${y}px`;
      scene.append(label);
      const dx = scene.clientWidth / 2 - x;
      // Way from the match to the middle of the bar, negative when the bar is higher. Bar and
      // scene need the same offset parent for this. With a bar at 20 and 10 high, a scene at 60
      // and y at 100, it is 20 + 5 - 60 - 100 = -135.
      const dy = bar.offsetTop + bar.offsetHeight / 2 - scene.offsetTop - y;
      const lifted = { transform: `translate(-50%, -70%) scale(${1 + 0.12 * index})`, opacity: 1 };
      // The label pops up, stands still from about 167 to 380 of the 760 milliseconds so that it
      // can be read, then shrinks into the bar.
      const frames = [
        { offset: 0, transform: 'translate(-50%, -50%) scale(0.55)', opacity: 0 },
        { offset: 0.22, ...lifted },
        { offset: 0.5, ...lifted },
        {
          offset: 1,
          transform: `translate(calc(-50% + ${dx}px), calc(-50% + ${dy}px)) scale(0.6)`,
          opacity: 0,
        },
      ];
      animate(label, frames, FLIGHT_TIMING, () => {
        label.remove();
        earn(points, index);
      });
    }

    function playStep(index: number): void {
      // There must be at least one step, since an empty list would throw here.
      const { blockId, linkSize, label, points } = steps[index]!;
      // Each round begins with an empty bar. Within a round the total grows from step to step.
      if (index === 0) showTotal(0);
      find('xp-intro-step-name').textContent = label;
      find('xp-intro-step-count').textContent = `${index + 1} / ${steps.length}`;
      card.dataset.xpIntroStep = String(index);
      deps.getPreview().render(canvas, {
        type: 'block',
        blockId,
        linkSize,
        pauseSeconds: index === steps.length - 1 ? LAST_PAUSE_SECONDS : STEP_PAUSE_SECONDS,
        onMatch(point) {
          if (isLive()) flyGain(point, points, index);
        },
        onComplete() {
          // With two steps, index 1 leads to (1 + 1) % 2 = 0 and so back to the first.
          if (isLive()) playStep((index + 1) % steps.length);
        },
      });
    }

    // One canvas pixel per CSS pixel of the scene, because flyGain uses the match point
    // unconverted as the label's position.
    canvas.width = scene.clientWidth;
    canvas.height = scene.clientHeight;
    playStep(0);
  }

  function stop(): void {
    if (!running) return;
    const { card, animations } = running;
    // Cleared before anything is cancelled, so a callback that still arrives finds its run no
    // longer live.
    running = null;
    deps.getPreview().stop();
    for (const animation of animations) animation.cancel();
    // Cancelling does not call onfinish, which would otherwise have removed the labels.
    for (const label of card.querySelectorAll('.xp-intro-gain')) label.remove();
  }

  return {
    start(card) {
      stop();
      const canvas = card.querySelector<HTMLCanvasElement>('.xp-intro-canvas');
      const scene = card.querySelector<HTMLElement>('.xp-intro-scene');
      if (!canvas || !scene || !deps.isOverlayActive()) return;
      // Set before play, because isLive compares the run with this variable.
      running = { card, animations: new Set(), total: 0 };
      play(running, scene, canvas);
    },
    stop,
  };
}
