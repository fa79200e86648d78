import { type CreatorHintView, mountCreatorHintView } from './creator-hint-view';

/** How a partner's game is told what has opened here. */
export interface CreatorHintDescriptor {
  type: 'creator';
  text: string;
  level: number;
}

export interface CreatorHintDeps {
  document: Document;
  translate(key: string): string;
  getLevel(): number;
  getMaxLength(): number;
  isCoop(): boolean;
  sendCoopClose(key: string): unknown;
  onCoopOpened(key: string, descriptor: CreatorHintDescriptor): unknown;
  drainCoopOpens(): unknown;
  playSound(): void;
}

export interface CreatorHint {
  /** Shows what the level's author wrote; without a text it goes on at once. */
  show(text: unknown, continueIntro: () => void): void;
  /** `synchronized`: the partner need not be told. */
  hide(continueIntro?: boolean, options?: { synchronized?: boolean }): void;
  /** The player has read it. */
  continueHint(): void;
  /** Names the open hint for both partners; empty without one. */
  readonly key: string;
}

/** What is shown of a hint. */
export const creatorHintText = (text: unknown, maxLength: number): string =>
  String(text ?? '')
    .trim()
    .slice(0, maxLength);

export function createCreatorHint(deps: CreatorHintDeps): CreatorHint {
  let view: CreatorHintView | null = null;
  let continuation: (() => void) | null = null;
  let key = '';

  function hide(continueIntro = false, { synchronized = false } = {}): void {
    const goOn = continuation;
    const closedKey = key;
    const wasShown = view !== null;
    continuation = null;
    key = '';
    view?.overlay.remove();
    view = null;
    if (wasShown && !synchronized && deps.isCoop()) deps.sendCoopClose(closedKey);
    if (continueIntro) goOn?.();
    deps.drainCoopOpens();
  }

  function continueHint(): void {
    if (view) hide(true);
  }

  return {
    show(text, continueIntro) {
      const hint = creatorHintText(text, deps.getMaxLength());
      if (!hint) {
        continueIntro();
        return;
      }
      view ??= mountCreatorHintView(deps.document, continueHint);
      view.title.textContent = deps.translate('creatorHint.title');
      view.keyPrompt.textContent = deps.translate('creatorHint.pressKey');
      view.buttonPrompt.textContent = deps.translate('creatorHint.pressButton');
      view.text.textContent = hint;
      continuation = continueIntro;
      const level = Number(deps.getLevel()) || 0;
      key = `creator-level-hint:${level}:${hint}`;
      view.overlay.setAttribute('aria-hidden', 'false');
      view.overlay.classList.add('active');
      deps.playSound();
      deps.onCoopOpened(key, { type: 'creator', text: hint, level });
    },
    hide,
    continueHint,
    get key() {
      return key;
    },
  };
}
