/*
 * Tells a story scene line by line: a timer types the letters, while keys, clicks or controller
 * buttons complete a line, open the next or end the scene. show always closes what was open, then
 * sets up the state that all the inner functions share. A scene ends either directly or, when it
 * asks for a flight, after its portrait has flown to the boss's place. Both ways meet in finish,
 * which cleans up before it calls back, whereas cancel cleans up without calling back.
 */
import { playInfernoLetterTick } from '../../audio/cues/contextual-cues';
import { markAnswer } from '../../runtime/gameplay-keys';
import type { EdgeRect } from '../../runtime/logical-viewport';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { BOSS_FRAME_SECONDS, bossFrameArt, bossFrameCount } from '../boss-frames';
import { freshButton } from './fresh-button';
import { mountStoryBox, type StoryBox } from './story-box';
import type { InfernoIntroDialogue, InfernoStoryScene, InfernoStoryViewDeps } from './story-view-types';

/**
 * The six lines of the opening speech, used when a scene brings none.
 */
const LINE_KEYS = [1, 2, 3, 4, 5, 6].map((line) => `inferno.intro.${line}`);

const TYPING_STEP_MS = 38;
/** A tab that slept doesn't make the portrait race. */
const MAX_STEP_MS = 100;
const PORTRAIT_FRAME_MS = BOSS_FRAME_SECONDS * 1000;

const FLIGHT_MS = 1450;
/**
 * Longer than the flight itself, so it decides only when the animation's finish event fails to
 * come.
 */
const FLIGHT_LIMIT_MS = 1600;
/**
 * How far along the way the portrait is at half time, as a fraction.
 */
const FLIGHT_MIDDLE = 0.53;
const FLIGHT_ARC_PX = 70;
/** The blur of the boss when he is far. */
const LANDING_BLUR = 'blur(4px)';

const BOSS_PARTS = ['.inferno-demon', '.inferno-demon-gem'];
const HEALTH_BAR = '.inferno-health';

type Scene = Required<InfernoStoryScene>;
type Box = Pick<EdgeRect, 'left' | 'top' | 'width' | 'height'>;

/** Fills in what a scene leaves open: the boss's opening speech hides and flies, every other scene just talks. */
function resolveStoryScene(scene: InfernoStoryScene = {}): Scene {
  // Leaving out the lines is what marks the opening; the three settings that depend on it can
  // still be overridden by the scene, which is spread last.
  const isOpening = !scene.lines;
  return {
    lines: LINE_KEYS,
    title: 'inferno.intro.name',
    portrait: 'demon',
    flight: isOpening,
    hideBoss: isOpening,
    hideHealth: isOpening,
    finale: false,
    ...scene,
  };
}

/** From the portrait's place over an arc to the boss's. */
function flightPath(from: Box, to: Box): Keyframe[] {
  // From 100 to 300 the middle is 100 + 200 * 0.53 = 206px.
  const between = (side: keyof Box): string => `${from[side] + (to[side] - from[side]) * FLIGHT_MIDDLE}px`;
  const at = ({ left, top, width, height }: Box) => ({
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
  });
  // The middle frame lies 70 px above the higher of the two places: tops of 500 and 120 give 50px,
  // which bends the path into an arc.
  return [
    { ...at(from), filter: 'blur(0px)', objectPosition: '50% 100%' },
    {
      left: between('left'),
      top: `${Math.min(from.top, to.top) - FLIGHT_ARC_PX}px`,
      width: between('width'),
      height: between('height'),
      offset: 0.5,
    },
    { ...at(to), filter: LANDING_BLUR, objectPosition: '50% 50%' },
  ];
}

/** The story of the boss, told line by line in a box under the board. */
export function createInfernoIntroDialogue(deps: InfernoStoryViewDeps): InfernoIntroDialogue {
  const { document, window, rectToBodyRect } = deps;
  let box: StoryBox | null = null;
  /** The portrait and its gem, on their way to the boss's place. */
  let flying: HTMLElement[] = [];
  let animations: Animation[] = [];
  let flightTimer: TimerHandle | undefined;
  let typingTimer: TimerHandle | undefined;
  let hidden: HTMLElement[] = [];
  let complete: (() => void) | null = null;
  let scene = resolveStoryScene();
  /** Each line by its characters. */
  let lines: string[][] = [];
  let line = 0;
  let letter = 0;
  let portrait: HTMLImageElement | null = null;
  let portraitFrame = 0;
  let portraitMs = 0;
  let steppedAt = 0;
  let focusedBefore: HTMLElement | null = null;

  // During the flight the box is already gone, but the dialogue still counts as open and keeps
  // input to itself.
  const isOpen = (): boolean => box !== null || flying.length > 0;
  // A line that doesn't exist has length 0 and so counts as typed.
  const isTyped = (): boolean => letter >= (lines[line]?.length ?? 0);
  const isRead = (): boolean => isTyped() && line >= lines.length - 1;

  const setPrompt = (isGamepad: boolean): void => {
    const key = isGamepad ? 'inferno.intro.continueGamepad' : 'inferno.intro.continueKeyboard';
    if (box) box.prompt.textContent = deps.translate(key);
  };

  function showLetters(): void {
    if (!box) return;
    const letters = lines[line] ?? [];
    box.text.textContent = letters.slice(0, letter).join('');
    // Keeps its place, so that no word jumps to the next row while it is typed.
    box.text.dataset.rest = letters.slice(letter).join('');
    box.prompt.hidden = !isTyped();
  }

  // Advances at most one frame per step. The frame's length is subtracted instead of resetting to
  // 0, so the remainder carries over and the pace stays even.
  function animatePortrait(): void {
    const now = window.performance.now();
    portraitMs += Math.min(MAX_STEP_MS, now - steppedAt);
    steppedAt = now;
    if (scene.portrait !== 'demon' || portraitMs < PORTRAIT_FRAME_MS) return;
    portraitMs -= PORTRAIT_FRAME_MS;
    portraitFrame = (portraitFrame + 1) % bossFrameCount('idle');
    if (portrait) portrait.src = bossFrameArt('idle', portraitFrame);
  }

  // The interval runs until close, not just until the line is typed, because it also moves the
  // portrait, even in flight.
  function typingStep(): void {
    if (!isOpen()) return;
    animatePortrait();
    if (!box || isTyped()) return;
    // isTyped was false, so both the line and the letter exist here.
    const next = lines[line]![letter]!;
    letter++;
    showLetters();
    playInfernoLetterTick(deps.getAudioCtx, deps.getFxGain, next, letter);
  }

  function takeKey(event: KeyboardEvent): void {
    if (!isOpen()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // A held key is swallowed but doesn't advance, or it would rush through the lines.
    if (event.repeat) return;
    // After his flight there is a countdown, through which nobody holds a key by chance.
    if (isRead() && !scene.flight) markAnswer(event);
    // Comes before advance, which may remove the box and its prompt.
    setPrompt(false);
    advance();
  }

  // Undoes everything a scene has changed on the page and drops its callback uncalled. Harmless
  // when nothing is open, so show and cancel can call it at any time.
  function close(): void {
    if (!isOpen()) return;
    window.clearInterval(typingTimer);
    window.clearTimeout(flightTimer);
    for (const animation of animations) {
      // Detached first, so that a finish event already on its way can't complete a later scene.
      animation.onfinish = null;
      animation.cancel();
    }
    for (const element of flying) element.remove();
    for (const element of hidden) element.style.visibility = '';
    window.removeEventListener('keydown', takeKey, { capture: true });
    box?.overlay.remove();
    // Focus goes back only to an element that is still in the document.
    if (focusedBefore?.isConnected) focusedBefore.focus({ preventScroll: true });
    box = null;
    portrait = null;
    focusedBefore = null;
    complete = null;
    animations = [];
    flying = [];
    hidden = [];
    lines = [];
  }

  function finish(): void {
    // close clears the callback, so it is kept here. It runs last, which lets it show the next
    // scene without having that one closed again.
    const goOn = complete;
    close();
    goOn?.();
  }

  function fly(): void {
    const { portrait: picture, gem, overlay } = box!;
    const boss = document.querySelector<HTMLElement>('.inferno-demon');
    const bossGem = document.querySelector<HTMLElement>('.inferno-demon-gem');
    const rectOf = (element: HTMLElement): Box => rectToBodyRect(element.getBoundingClientRect());
    // With no portrait, no animation support or no boss on the page, the scene completes without a
    // flight.
    if (!picture?.animate || !boss?.isConnected) {
      finish();
      return;
    }

    // Measured before launch moves the picture out of its card. The gem starts from this same
    // rectangle.
    const from = rectOf(picture);
    const timing: KeyframeAnimationOptions = { duration: FLIGHT_MS, easing: 'ease-in-out', fill: 'forwards' };
    function launch(element: HTMLElement, name: string, target: HTMLElement): void {
      element.className = name;
      flying.push(element);
      document.body.append(element);
      animations.push(element.animate(flightPath(from, rectOf(target)), timing));
    }
    launch(picture, 'inferno-intro-flight', boss);
    // close emptied the list, so the first entry is the picture's flight, and that one alone ends
    // the scene.
    animations[0]!.onfinish = finish;
    if (gem) {
      launch(gem, 'inferno-intro-flight-gem', bossGem?.isConnected ? bossGem : boss);
      const core = gem.firstElementChild?.animate([{ top: '35%' }, { top: '23%' }], timing);
      if (core) animations.push(core);
    }
    // Picture and gem now hang on the body and outlive the overlay. With box null, advance does
    // nothing while they fly.
    overlay.remove();
    box = null;
    flightTimer = window.setTimeout(finish, FLIGHT_LIMIT_MS);
  }

  // Completes a half-typed line, else opens the next one, else ends the scene. Answers false only
  // when there is no box to act on.
  function advance(): boolean {
    if (!box) return false;
    if (!isTyped()) letter = lines[line]!.length;
    else if (line < lines.length - 1) {
      line++;
      letter = 0;
    } else {
      if (scene.flight) fly();
      else finish();
      return true;
    }
    showLetters();
    return true;
  }

  function hideBoss(): void {
    const names = [...(scene.hideBoss ? BOSS_PARTS : []), ...(scene.hideHealth ? [HEALTH_BAR] : [])];
    // Elements that aren't on the page are skipped. The rest are remembered so that close can show
    // them again.
    hidden = names.flatMap((name) => document.querySelector<HTMLElement>(name) ?? []);
    for (const element of hidden) element.style.visibility = 'hidden';
  }

  return {
    show(onComplete, options) {
      // Has to come first: it restores what the previous scene hid and would clear the callback
      // and lines set below.
      close();
      complete = onComplete;
      scene = resolveStoryScene(options);
      // Spreading splits each text by code point, so a letter step never cuts a surrogate pair.
      lines = scene.lines.map((key) => [...deps.translate(key)]);
      line = 0;
      letter = 0;
      portraitFrame = 0;
      portraitMs = 0;
      hideBoss();
      // Recorded before the overlay takes the focus, or close would have nothing to return to.
      focusedBefore = document.activeElement as HTMLElement | null;
      box = mountStoryBox(document, {
        title: deps.translate(scene.title),
        portrait: scene.portrait,
        isFinale: scene.finale,
        onClick: advance,
      });
      portrait = box.portrait;
      setPrompt(deps.isGamepadMode());
      showLetters();
      box.overlay.focus({ preventScroll: true });
      window.addEventListener('keydown', takeKey, { capture: true });
      // Starts the portrait's clock now, so the first step doesn't count time from before the
      // scene.
      steppedAt = window.performance.now();
      typingTimer = window.setInterval(typingStep, TYPING_STEP_MS);
    },

    cancel: close,
    advance,

    // Any fresh button advances by one step. True means the controller is taken, also during the
    // flight, when advancing has no effect.
    handleGamepad(pad, buttonEdge) {
      if (!isOpen()) return false;
      setPrompt(true);
      if (freshButton(pad, buttonEdge) !== undefined) advance();
      return true;
    },

    get active() {
      return isOpen();
    },
  };
}
