import { consumeKey, digitOfKey, hasModifier, isConfirmKey, isSpaceKey } from '../runtime/dialog-keys';
import { isInTextField } from '../runtime/gameplay-keys';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface KeyboardGuardsDeps extends Pick<RuntimeEnvironment, 'window' | 'document' | 'navigator'> {
  isDesktopApp(): boolean;
  /** While a demo or a help shows, no key changes the screen. */
  isShortcutBlocked(): boolean;
  canUseTestingShortcuts(): boolean;
  /** A piece is played: holding Space drops one after the other. */
  isPlaying(): boolean;
}

export interface BackKeyOptions {
  /** Backspace also goes back from a text field with nothing left to delete. */
  allowEmptyTypingTarget?: boolean;
}

/** The shortcuts of the whole page, and what its keys mean to everyone else. */
export interface KeyboardGuards {
  bind(): void;
  release(): void;
  isFullscreenActive(): boolean;
  /** The browser's answer; nothing on the desktop, and where the browser has no full screen. */
  requestFullscreenRoot(): Promise<void> | undefined;
  /** True when it took the key. */
  handleFullscreenShortcut(event: KeyboardEvent): boolean;
  isTypingTarget(target: EventTarget | null): boolean;
  /** Backspace, except while it deletes text. */
  isBackKey(event: KeyboardEvent, options?: BackKeyOptions): boolean;
  isEscapeBackKey(event: KeyboardEvent): boolean;
  /** Either of the two. */
  isBackActionKey(event: KeyboardEvent, options?: BackKeyOptions): boolean;
  isGameplayPauseKey(event: KeyboardEvent): boolean;
  isAdminSilentPauseKey(event: KeyboardEvent): boolean;
  consumeGameplayKey(event: KeyboardEvent): void;
  /** A key that belongs to the bot while it plays. */
  isAdminBotGameplayKey(event: KeyboardEvent): boolean;
}

/** Older Safaris know full screen under these names only. */
interface PrefixedDocument extends Document {
  webkitFullscreenElement?: Element | null;
  webkitExitFullscreen?(): Promise<void> | undefined;
}
interface PrefixedElement extends HTMLElement {
  webkitRequestFullscreen?(): Promise<void> | undefined;
}

const APPLE_PLATFORM = /mac|iphone|ipad|ipod/i;
const ARROW_KEYS: ReadonlySet<string> = new Set(['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown']);
const BACK_AND_PAUSE_KEYS: ReadonlySet<string> = new Set(['Escape', 'Esc', 'Backspace', 'p', 'P']);
const BOT_LETTERS: ReadonlySet<string> = new Set('aAdDsSwW');

/** Whether a held key goes on writing or deleting. */
function isHeldToType({ key, target }: KeyboardEvent): boolean {
  if (!isInTextField(target)) return false;
  const field = target as Partial<HTMLInputElement>;
  if (key === 'Backspace') return field.value !== '';
  return key === 'Enter' ? field.type === 'textarea' : key.length === 1;
}

/** The buttons of a mission's count, whose way is long. */
const isHeldToCount = ({ key, target }: KeyboardEvent): boolean =>
  key === 'Enter' && Boolean((target as Partial<Element> | null)?.closest?.('.mw-stepper'));

/** A refusal changes nothing, and the player can see that. */
async function attempt(change: () => unknown): Promise<void> {
  try {
    await change();
  } catch {}
}

export function createKeyboardGuards(deps: KeyboardGuardsDeps): KeyboardGuards {
  const { window, navigator, isDesktopApp } = deps;
  const document: PrefixedDocument = deps.document;
  let isBound = false;

  const isFullscreenActive = (): boolean =>
    isDesktopApp() || Boolean(document.fullscreenElement ?? document.webkitFullscreenElement);

  function requestFullscreenRoot(): Promise<void> | undefined {
    if (isDesktopApp()) return undefined;
    const root: PrefixedElement = document.documentElement;
    return root.requestFullscreen ? root.requestFullscreen() : root.webkitRequestFullscreen?.();
  }

  function toggleFullscreen(): unknown {
    if (isDesktopApp()) return window.QuorravelDesktop?.toggleNativeFullscreen?.();
    if (!isFullscreenActive()) return requestFullscreenRoot();
    return document.exitFullscreen ? document.exitFullscreen() : document.webkitExitFullscreen?.();
  }

  function isFullscreenShortcut(event: KeyboardEvent): boolean {
    if (isDesktopApp()) return event.key === 'F11';
    if (event.key !== 'Enter') return false;
    return APPLE_PLATFORM.test(navigator.platform || navigator.userAgent) ? event.metaKey : event.altKey;
  }

  function handleFullscreenShortcut(event: KeyboardEvent): boolean {
    if (deps.isShortcutBlocked() || !isFullscreenShortcut(event)) return false;
    consumeKey(event);
    // A held key would switch back and forth.
    if (!event.repeat) void attempt(toggleFullscreen);
    return true;
  }

  function isBackKey(event: KeyboardEvent, { allowEmptyTypingTarget = false } = {}): boolean {
    if (event.key !== 'Backspace' || hasModifier(event)) return false;
    if (!isInTextField(event.target)) return true;
    return allowEmptyTypingTarget && (event.target as Partial<HTMLInputElement>).value === '';
  }

  const isEscapeBackKey = (event: KeyboardEvent): boolean =>
    (event.key === 'Escape' || event.key === 'Esc') && !hasModifier(event);

  /** A key that is held presses once: what opens meanwhile is not for it. Keys that move repeat. */
  function stopHeldPress(event: KeyboardEvent): void {
    if (!event.repeat || hasModifier(event) || isHeldToType(event)) return;
    const isPress = isConfirmKey(event) || BACK_AND_PAUSE_KEYS.has(event.key) || digitOfKey(event) !== null;
    if (!isPress || (isSpaceKey(event) && deps.isPlaying())) return;
    // The browser goes on clicking that button, and nobody else hears the key.
    if (isHeldToCount(event)) event.stopImmediatePropagation();
    else consumeKey(event);
  }

  /** Old browsers leave the page with Backspace. Whoever goes back by it still gets the key. */
  function keepPage(event: KeyboardEvent): void {
    if (isBackKey(event)) event.preventDefault();
  }

  return Object.freeze({
    bind() {
      if (isBound) return;
      isBound = true;
      // On the window: before every screen's own listeners.
      window.addEventListener('keydown', stopHeldPress, true);
      // With its modifier, the key is no press on whatever is open.
      window.addEventListener('keydown', handleFullscreenShortcut, true);
      document.addEventListener('keydown', keepPage, true);
    },
    release() {
      isBound = false;
      window.removeEventListener('keydown', stopHeldPress, true);
      window.removeEventListener('keydown', handleFullscreenShortcut, true);
      document.removeEventListener('keydown', keepPage, true);
    },
    isFullscreenActive,
    requestFullscreenRoot,
    handleFullscreenShortcut,
    isTypingTarget: isInTextField,
    isBackKey,
    isEscapeBackKey,
    isBackActionKey: (event: KeyboardEvent, options?: BackKeyOptions) =>
      isEscapeBackKey(event) || isBackKey(event, options),
    isGameplayPauseKey: (event: KeyboardEvent) => isEscapeBackKey(event) && !isInTextField(event.target),
    isAdminSilentPauseKey: ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
      (key === 'p' || key === 'P') && ctrlKey && !metaKey && !altKey && deps.canUseTestingShortcuts(),
    consumeGameplayKey: consumeKey,
    isAdminBotGameplayKey: (event: KeyboardEvent) =>
      ARROW_KEYS.has(event.key) ||
      BOT_LETTERS.has(event.key) ||
      isSpaceKey(event) ||
      Boolean(digitOfKey(event)),
  });
}
