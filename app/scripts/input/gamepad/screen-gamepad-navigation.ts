import { type ButtonTest, isGamepadInUse, PAD_BUTTON, type PadDirection } from '../../runtime/gamepad-layout';
import { isMenuScreenInFront } from '../../runtime/start-screen';

/** The direction held in a menu, and when it acts again, in ms. */
export interface MenuRepeat {
  key: string;
  at: number;
}

export interface ScreenGamepadNavigationDeps {
  document: Document;
  gameplayControlsActive(): boolean;
  hasBlockingOverlayOpen(): boolean;
  buttonEdge: ButtonTest;
  primaryAxis(pad: Gamepad): PadDirection;
  /** Presses a key for the screen that is open. */
  dispatchKey(key: string): void;
  getRepeat(): MenuRepeat;
  setRepeat(repeat: MenuRepeat): void;
  /** Makes sure that a control of the editor's worlds has the controller's focus. */
  ensureEditorWorldFocus(): void;
  isCampaignPracticeMode(): boolean;
  /** The main menu itself is shown, with nothing over it. */
  isAttractorMainMenuEligible(): boolean;
}

/** Works the menus, which only know keys. Each answers whether it took the frame. */
export interface ScreenGamepadNavigation {
  handle(pad: Gamepad, now: number): boolean;
  /** Shoulder buttons and triggers step through a screen's tabs. */
  handleHeaderFilters(pad: Gamepad): boolean;
}

/** By the class that the open screen sets on the start screen. */
const HEADER_BUTTONS = [
  ['rankings-open', '#rankings-screen .rankings-mode-option'],
  ['achievements-open', '#achievements-screen [data-filter]'],
  ['online-open', '#online-screen .online-mode-tab'],
  ['worlds-open', '#editor-worlds-screen .editor-worlds-tab'],
] as const;

const HIDDEN = '[hidden], .is-hidden, [aria-hidden="true"]';
const CURRENT = '[aria-selected="true"], [aria-pressed="true"]';
const WORLDS_SELECTION = '#editor-worlds-screen .keyboard-selected';
const WORLDS_CONTROLS = [
  '#btn-create-world',
  '#btn-create-campaign',
  '.world-card:is([data-world-id], [data-campaign-id])',
  '.editor-worlds-tab',
  '#worlds-search-input',
  '.worlds-search-clear',
].join();

const FIRST_REPEAT_MS = 260;
const REPEAT_MS = 150;

const isLaidOut = (element: Element): boolean => element.getClientRects().length > 0;

export function createScreenGamepadNavigation(deps: ScreenGamepadNavigationDeps): ScreenGamepadNavigation {
  const { document, buttonEdge } = deps;

  const isInFront = (mark: string): boolean => isMenuScreenInFront(document, mark);
  const clearRepeat = (): void => deps.setRepeat({ key: '', at: 0 });

  function headerButtons(): HTMLButtonElement[] {
    const header = HEADER_BUTTONS.find(([mark]) => isInFront(mark));
    if (!header) return [];
    return [...document.querySelectorAll<HTMLButtonElement>(header[1])].filter(
      (button) => !button.disabled && !button.closest(HIDDEN) && isLaidOut(button),
    );
  }

  function moveFocusTo(target: HTMLElement): void {
    if (isInFront('worlds-open')) {
      for (const control of document.querySelectorAll(WORLDS_SELECTION)) {
        control.classList.remove('keyboard-selected');
      }
      target.classList.add('keyboard-selected');
    }
    target.focus({ preventScroll: true });
  }

  function handleHeaderFilters(pad: Gamepad): boolean {
    if (deps.gameplayControlsActive() || deps.hasBlockingOverlayOpen()) return false;
    const buttons = headerButtons();
    if (buttons.length < 2) return false;

    // All four are read, so that none fires later.
    const [l1, r1, l2, r2] = [PAD_BUTTON.l1, PAD_BUTTON.r1, PAD_BUTTON.l2, PAD_BUTTON.r2].map((index) =>
      buttonEdge(pad, index),
    );
    const step = Number(r1 || r2) - Number(l1 || l2);
    if (step === 0) return l1 || l2;

    const current = Math.max(
      0,
      buttons.findIndex((button) => button.matches(CURRENT)),
    );
    const target = buttons[(current + step + buttons.length) % buttons.length];
    const focused = document.activeElement;
    target.click();
    const isFocusLost = !focused || !isLaidOut(focused);
    if (isFocusLost || buttons.includes(focused as HTMLButtonElement)) moveFocusTo(target);
    clearRepeat();
    return true;
  }

  function pressWorldsControl(): void {
    const control =
      document.activeElement?.closest<HTMLElement>(WORLDS_CONTROLS) ??
      document.querySelector<HTMLElement>(WORLDS_SELECTION) ??
      document.getElementById('btn-create-world');
    control?.click();
  }

  /** Screens that page through more than the arrows reach. */
  function turnPage(pad: Gamepad): boolean {
    const isPaged =
      isInFront('versus-lobby-open') || (isInFront('campaign-worlds-open') && deps.isCampaignPracticeMode());
    if (!isPaged) return false;
    if (buttonEdge(pad, PAD_BUTTON.l1)) deps.dispatchKey('PageUp');
    else if (buttonEdge(pad, PAD_BUTTON.r1)) deps.dispatchKey('PageDown');
    else return false;
    return true;
  }

  function arrowFor({ dx, dy }: PadDirection): string {
    if (dx !== 0) return dx < 0 ? 'ArrowLeft' : 'ArrowRight';
    // The main menu is a row that a player may also take for a column.
    if (deps.isAttractorMainMenuEligible()) return dy < 0 ? 'ArrowLeft' : 'ArrowRight';
    return dy < 0 ? 'ArrowUp' : 'ArrowDown';
  }

  function move(direction: PadDirection, now: number): void {
    const { dx, dy } = direction;
    if (dx === 0 && dy === 0) {
      clearRepeat();
      return;
    }
    const key = `${dx},${dy}`;
    const held = deps.getRepeat();
    const isFirst = key !== held.key;
    if (!isFirst && now < held.at) return;
    deps.dispatchKey(arrowFor(direction));
    deps.setRepeat({ key, at: now + (isFirst ? FIRST_REPEAT_MS : REPEAT_MS) });
  }

  return {
    handleHeaderFilters,
    handle(pad, now) {
      if (deps.gameplayControlsActive()) return false;
      // A dialog gets the keys, whatever the screen behind it does with the controller.
      const isCovered = deps.hasBlockingOverlayOpen();
      if (!isCovered && (isInFront('settings-open') || isInFront('inventory-open'))) return false;
      const isWorlds = !isCovered && isInFront('worlds-open');
      if (isWorlds && isGamepadInUse(document)) deps.ensureEditorWorldFocus();
      if (turnPage(pad)) return true;
      if (!buttonEdge(pad, PAD_BUTTON.a)) move(deps.primaryAxis(pad), now);
      else if (isWorlds) pressWorldsControl();
      else deps.dispatchKey(' ');
      return true;
    },
  };
}
