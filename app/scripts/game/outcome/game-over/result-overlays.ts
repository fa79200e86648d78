import { pagePointsText } from '../../effects/points-text';
import { mountGameoverView, releaseGameoverView } from '../../stage/game-over-view';
import { mountOverlayView, releaseOverlayView } from './result-card-view';

export type ResultAction = () => unknown;

export interface ResultOverlayDeps {
  document: Document;
  translate(key: string): string;
  clearLavaHeatVisuals(): void;
  /** Translates every mounted view anew. */
  applyI18n(): void;
  /** The game-over artwork of the current world. */
  gameoverImageSrc(): string;
  /** "By skull" for "Skull"; empty for an empty label. */
  formatGameoverReason(causeLabel: string): string;
  /** Stops the clock's hourglass. */
  freezeTimerVisuals(): void;
}

/** The two overlays that end a game. Each is in the page only while it shows. */
export interface ResultOverlayController {
  /** A message with one button; without a label it says OK. */
  showCard(
    title: string,
    message: string,
    score?: number | null,
    buttonLabel?: string | null,
    action?: ResultAction | null,
  ): void;
  showCardWithSecondary(
    title: string,
    message: string,
    primaryLabel: string | null | undefined,
    primaryAction: ResultAction | null | undefined,
    secondaryLabel: string | null | undefined,
    secondaryAction: ResultAction | null | undefined,
    score?: number | null,
  ): void;
  hideCard(): void;
  /** The world's game-over picture with the score; without a cause, that of the beaten boss. Any key or click runs the action. */
  showImage(causeLabel: string, score?: number | null, action?: ResultAction | null): void;
  hideImage(): void;
  /** What the keyboard runs: the actions of the overlay that was shown last. */
  primaryAction(): ResultAction | null;
  secondaryAction(): ResultAction | null;
  /** What shows the open overlay once more, when something else has needed the screen or the language has changed. Null when none is open. */
  again(): (() => void) | null;
}

/** Nothing ends a won game: the boss is beaten, and his gem stands over the score. */
const TRIUMPH_ART = 'assets/levels/campaign/inferno/demon/defeated.png';

/** Of the causes that the game words itself. */
const REASON_KEYS = ['overflow', 'timeout', 'skull', 'deathmatch'].map((cause) => `gameover.reason.${cause}`);

const ACTIVE = 'active-overlay';
const BLUR = 'gameover-blur';

export function createResultOverlayController(deps: ResultOverlayDeps): ResultOverlayController {
  const { document, translate } = deps;
  const { body } = document;
  let primary: ResultAction | null = null;
  let secondary: ResultAction | null = null;
  let again: (() => void) | null = null;

  function setActions(first?: ResultAction | null, second?: ResultAction | null): void {
    primary = first ?? null;
    secondary = second ?? null;
  }

  function clearLavaHeat(): void {
    try {
      deps.clearLavaHeatVisuals();
    } catch {
      // The result matters more than a glow that stays behind it.
    }
  }

  function mountCard() {
    const { view, fresh } = mountOverlayView(document);
    if (!fresh) return view;
    view.primaryButton.addEventListener('click', () => primary?.());
    view.secondaryButton.addEventListener('click', () => secondary?.());
    view.card.addEventListener('click', (event) => {
      if (!(event.target as Element).closest('button')) primary?.();
    });
    return view;
  }

  const controller: ResultOverlayController = {
    showCard(title, message, score, buttonLabel, action) {
      clearLavaHeat();
      const view = mountCard();
      view.title.textContent = title;
      view.message.textContent = message;
      view.score.textContent =
        score == null ? '' : `${translate('overlay.score')} ${pagePointsText(score, document)}`;
      view.primaryButton.textContent = buttonLabel ?? translate('gameover.ok');
      view.secondaryButton.hidden = true;
      setActions(action);
      again = () => controller.showCard(title, message, score, buttonLabel, action);
      view.card.classList.add(ACTIVE);
      body.classList.add(BLUR);
    },
    showCardWithSecondary(title, message, label, action, secondLabel, secondAction, score) {
      controller.showCard(title, message, score, label, action);
      const { secondaryButton } = mountCard();
      secondaryButton.textContent = secondLabel || translate('gameover.ok');
      secondaryButton.hidden = false;
      setActions(action, secondAction);
      again = () =>
        controller.showCardWithSecondary(title, message, label, action, secondLabel, secondAction, score);
    },
    hideCard() {
      setActions();
      again = null;
      releaseOverlayView(document);
      body.classList.remove(BLUR);
    },
    showImage(causeLabel, score, action) {
      clearLavaHeat();
      const { overlay, fresh } = mountGameoverView(document);
      if (fresh) {
        overlay.addEventListener('click', (event) => {
          event.stopPropagation();
          primary?.();
        });
        deps.applyI18n();
      }
      const part = (name: string) => overlay.querySelector(`#gameover-img${name}`)!;
      part('').setAttribute('src', causeLabel ? deps.gameoverImageSrc() : TRIUMPH_ART);
      part('-cause').textContent = causeLabel ? deps.formatGameoverReason(causeLabel) : '';
      part('-score').textContent = score == null ? '' : pagePointsText(score, document);
      setActions(action);
      const reason = REASON_KEYS.find((key) => translate(key) === causeLabel);
      again = () => controller.showImage(reason ? translate(reason) : causeLabel, score, action);
      deps.freezeTimerVisuals();
      overlay.classList.add(ACTIVE);
      body.classList.add(BLUR);
    },
    hideImage() {
      setActions();
      again = null;
      releaseGameoverView(document);
      body.classList.remove(BLUR);
    },
    primaryAction: () => primary,
    secondaryAction: () => secondary,
    again: () => again,
  };
  return controller;
}
