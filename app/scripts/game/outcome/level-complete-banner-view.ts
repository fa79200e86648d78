import { fillText } from '../../i18n/fill-text';

type Translate = (key: string) => string;

/** Whether the player waits for the others, and in a campaign race only for the server. */
export type LevelCompleteWait = boolean | 'race';

export interface LevelCompleteView {
  banner: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

interface MountedView {
  overlay: HTMLElement;
  banner: HTMLElement;
  unbindPointer: (() => void) | null;
}

const mounted = new WeakMap<Document, MountedView>();

/** The banner hears of a press before whatever lies under it. */
const AHEAD_OF_ALL = { capture: true };

const CONFETTI_COUNT = 48;
/** Turns every next piece away from all before it. */
const GOLDEN_ANGLE = 2.399963;

/** Where each piece of confetti flies. The same ones every time: nobody can tell. */
const CONFETTI = Array.from({ length: CONFETTI_COUNT }, (_, piece) => {
  const angle = piece * GOLDEN_ANGLE;
  const reach = 0.55 + ((piece * 37) % 45) / 100;
  const x = Math.round(Math.cos(angle) * reach * 640);
  const y = Math.round(Math.sin(angle) * reach * 400 - 130);
  return `<i style="--x:${x}px;--y:${y}px;--turn:${(piece * 137) % 360}deg"></i>`;
}).join('');

const MARKUP = `
<div id="bonus-rows-overlay" aria-hidden="true"></div>
<div id="level-complete-banner" role="status" aria-live="polite">
  <div class="lc-rays" aria-hidden="true"></div>
  <div class="lc-confetti" aria-hidden="true">${CONFETTI}</div>
  <div class="lc-panel">
    <img id="lc-bg-img" src="assets/levels/campaign/forest/level_completed.png" alt="" draggable="false">
    <div class="lc-content">
      <div class="level-complete-title" data-i18n="lc.title">Level complete</div>
      <div class="lc-bonuses">
        <div id="lc-bonus-time" class="level-complete-bonus" hidden>
          <span class="lc-bonus-label" data-i18n="lc.bonusTime">TIME BONUS</span>
          <span id="lc-bonus-time-count" class="lc-bonus-count">0</span>
          <span id="lc-bonus-time-xp" class="lc-bonus-xp" hidden></span>
        </div>
        <div id="lc-bonuses-sep" class="lc-bonuses-sep" aria-hidden="true" hidden></div>
        <div id="lc-bonus-rows" class="level-complete-bonus" hidden>
          <span class="lc-bonus-label" data-i18n="lc.bonusLines">LINES BONUS</span>
          <span id="lc-bonus-rows-count" class="lc-bonus-count">0</span>
          <span class="lc-bonus-xp" aria-hidden="true" hidden>+0 XP</span>
        </div>
      </div>
      <div id="level-complete-hint" class="level-complete-hint" data-i18n="lc.hint" hidden></div>
      <div id="level-complete-gamepad-hint" class="level-complete-hint" hidden>
        <span class="gamepad-hint" data-i18n-html="classicUnlock.continueGamepad"></span>
      </div>
    </div>
  </div>
</div>`;

/** The hint that speaks of keys. In its place a controller's player reads which button it is. */
const PRESS_KEY = 'lc.hint';

/** Parts of the banner that only the tally brings up. */
const TALLY_PARTS = ['lc-bonus-time', 'lc-bonus-rows', 'lc-bonuses-sep', 'lc-bonus-time-xp'];

export function mountLevelCompleteView(document: Document): LevelCompleteView {
  const present = mounted.get(document);
  if (present?.banner.isConnected) return { banner: present.banner, fresh: false };
  // What is left of a stage that went away goes with its listener.
  releaseLevelCompleteView(document);
  const holder = document.createElement('div');
  holder.innerHTML = MARKUP;
  const [overlay, banner] = [...holder.children] as [HTMLElement, HTMLElement];
  const art = banner.querySelector('#lc-bg-img')!;
  // Without art the style sheet draws the panel.
  art.addEventListener('load', () => banner.classList.add('has-art'));
  art.addEventListener('error', () => banner.classList.remove('has-art'));
  document.getElementById('stage')?.append(overlay, banner);
  mounted.set(document, { overlay, banner, unbindPointer: null });
  return { banner, fresh: true };
}

function writeHint(document: Document, key: string, text: string, visible: boolean): void {
  const hint = document.getElementById('level-complete-hint');
  const buttonHint = document.getElementById('level-complete-gamepad-hint');
  if (!hint || !buttonHint) return;
  buttonHint.hidden = !visible || key !== PRESS_KEY;
  hint.setAttribute('data-i18n', key);
  hint.textContent = text;
  hint.hidden = !visible;
}

function hintKey(wait: LevelCompleteWait): string {
  if (wait === 'race') return 'lc.versusAdvancing';
  return wait ? 'lc.versusWaiting' : PRESS_KEY;
}

export const setLevelCompleteHint = (
  document: Document,
  translate: Translate,
  waiting: LevelCompleteWait,
  visible: boolean,
): void => writeHint(document, hintKey(waiting), translate(hintKey(waiting)), visible);

/** Counts down to the level that all players begin together. */
export function renderVersusLevelCountdown(document: Document, translate: Translate, seconds: number): void {
  const key = 'lc.versusStarting';
  writeHint(document, key, fillText(translate(key), { n: seconds }), true);
}

/** Shows the banner as it looks before anything is counted. */
export function presentLevelCompleteView(
  document: Document,
  { imageSrc, waiting, translate }: { imageSrc: string; waiting: LevelCompleteWait; translate: Translate },
): LevelCompleteView {
  const view = mountLevelCompleteView(document);
  const { banner } = view;
  document.getElementById('lc-bg-img')?.setAttribute('src', imageSrc);
  setLevelCompleteHint(document, translate, waiting, false);
  for (const id of TALLY_PARTS) {
    const part = document.getElementById(id);
    if (part) part.hidden = true;
  }
  for (const [id, text] of [
    ['lc-bonus-time-count', '0'],
    ['lc-bonus-rows-count', '0'],
    ['lc-bonus-time-xp', ''],
    ['bonus-rows-overlay', ''],
  ] as const) {
    const part = document.getElementById(id);
    if (part) part.textContent = text;
  }
  banner.classList.remove('show');
  void banner.offsetWidth;
  banner.classList.add('show');
  return view;
}

export const isLevelCompleteBannerVisible = (document: Pick<Document, 'getElementById'>): boolean =>
  Boolean(document.getElementById('level-complete-banner')?.classList.contains('show'));

/** Every press on the page goes to the banner first, while it stands. */
export function bindLevelCompletePointerInput(
  document: Document,
  handler: (event: PointerEvent) => void,
): void {
  const view = mounted.get(document);
  const window = document.defaultView;
  if (!view || !window) return;
  view.unbindPointer?.();
  window.addEventListener('pointerdown', handler, AHEAD_OF_ALL);
  view.unbindPointer = () => window.removeEventListener('pointerdown', handler, AHEAD_OF_ALL);
}

export function releaseLevelCompleteView(document: Document): void {
  const view = mounted.get(document);
  if (!view) return;
  view.unbindPointer?.();
  view.overlay.textContent = '';
  view.overlay.remove();
  // Lets go of a large picture at once.
  view.banner.querySelector('#lc-bg-img')?.removeAttribute('src');
  view.banner.remove();
  mounted.delete(document);
}
