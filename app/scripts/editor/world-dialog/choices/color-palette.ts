/** Four rows of four. */
// biome-ignore format: laid out as it is shown
export const CW_WORLD_COLOR_PALETTE: readonly string[] = Object.freeze([
  '#A050FF', '#7C4DFF', '#4169E1', '#00A6FF',
  '#00C7C7', '#16A085', '#25C06D', '#7AC943',
  '#D4D93B', '#FFD23F', '#FF9F1C', '#FF5A36',
  '#F2385A', '#E83E8C', '#C44DFF', '#90A4AE',
]);

export const DEFAULT_WORLD_ACCENT = '#A050FF';

const COLUMNS = 4;
/**
 * What can take the user out of the open popover: a press, or focus that moves. Opening and
 * closing go through the same list, so no listener is left over.
 */
const LEAVING = ['pointerdown', 'focusin'] as const;

/** Any "#RRGGBB" is an accent, also one that the palette doesn't offer. */
export function normalizeWorldAccent(value: unknown): string {
  // Anything but text becomes empty, fails the pattern and gives the default. " #90a4ae " becomes
  // "#90A4AE", in capitals like the palette, because options are compared by exact text.
  const color = typeof value === 'string' ? value.trim().toUpperCase() : '';
  return /^#[0-9A-F]{6}$/.test(color) ? color : DEFAULT_WORLD_ACCENT;
}

export interface WorldColorPaletteDeps {
  document: Document;
  translate(key: string): string;
  /** The dialog shows the world's fallback background. */
  shouldRefreshPreview(): boolean;
  refreshFallbackPreview(): void;
  getControlInputSource(): string;
  setGamepadFocus(element: HTMLElement): boolean;
  getFocusedElement(): Element | null;
  isGamepadUsable(element: HTMLElement): boolean;
  playMenuConfirmSound(): void;
  playMoveSound(): void;
}

/** The popover under the world dialog's colour swatch. */
export interface WorldColorPalette {
  isOpen(): boolean;
  /** Answers the colour as it was applied. */
  setAccent(value: unknown, options?: { refreshPreview?: boolean }): string;
  /** Builds the options, or labels them anew. */
  render(): void;
  /** Refused in a read-only dialog. */
  open(): boolean;
  /**
   * With `returnFocus`, the controller's focus goes to the swatch. The keyboard's focus is looked
   * after in either case.
   */
  close(options?: { returnFocus?: boolean }): void;
  /** Moves the controller's focus through the grid, wrapping around. */
  moveFocus(dx: number, dy: number): boolean;
  release(): void;
}

/**
 * Keeps no state of its own: the colour is in the field, the selection and the openness are
 * classes. Elements are looked up on each use, so the dialog's markup may be replaced between
 * calls, and missing elements are mostly passed over.
 */
export function createWorldColorPalette(deps: WorldColorPaletteDeps): WorldColorPalette {
  const { document } = deps;
  const accentField = () => document.querySelector<HTMLInputElement>('#cw-accent');
  const swatch = () => document.querySelector<HTMLButtonElement>('#cw-color-swatch');
  const popover = () => document.getElementById('cw-color-popover');
  const options = () => [...document.querySelectorAll<HTMLElement>('#cw-color-grid .cw-color-option')];
  const isSelected = (option: HTMLElement) => option.classList.contains('selected');
  const usesController = () => deps.getControlInputSource() === 'gamepad';

  // The one place where a colour is applied, so field, swatch and options agree. A colour outside
  // the palette leaves no option selected.
  function setAccent(value: unknown, { refreshPreview = true } = {}): string {
    const color = normalizeWorldAccent(value);
    const field = accentField();
    if (field) field.value = color;
    swatch()?.style.setProperty('background', color);
    for (const option of options()) {
      const chosen = option.dataset.color === color;
      option.classList.toggle('selected', chosen);
      option.setAttribute('aria-pressed', String(chosen));
    }
    if (refreshPreview && deps.shouldRefreshPreview()) deps.refreshFallbackPreview();
    return color;
  }

  /** A press beside it, and Tab past its last colour: open, it would cover what has the focus then. */
  function closeFromOutside(event: Event): void {
    // Measured by the whole row, swatch included, so that a press on the swatch is left to the
    // swatch's own handling. Without a row, anything closes it.
    const row = popover()?.closest('.create-world-color-row');
    if (!row || !event.composedPath().includes(row)) close();
  }

  function close({ returnFocus = false } = {}): void {
    // Removal needs the same function and the same capture flag as in `open`. Removing what was
    // never added does nothing, so closing twice is harmless.
    for (const leave of LEAVING) document.removeEventListener(leave, closeFromOutside, true);
    const panel = popover();
    panel?.classList.remove('open');
    const button = swatch();
    button?.setAttribute('aria-expanded', 'false');
    // The options are hidden now, and can't keep the keyboard's focus.
    if (panel?.contains(document.activeElement)) button?.focus({ preventScroll: true });
    if (returnFocus && button) deps.setGamepadFocus(button);
  }

  function createOption(color: string): HTMLElement {
    const option = document.createElement('button');
    option.type = 'button';
    option.className = 'cw-color-option';
    option.dataset.color = color;
    option.style.background = color;
    option.addEventListener('click', () => {
      setAccent(color);
      // Asks for the input source at the moment of the click, as it can change while the popover
      // is open.
      close({ returnFocus: usesController() });
      if (!usesController()) deps.playMenuConfirmSound();
    });
    return option;
  }

  return {
    setAccent,
    close,
    release: () => close(),
    isOpen: () => popover()?.classList.contains('open') ?? false,

    render() {
      const grid = document.getElementById('cw-color-grid');
      if (!grid) return;
      // A filled grid keeps its buttons with their listeners and selection; a further call only
      // renews the labels, for instance after a change of language.
      if (!grid.childElementCount) {
        grid.append(...CW_WORLD_COLOR_PALETTE.map(createOption));
        // Brings the field's value into its normal form and selects the option for it. The
        // background is left alone, because nothing has been chosen yet.
        setAccent(accentField()?.value, { refreshPreview: false });
      }
      const label = deps.translate('createWorld.colorTitle');
      for (const option of options()) option.setAttribute('aria-label', `${label} ${option.dataset.color}`);
    },

    open() {
      const [panel, button] = [popover(), swatch()];
      // Both forms of a disabled swatch count. A missing swatch doesn't prevent opening, but a
      // missing popover does.
      if (!panel || button?.disabled || button?.getAttribute('aria-disabled') === 'true') return false;
      panel.classList.add('open');
      // Listens in the capture phase, so a handler further down that stops the event can't keep
      // the popover open. Opening twice adds no second listener, as it is the same function.
      for (const leave of LEAVING) document.addEventListener(leave, closeFromOutside, true);
      button?.setAttribute('aria-expanded', 'true');
      // A colour of the player's own has no option, and the controller then starts at the first.
      const start = options().find(isSelected) ?? options()[0];
      if (start && usesController()) deps.setGamepadFocus(start);
      return true;
    },

    moveFocus(dx, dy) {
      // Rows and columns are counted over the usable options, as if these alone filled the grid.
      const usable = options().filter((option) => deps.isGamepadUsable(option));
      if (!usable.length || (!dx && !dy)) return false;
      const focused = deps.getFocusedElement();
      // Focus that lies outside the grid counts as being on the selected option, or else on the
      // first.
      const from = usable.find((option) => option === focused) ?? usable.find(isSelected) ?? usable[0];
      const position = usable.indexOf(from);
      const rows = Math.ceil(usable.length / COLUMNS);
      // Only the sign of a step matters. Adding `rows` keeps the remainder from going negative: up
      // from row 0 of 4 is (0 - 1 + 4) % 4 = 3.
      const row = (Math.floor(position / COLUMNS) + Math.sign(dy) + rows) % rows;
      // Stays in the row: right from position 3 is (3 + 1 + 4) % 4 = 0.
      const column = (position + Math.sign(dx) + COLUMNS) % COLUMNS;
      deps.playMoveSound();
      // A last row may be short. With 14 options, row 3 and column 3 would be position 15, and 13
      // is taken.
      return deps.setGamepadFocus(usable[Math.min(usable.length - 1, row * COLUMNS + column)]);
    },
  };
}
