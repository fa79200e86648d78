/** Menu keys may step as fast as they are pressed. */
export const MENU_KEY_NAV_COOLDOWN_MS = 0;
/**
 * Applies to steps from a controller; a keyboard press is judged by its repeat flag instead.
 */
const CARD_STEP_MS = 280;

export type PauseInputMode = 'keyboard' | 'mouse';

/** A key press, or a controller's button in its clothes. */
export type PauseKeyEvent = Pick<KeyboardEvent, 'repeat'> & { _qvGamepadSynthetic?: boolean };

export interface PauseNavigationDeps {
  document: Pick<Document, 'getElementById'>;
  /** Milliseconds. */
  now(): number;
  scrollCards(direction: number): unknown;
}

/** Which entry of the pause menu is chosen, and how fast a held direction goes on. */
export interface PauseNavigation {
  allItems(): HTMLElement[];
  visibleItems(): HTMLElement[];
  /** Marks the chosen entry. */
  updateSelection(): void;
  setInputMode(mode: PauseInputMode): void;
  /** Goes round at both ends. */
  select(index: number): void;
  canKeyNavigate(direction: number): boolean;
  canCardNavigate(direction: number): boolean;
  /** Answers whether the cards moved on. */
  cardKeyNavigate(event: PauseKeyEvent, direction: number): boolean;
  resetCooldowns(): void;
  release(): void;
  /** Among the visible entries. */
  readonly selectedIndex: number;
  readonly inputMode: PauseInputMode;
}

interface Step {
  at: number;
  direction: number;
}

export function createPauseNavigation({ document, now, scrollCards }: PauseNavigationDeps): PauseNavigation {
  let selectedIndex = 0;
  let inputMode: PauseInputMode = 'keyboard';
  // The last step that was allowed, for menu and cards separately, so turning a card does not hold
  // up the menu. Null means that there is nothing to wait for.
  let lastKeyStep: Step | null = null;
  let lastCardStep: Step | null = null;

  function allItems(): HTMLElement[] {
    const menu = document.getElementById('pause-menu');
    return menu ? [...menu.querySelectorAll<HTMLElement>('.start-menu-item')] : [];
  }
  const visibleItems = () => allItems().filter((item) => !item.hidden);

  // A first step and a change of direction pass at once; a step the same way must wait out the
  // cooldown. With a cooldown of 0, menu steps pass as long as the clock does not run backwards.
  const mayStep = (last: Step | null, direction: number, cooldownMs: number): boolean =>
    !last || last.direction !== direction || now() - last.at >= cooldownMs;

  // The index counts visible entries, but the mark is updated on hidden ones too, so an entry
  // hidden while selected loses it.
  function updateSelection(): void {
    const chosen = visibleItems()[selectedIndex];
    for (const item of allItems()) item.classList.toggle('selected', item === chosen);
  }

  // More than a question: a yes also records the step, so ask once per intended step. A refusal
  // records nothing, so asking again and again does not prolong the wait.
  function canCardNavigate(direction: number): boolean {
    if (!mayStep(lastCardStep, direction, CARD_STEP_MS)) return false;
    lastCardStep = { at: now(), direction };
    return true;
  }

  function resetCooldowns(): void {
    lastKeyStep = null;
    lastCardStep = null;
  }

  return {
    allItems,
    visibleItems,
    updateSelection,
    setInputMode(mode) {
      inputMode = mode;
      const classes = document.getElementById('pause-overlay')?.classList;
      classes?.toggle('keyboard-mode', mode === 'keyboard');
      classes?.toggle('mouse-mode', mode === 'mouse');
    },
    select(index) {
      const count = visibleItems().length;
      // The remainder keeps the sign in JavaScript, so count is added: -1 among 3 gives (-1 + 3) %
      // 3 = 2. Without visible entries the index is 0, as a remainder by 0 would be NaN.
      selectedIndex = count ? ((index % count) + count) % count : 0;
      updateSelection();
    },
    canKeyNavigate(direction) {
      if (!mayStep(lastKeyStep, direction, MENU_KEY_NAV_COOLDOWN_MS)) return false;
      lastKeyStep = { at: now(), direction };
      return true;
    },
    canCardNavigate,
    cardKeyNavigate(event, direction) {
      const allowed = event._qvGamepadSynthetic ? canCardNavigate(direction) : !event.repeat;
      if (allowed) scrollCards(direction);
      return allowed;
    },
    resetCooldowns,
    release() {
      resetCooldowns();
      selectedIndex = 0;
      inputMode = 'keyboard';
    },
    get selectedIndex() {
      return selectedIndex;
    },
    get inputMode() {
      return inputMode;
    },
  };
}
