/*
 * Runs the dialog that asks for the name under which a record is submitted. show fills and opens
 * it, and answers count only once the focus timer has run. close lets it fade before it leaves the
 * page, release takes it out at once, and putAside does the same but hands back a function that
 * asks the question again. The dialog element, both timers and the session number are shared by
 * all of these, so show stops whatever an earlier close has left running before it reuses the
 * element.
 */
import { pagePointsText } from '../game/effects/points-text';
import { setKeyedText } from '../i18n/keyed-text';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import { mountHighscorePromptView, releaseHighscorePromptView } from './highscore-prompt-view';
import type { HighscorePrompt, PromptedRecord } from './record-types';

export interface HighscorePromptDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  translate(key: string): string;
  /** Empty from the fourth rank on. */
  rankMedal(rank: unknown): string;
  signedIn(): boolean;
  currentPublicName(): string;
  onSubmit(name: string): unknown;
  onSkip(): void;
}

/** Once the dialog has come in; a focus earlier would make its page jump. Until then it takes no answer. */
const FOCUS_DELAY_MS = 320;
const FADE_MS = 260;
/** On the boards every language reads the same for who gives no name. */
const NAMELESS = 'Anonymous';

export function createHighscorePromptController(deps: HighscorePromptDeps): HighscorePrompt {
  const { document, translate } = deps;
  // Stays set while the dialog fades, so that a show in that time finds the same element with its
  // listeners.
  let dialog: HTMLElement | null = null;
  // Null whenever no question is open, which is how putAside knows that there is nothing to ask
  // again.
  let gameData: PromptedRecord | null = null;
  let asked: Parameters<HighscorePrompt['show']> | null = null;
  // Goes up with each show and each close, so work begun for one question can tell that its time
  // has passed.
  let sessionId = 0;
  let focusTimer: TimerHandle | null = null;
  let releaseTimer: TimerHandle | null = null;

  // Needs a mounted dialog; without one it throws.
  const part = <Part extends HTMLElement>(selector: string): Part => dialog!.querySelector<Part>(selector)!;

  function setSubmitting(isSubmitting: boolean): void {
    if (!dialog) return;
    const button = part<HTMLButtonElement>('.hs-submit');
    button.disabled = isSubmitting;
    setKeyedText(button, isSubmitting ? 'highscore.submitting' : 'highscore.submit', translate);
  }

  /** What is pressed while the dialog comes in was meant for the screen before. The page's keys see it as well. */
  const setComingIn = (isComingIn: boolean): void => dialog?.setAttribute('aria-busy', String(isComingIn));
  // The timer doubles as the sign that the dialog is still coming in: it is set by show and
  // cleared after 320 ms.
  const whenSeen = (answer: () => void) => () => {
    if (focusTimer === null) answer();
  };

  function mount(): HTMLElement {
    const view = mountHighscorePromptView(document);
    // A dialog that was still fading has its listeners already; adding them again would submit one
    // click twice.
    if (view !== dialog) {
      dialog = view;
      const name = part<HTMLInputElement>('.hs-name');
      // The name is read at the click: "  Ann " goes out as "Ann", and nothing but spaces as
      // "Anonymous".
      const submit = (): void => void deps.onSubmit(name.value.trim() || NAMELESS);
      // Space, still tapped from the game, would take the place of the name that is offered.
      name.addEventListener('beforeinput', (event) => {
        // A selected name has its selection start at 0, so a space is refused there too, while one
        // within a name is let through.
        if (event.data === ' ' && name.selectionStart === 0) event.preventDefault();
      });
      part('.hs-submit').addEventListener('click', whenSeen(submit));
      part('.hs-skip').addEventListener('click', whenSeen(deps.onSkip));
    }
    return view;
  }

  // Shows either a medal alone or three lines, with the rank or the previewed points in the
  // middle. A rank of 7 reads "#7", and "4.8" is cut to "#4".
  function showRank(score: number, rank: unknown, isPreview: boolean): void {
    const line = (className: string, text = ''): HTMLElement => {
      const element = document.createElement('span');
      element.className = className;
      element.textContent = text;
      return element;
    };
    const worded = (key: string): HTMLElement => {
      const element = line('hs-rank-line');
      setKeyedText(element, key, translate);
      return element;
    };
    const badge = part('.hs-rank');
    const medal = isPreview ? '' : deps.rankMedal(rank);
    if (medal) {
      const sign = line('rank-medal', medal);
      sign.dataset.rank = String(rank);
      sign.setAttribute('aria-hidden', 'true');
      badge.replaceChildren(sign);
      return;
    }
    // Number(null) is 0 and would read "#0"; as NaN, a missing rank leaves just "#".
    const place = Math.trunc(Number(rank ?? Number.NaN));
    const [top, value, bottom] = isPreview
      ? ['highscore.adminPreviewTop', pagePointsText(score, document), 'highscore.adminPreviewBottom']
      : ['highscore.rankTop', `#${Number.isFinite(place) ? place : ''}`, 'highscore.rankBottom'];
    badge.replaceChildren(worded(top!), line('hs-rank-value', value), worded(bottom!));
  }

  function stopTimers(): void {
    deps.cancelTimeout(focusTimer);
    deps.cancelTimeout(releaseTimer);
    focusTimer = null;
    releaseTimer = null;
  }

  function close(): void {
    sessionId++;
    stopTimers();
    gameData = null;
    // The timer below removes this very element, whatever the variable holds by then.
    const closing = dialog;
    if (!closing) return;
    const focused = document.activeElement;
    // Otherwise the focus would stay in a dialog that is on its way out.
    if (focused && closing.contains(focused)) (focused as HTMLElement).blur();
    closing.classList.remove('active');
    setSubmitting(false);
    releaseTimer = deps.startTimeout(() => {
      releaseTimer = null;
      closing.remove();
      dialog = null;
    }, FADE_MS);
  }

  // close has just started the fade's timer; it is stopped again because the dialog goes right
  // away.
  function release(): void {
    close();
    stopTimers();
    releaseHighscorePromptView(document);
    dialog = null;
  }

  const prompt: HighscorePrompt = {
    get gameData() {
      return gameData;
    },
    get sessionId() {
      return sessionId;
    },

    show(score, sourceData, rank) {
      const session = ++sessionId;
      asked = [score, sourceData, rank];
      // Before mount, since a removal pending from close would take away the dialog that is about
      // to be reused.
      stopTimers();
      const view = mount();
      // A copy, in which the score passed in wins over one the source data may carry.
      gameData = { ...sourceData, score };
      showRank(score, rank, Boolean(sourceData.adminPreview));
      const name = part<HTMLInputElement>('.hs-name');
      name.value = deps.signedIn() ? deps.currentPublicName() : translate('community.anonymous');
      translateMountedDom(view, translate);
      setSubmitting(false);
      setComingIn(true);
      view.classList.add('active');
      focusTimer = deps.startTimeout(() => {
        // From here on the buttons answer.
        focusTimer = null;
        if (session !== sessionId) return;
        setComingIn(false);
        name.focus({ preventScroll: true });
        // What the player types takes the place of the name that is offered.
        name.select();
      }, FOCUS_DELAY_MS);
      return true;
    },

    setSubmitting,
    close,
    putAside() {
      // Read before release, which clears gameData.
      const question = gameData && asked;
      release();
      return question && (() => void prompt.show(...question));
    },
    release,
  };
  return prompt;
}
