/** The popover beside a reached level's practice button, and the start of that practice. */
import { createCampaignPracticePopoverMarkup } from '../../campaign/map/practice/practice-popover-markup';
import { findStartScreen } from '../../menu/child-screens';
import { returnFocus } from '../../runtime/start-screen';
import type { PublicWorld } from '../catalog-types';
import { communityRunData } from '../runs/campaign-run';
import type { ReachedLevels } from '../runs/level-progress';
import { escapeMarkup } from '../social-markup';
import type { CommunityRuntimePorts } from '../visit-ports';
import type { PracticeOptions } from './catalog-ports';
import type { LevelAutoScroll } from './level-auto-scroll';
import type { PreviewedLevel } from './level-preview';
import { popoverPlace } from './popover-place';

/**
 * These two are the positions of the buttons in the popover; Tab swaps them by 1 - index, so they
 * have to stay 0 and 1.
 */
const PLAIN = 0;
const WITH_UPGRADES = 1;
const IN_PLACE = { preventScroll: true };

export interface CommunityLevelPracticeDeps
  extends Pick<
    CommunityRuntimePorts,
    'document' | 'console' | 'translate' | 'rectToBodyRect' | 'playConfirm'
  > {
  window: Pick<Window, 'addEventListener'>;
  /** The world's page. */
  detail: HTMLElement;
  world: PublicWorld;
  progress: Pick<ReachedLevels, 'canPractice'>;
  levelName: CommunityRuntimePorts['levelDisplayName'];
  localizedText: CommunityRuntimePorts['localizedContentText'];
  sketchMarkup(world: PublicWorld, level: PreviewedLevel, published: boolean): string;
  /** May answer a promise of the launch. */
  startWorld(world: PublicWorld, name: string, levelNumber: number, options: PracticeOptions): unknown;
  showUpgrades: CommunityRuntimePorts['showPracticeUpgrades'];
  cancelUpgrades(): void;
  cancelLaunch(): void;
  autoScroll: LevelAutoScroll;
  /** Whether the page is still the open one. */
  isCurrent(): boolean;
}

export interface CommunityLevelPractice {
  /** True when the popover took the key. */
  handleKey(event: KeyboardEvent): boolean;
  buttonOf(levelNumber: number): HTMLElement | null;
  /** The page's rows were replaced, and the popover's button with them. */
  afterRender(options?: { restoreFocus?: boolean }): void;
  /** Something else comes before the page: the popover goes, and a choice of upgrades doesn't bring it back. */
  giveWay(): void;
  /** Also cancels a start under way. */
  release(): void;
}

export function createCommunityLevelPractice(deps: CommunityLevelPracticeDeps): CommunityLevelPractice {
  const { document, detail, world, autoScroll, translate } = deps;
  const worldName = deps.localizedText(world.name);
  const list = detail.querySelector('.online-level-list');
  const listeners = new AbortController();
  const { signal } = listeners;
  /** By level: the cards last confirmed for it. */
  const rememberedCards = new Map<number, string[]>();
  let popover: HTMLElement | null = null;
  // Kept after closing, so that a cancelled choice of upgrades can open the popover at the same
  // button again.
  let anchor: HTMLElement | null = null;
  let selectedLevel = 0;
  let actionIndex = PLAIN;
  /** What a start is waiting for. There is never more than one. */
  let busy: 'choosing' | 'launching' | null = null;
  /** Counts how often the page has made way. */
  let waysGiven = 0;

  const isWanted = () => !signal.aborted && deps.isCurrent();
  const canPractice = (levelNumber: number) => deps.progress.canPractice(world, levelNumber);
  // Level numbers start at 1 and the array at 0: level 3 is levels[2]. A missing one reads as an
  // empty level.
  const level = (): PreviewedLevel => world.levels?.[selectedLevel - 1] ?? {};
  const levelName = () => deps.levelName(level(), selectedLevel - 1);
  const buttonOf = (levelNumber: number) =>
    detail.querySelector<HTMLElement>(`.online-level-practice[data-practice-level="${levelNumber}"]`);

  // Made once for the page. The callbacks read the selected level and action when the popover is
  // built, so both must be set before build().
  const markup = createCampaignPracticePopoverMarkup({
    levelDisplayName: levelName,
    levelCells: () => null,
    lastActionIndex: () => actionIndex,
    levelSketchMarkup: () => deps.sketchMarkup(world, level(), true),
    escHtml: escapeMarkup,
    t: translate,
  });

  // Builds the popover without attaching it. Its buttons call start() directly, while the keys get
  // there through the remembered action.
  function build(): HTMLElement {
    const holder = document.createElement('div');
    holder.innerHTML = markup.level({ name: worldName }, level(), selectedLevel);
    const made = holder.firstElementChild as HTMLElement;
    made.classList.add('online-practice-popover');
    made.style.setProperty('--world-accent-rgb', detail.style.getPropertyValue('--wc-action'));
    made.setAttribute('role', 'dialog');
    made.setAttribute('aria-label', `${translate('campaignWorlds.practice')} · ${levelName()}`);
    made.querySelector('.practice-popover-world-title')?.setAttribute('title', worldName);
    made.querySelector('.practice-level-name')?.setAttribute('title', levelName());
    for (const button of made.querySelectorAll('.practice-level-btn'))
      button.addEventListener('click', () => start(button.hasAttribute('data-practice-start-upgrades')));
    return made;
  }

  // Also works with no popover open. Callers pass resume: false when another popover, a start or
  // the release follows, so that the list doesn't begin its countdown in between.
  function close({ focus = false, resume = true } = {}): void {
    popover?.remove();
    popover = null;
    anchor?.setAttribute('aria-expanded', 'false');
    // A button that a new render has removed can't take the focus.
    if (focus && anchor?.isConnected) anchor.focus(IN_PLACE);
    if (resume) autoScroll.resume?.();
  }

  // Needs the popover in the document, since its size is measured there. It runs on each scroll
  // and resize too, and closes the popover once the button is gone or popoverPlace finds no place
  // for it.
  function position(): void {
    if (!popover) return;
    const edges = (element: Element) => deps.rectToBodyRect(element.getBoundingClientRect());
    const place =
      anchor?.isConnected &&
      list &&
      popoverPlace(edges(anchor), edges(list), popover.offsetWidth, popover.offsetHeight);
    if (!place) {
      close();
      return;
    }
    popover.style.left = `${place.left}px`;
    popover.style.top = `${place.top}px`;
    popover.style.setProperty('--practice-tail-x', `${place.tailX}px`);
    popover.classList.toggle('is-below', place.isBelow);
  }

  // Marks and focuses one button. The index outlives the popover, so the next one opens with the
  // same action selected.
  function selectAction(index: number): void {
    actionIndex = index;
    popover?.querySelectorAll<HTMLElement>('.practice-level-btn').forEach((button, own) => {
      button.classList.toggle('is-selected', own === index);
      if (own === index) button.focus(IN_PLACE);
    });
  }

  function open(button: HTMLElement | null): void {
    const levelNumber = Number(button?.dataset.practiceLevel);
    // Without a button the level number is NaN, but the first test ends it before that matters.
    // While a start is under way no second popover may open.
    if (!button || busy || !isWanted() || !canPractice(levelNumber)) return;
    // Has to come before the anchor changes, so that the old button is the one marked as
    // collapsed.
    close({ resume: false });
    anchor = button;
    selectedLevel = levelNumber;
    autoScroll.pause?.();
    // Attached first, then placed, then focused: neither measuring nor focusing works on an
    // element outside the document.
    popover = document.body.appendChild(build());
    anchor.setAttribute('aria-expanded', 'true');
    position();
    selectAction(actionIndex);
    deps.playConfirm();
  }

  /** Null when the player thought better of it. */
  async function chooseCards(): Promise<string[] | null> {
    busy = 'choosing';
    const cards = await deps.showUpgrades(selectedLevel, {
      targetWorldName: worldName,
      targetLevelName: levelName(),
      targetData: communityRunData([world]),
      initialSelectedIds: rememberedCards.get(selectedLevel) ?? [],
    });
    // An empty choice is an array and is remembered as such; only null, a cancelled choice, leaves
    // the earlier cards in place.
    if (cards && isWanted()) rememberedCards.set(selectedLevel, cards);
    return cards;
  }

  async function launch(practiceCards: string[]): Promise<void> {
    // Asked again, because the page may have closed or the progress changed while the player chose
    // cards.
    if (!isWanted() || !canPractice(selectedLevel)) return;
    deps.playConfirm();
    busy = 'launching';
    await deps.startWorld(world, worldName, selectedLevel, { practice: true, practiceCards });
  }

  // Runs one start from the closed popover through the optional choice of cards to the launch. It
  // catches what either throws, so callers needn't wait for it or handle a rejection.
  async function start(withUpgrades: boolean): Promise<void> {
    if (busy || !canPractice(selectedLevel)) return;
    actionIndex = withUpgrades ? WITH_UPGRADES : PLAIN;
    close({ resume: false });
    // If this is 2 now and giveWay() raises the counter to 3 during the choice, the popover stays
    // away afterwards.
    const startedIn = waysGiven;
    // Stays true when something throws, so a failed start offers the popover again, as a cancelled
    // choice does. Once launch() has returned, it doesn't come back.
    let offersAgain = true;
    try {
      const cards = withUpgrades ? await chooseCards() : [];
      if (cards) await launch(cards);
      offersAgain = !cards;
    } catch (error) {
      deps.console.error('Community practice could not start', error);
    }
    // Must be cleared before open(), which refuses while a start is busy.
    busy = null;
    if (offersAgain && startedIn === waysGiven) open(anchor);
    // A game hides the menu.
    if (!signal.aborted && !popover && findStartScreen(document)?.style.display !== 'none')
      autoScroll.resume?.();
  }

  const back = () => close({ focus: true });
  // Enter and Space go by the remembered action and not by the focused element.
  const confirm = () => start(actionIndex === WITH_UPGRADES);
  const previous = () => selectAction(PLAIN);
  const next = () => selectAction(WITH_UPGRADES);
  const keys = new Map<string, () => unknown>([
    ['Escape', back],
    ['Backspace', back],
    ['Enter', confirm],
    [' ', confirm],
    ['Tab', () => selectAction(1 - actionIndex)],
    ['ArrowUp', previous],
    ['ArrowLeft', previous],
    ['ArrowDown', next],
    ['ArrowRight', next],
  ]);

  // Listens in the capture phase, so a handler further down can't hide the press. The anchor is
  // spared: its click opens the popover anew, without a close and a resumed list in between.
  function onPress({ target }: Event): void {
    if (popover && ![popover, anchor].some((own) => own?.contains(target as Node))) close();
  }

  function onClick({ target }: Event): void {
    const button = (target as Element).closest<HTMLElement>('.online-level-practice');
    // No popover opens where the list fades out, and the wheel may have moved a selected button out of sight.
    button?.scrollIntoView({ block: 'nearest' });
    open(button);
  }

  detail.addEventListener('click', onClick, { signal });
  document.addEventListener('pointerdown', onPress, { signal, capture: true });
  deps.window.addEventListener('resize', position, { signal });
  list?.addEventListener('scroll', position, { signal, passive: true });

  return {
    buttonOf,
    handleKey(event) {
      // With no popover open, keys pass through untouched.
      const act = popover && keys.get(event.key);
      if (!act) return false;
      event.preventDefault();
      // Keeps listeners that come later from acting on the same key, such as leaving the page on
      // Escape.
      event.stopImmediatePropagation();
      act();
      return true;
    },
    // Looks for the selected level among the new rows. An open popover is rebuilt at the new
    // button, or closed if there is none; with no popover open, only the focus can be given back.
    afterRender({ restoreFocus = false } = {}) {
      const button = buttonOf(selectedLevel);
      // When the level has no button now, the old one stays as the anchor, and position() notices
      // that it is detached.
      anchor = button ?? anchor;
      if (popover && !button) close({ resume: false });
      else if (popover) open(button);
      else if (restoreFocus) returnFocus(button);
      // Makes up for the close above, which didn't resume. A start under way keeps the list still.
      if (!busy && !popover) autoScroll.resume?.();
    },
    giveWay() {
      // Counts even with no popover open, because a pending start compares this number when its
      // wait ends.
      waysGiven += 1;
      if (busy === 'choosing') deps.cancelUpgrades();
      if (popover) close();
    },
    // The abort comes first: it makes isWanted() false, so a choice that still resolves can
    // neither launch nor reopen. The state of the start is read before it is cleared, as it tells
    // what to cancel.
    release() {
      listeners.abort();
      if (busy === 'choosing') deps.cancelUpgrades();
      if (busy === 'launching') deps.cancelLaunch();
      busy = null;
      close({ resume: false });
      rememberedCards.clear();
    },
  };
}
