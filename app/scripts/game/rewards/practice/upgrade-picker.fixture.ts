import { vi } from 'vitest';
import type { CardDefinition } from '../../cards/types';
import { createStagePage } from '../../stage/stage-page.fixture';
import { createPracticeUpgradeUiRuntime, type UpgradeUiRuntimeDeps } from './upgrade-ui-runtime';

const CARD_WIDTH = 350;
/**
 * From one card's left edge to the next, which leaves a gap of 42 px.
 */
const STRIDE = 392;

export const cardsOf = (...ids: string[]): CardDefinition[] =>
  ids.map((id) => ({ id, label: id, desc: id, rarity: 'rara' }));

/** The picker over a strip that is 1000 px wide, with four cards on offer. Needs fake timers. */
export function createPickerBench(own: Partial<UpgradeUiRuntimeDeps> = {}) {
  const { document, find } = createStagePage();
  const window = new EventTarget();
  const log: string[] = [];
  const note = (what: string) => () => void log.push(what);
  // A frame is a 16 ms timer, and its callback gets 0 instead of the current time.
  const requestFrame = (callback: (timeMs: number) => void) => Number(globalThis.setTimeout(callback, 16, 0));
  // Serves frames and timeouts alike, since both are timer handles here. Null becomes undefined,
  // which clearTimeout ignores.
  const cancel = (timer?: number | null) => globalThis.clearTimeout(timer ?? undefined);

  const picker = createPracticeUpgradeUiRuntime({
    document,
    window: window as unknown as UpgradeUiRuntimeDeps['window'],
    requestFrame,
    cancelFrame: cancel,
    startTimeout: (callback, delay) => Number(globalThis.setTimeout(callback, delay)),
    cancelTimeout: cancel,
    AbortSource: AbortController,
    wheelEvent: { DOM_DELTA_LINE: 1, DOM_DELTA_PAGE: 2 },
    now: () => Date.now(),
    totalLevels: () => 64,
    escapeHtml: String,
    cardMarkup: ({ id }) => id,
    // This card is still shown in the strip, but a remembered choice of it is dropped.
    canApply: ({ id }) => id !== 'refused',
    stackLimit: ({ id }) => (id === 'three' ? 3 : 9),
    playAdvance: note('advance'),
    playChange: (added) => void log.push(added ? 'more' : 'less'),
    playLimit: note('limit'),
    isBackActionKey: ({ key }) => key === 'Escape',
    setControlInputMode: () => {},
    translate: String,
    translateView() {
      log.push('translate');
      // The furthest scroll position is therefore 3000 - 1000 = 2000.
      Object.assign(strip(), { clientWidth: 1000, scrollWidth: 3000, scrollLeft: 0 });
    },
    resetInput: () => {},
    cardPool: () => cardsOf('one', 'two', 'three', 'refused'),
    warmAssets: () => Promise.resolve(),
    updateHelp() {
      strip()
        .querySelectorAll<HTMLElement>('.xp-card')
        .forEach((card, index) => {
          // The four cards start at 230, 622, 1014 and 1406.
          Object.assign(card, { offsetLeft: 230 + index * STRIDE, offsetWidth: CARD_WIDTH });
        });
    },
    updateConfirm: () => {},
    clearPracticePopover: () => {},
    releaseImages: note('images released'),
    initializeAudio: () => {},
    // Throws on purpose: the picker has to open even when its sound fails.
    playOpenSound: () => {
      throw new Error('no sound here');
    },
    keepAdminOffers: () => false,
    // Spread last, so a test can replace any of these defaults.
    hasBlockingOverlayOpen: () => false,
    ...own,
  });

  // Looked up on each call, as the grid may belong to a new dialog. The callbacks above can use it
  // because they run only after this line.
  const strip = () => find('#practice-upgrades-grid') as unknown as HTMLElement;
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  return {
    ...picker,
    document,
    find,
    /** How many elements the page has of a kind. */
    count: (selector: string) => document.querySelectorAll(selector).length,
    strip,
    wait,
    takeLog: () => log.splice(0),
    isShown: () => document.querySelector('.active') !== null,
    /** Opens the picker; `result` is there once it has closed. */
    async open(...request: Parameters<typeof picker.dialog.show>) {
      // An object, because the result arrives later: undefined means still open, null means
      // cancelled. Awaiting show() here would block until the picker closes.
      const opening: { result?: string[] | null } = {};
      void picker.dialog.show(...request).then((result) => {
        opening.result = result;
      });
      await wait(100);
      // Forgets what opening logged, so a test sees only what it caused itself.
      log.length = 0;
      return opening;
    },
    press(key: string, own: Partial<KeyboardEvent> = {}): Event {
      // Must be cancelable, or defaultPrevented would stay false.
      const event = Object.assign(new Event('keydown', { cancelable: true }), { key, ...own });
      window.dispatchEvent(event);
      return event;
    },
    /** An event of the pointer on the strip. */
    pointer(type: 'startDrag' | 'moveDrag' | 'endDrag', clientX: number, own: object = {}): void {
      const event = Object.assign(new Event(type), { pointerId: 1, button: 0, clientX, ...own });
      // Calls the carousel directly, without going through the strip's listeners.
      picker.carousel[type](event as unknown as PointerEvent);
    },
  };
}
