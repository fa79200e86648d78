/*
 * Joins the main menu's selection, play layer, actions, back handling and keys into one object,
 * and ties them to whatever menu markup is mounted. Pointer moves select an item and clicks
 * activate it, through listeners that come and go with the markup, while the key listener sits on
 * the document until disposal. The `left` record carries the selected action and the state of the
 * play layer from a release to the next bind. Screens that close back to the menu hand control to
 * focusMenuAfterReturn, which is also published on the window.
 */
import {
  type AchievementNotifications,
  installAchievementNotifications,
} from '../../achievements/achievement-notifications';
import { type AchievementService, getAchievementRuntime } from '../../achievements/achievement-service';
import { createAchievementsScreen } from '../../achievements/achievements-screen';
import { extendPorts } from '../../runtime/extend-ports';
import { isPointerHidden } from '../../runtime/hidden-pointer';
import { findStartScreen, isStartScreenShown } from '../child-screens';
import { createMenuActions } from '../menu-actions';
import { createMenuBack } from '../menu-back';
import { createMenuKeys } from '../menu-keys';
import { createMenuSelection } from '../menu-selection';
import { createPlayLayer } from '../play-layer';
import type { StartCarousel, StartCarouselDeps } from './start-carousel-types';

/** A window that was in the background takes the focus late. */
const FOCUS_ATTEMPTS_MS = [0, 80, 180];

/** A step that fails is no reason to leave the others out. */
function attempt(step: () => unknown): void {
  try {
    step();
  } catch {}
}

/** Awards go to whoever is signed in, and to nobody in the administrators' mode. */
function setUpAchievements(deps: StartCarouselDeps): {
  achievements: AchievementService;
  notifications: AchievementNotifications;
} {
  const { window, document } = deps;
  const achievements = getAchievementRuntime(window);
  // Both settings are functions that read `deps` when called, so a player who signs in later, or a
  // mode switched on later, counts without another set-up.
  achievements.setUserReader(() => deps._googleUser);
  achievements.setAwardPolicy(() => !deps._canUseTestingShortcuts());
  const notifications = installAchievementNotifications({
    window,
    document,
    achievements,
    language: deps.language,
    translate: deps.t,
  });
  void achievements.syncSteam();
  return { achievements, notifications };
}

/**
 * Builds all the parts, binds to a menu if one is already mounted, and then sets the ready flag on
 * the window. A missing menu is no failure: the keys listen anyway, and a later bind() attaches
 * the pointer.
 */
export function createStartCarousel(deps: StartCarouselDeps): StartCarousel {
  const { window, document, startTimeout } = deps;
  /** Where the player was when the menu last left the page. */
  const left = { action: 'play', isPlayOpen: false };
  // NaN equals nothing, itself included, so the very first pointer event never counts as resting.
  const pointer = { x: Number.NaN, y: Number.NaN };
  // Holds the abort handle for both pointer listeners. Null means that no menu is bound, which
  // release() relies on.
  let listening: AbortController | null = null;

  const { achievements, notifications } = setUpAchievements(deps);
  // focusMenuAfterReturn is hoisted and can be handed over here, but it uses `selection` and
  // `actions`, which are set further down. Calling it before they exist would throw.
  const classicScreen = deps.createClassicScreen({
    window,
    document,
    translate: deps.t,
    achievements,
    apiBase: deps.EDITOR_API,
    fetchAuthenticated: deps.fetchClassicLevels,
    isAdmin: deps._canUseTestingShortcuts,
    onRecord: deps.submitClassicRecord,
    recordPlayTime: deps.recordClassicPlayTime,
    handleFullscreenShortcut: deps._handleFullscreenShortcut,
    noteDevice: (device) => deps._setControlInputMode('keyboard', { pointer: device === 'mouse' }),
    stopAttractor: deps._attractorStop,
    // Looked up on each call, because the music may be null or replaced between a pause and its
    // resume.
    pauseMusic: () => deps.ZUZeziz?.pause(),
    resumeMusic: () => deps.ZUZeziz?.resume(),
    returnFocus: focusMenuAfterReturn,
  });
  const achievementsScreen = createAchievementsScreen({
    window,
    document,
    achievements,
    language: deps.language,
    translate: deps.t,
    stopAttractor: deps._attractorStop,
    resetAttractor: deps._attractorReset,
    playConfirm: deps.playMenuConfirmSound,
    playAdvance: deps.playCampaignPracticeAdvanceSound,
    returnFocus: focusMenuAfterReturn,
  });

  const selection = createMenuSelection({
    document,
    computedStyle: deps.computedStyle,
    playMoveSound: deps.playCampaignPracticeAdvanceSound,
  });
  const playLayer = createPlayLayer({
    document,
    startTimeout,
    cancelTimeout: deps.cancelTimeout,
    selection,
    cancelPendingCommunityOpen: deps._cancelPendingCommunityOpen,
    resetAttractor: deps._attractorReset,
    syncItemLayout: deps._syncMainMenuIconLayout,
    translate: deps.t,
  });
  const actions = createMenuActions(
    extendPorts(deps, { selection, playLayer, classicScreen, achievementsScreen }),
  );
  const goBack = createMenuBack(extendPorts(deps, { classicScreen, playLayer }));
  const isBusy = () => playLayer.isAnimating || actions.isLaunching;

  // Does nothing unless the start screen is shown. Otherwise it drops a pending launch, rebuilds
  // the selection at once and leaves the focus to the timers.
  function focusMenuAfterReturn(): void {
    const startScreen = findStartScreen(document);
    if (!isStartScreenShown(startScreen)) return;
    actions.abandonLaunch();
    selection.rebuild();
    // With a tabindex of -1 a script can focus the screen, while the Tab key passes it by.
    if (!startScreen.hasAttribute('tabindex')) startScreen.tabIndex = -1;
    // A control inside the start screen that kept the focus would pass the `contains` check below,
    // and the screen itself would never get it.
    (document.activeElement as HTMLElement | null)?.blur?.();
    const desktop = window.QuorravelDesktop;
    const focus = () => {
      // In its own page, it would lose it: the DOS game has one.
      if (!document.hasFocus()) attempt(() => window.focus());
      // A screen that has come back meanwhile keeps the focus where it has put it.
      if (!startScreen.contains(document.activeElement))
        attempt(() => startScreen.focus({ preventScroll: true }));
      attempt(() => desktop?.refocusGame?.());
    };
    // The tries run after 0, 80 and 180 ms. Once the start screen has the focus, the later ones
    // leave it there, since an element contains itself.
    for (const delay of FOCUS_ATTEMPTS_MS) startTimeout(focus, delay);
  }

  const itemUnder = (event: Event): HTMLElement | undefined =>
    selection.items.find((item) => item.contains(event.target as Node | null));

  // The position is stored before any early return, so that a move which selects nothing still
  // serves as the comparison for the next event.
  function followPointer(event: PointerEvent): void {
    const isResting = event.clientX === pointer.x && event.clientY === pointer.y;
    Object.assign(pointer, { x: event.clientX, y: event.clientY });
    const item = itemUnder(event);
    // Items that move under a resting mouse don't take the selection from the keys, nor does one that is only nudged.
    if (isResting || isPointerHidden(document) || actions.isLaunching || !item || item === selection.selected)
      return;
    deps._attractorReset();
    selection.selectItem(item);
  }

  // Selects before activating, because activation works on the selection and a click may land on
  // an item that no pointer move has selected.
  function takeClick(event: Event): void {
    const item = itemUnder(event);
    if (isBusy() || !item) return;
    deps._attractorReset();
    selection.selectItem(item);
    actions.activateSelected();
  }

  // Can be called repeatedly: the old listeners are aborted first, so one click never activates
  // twice.
  function bind(): boolean {
    listening?.abort();
    listening = null;
    const menu = document.getElementById('start-menu');
    if (!menu) return false;
    listening = new AbortController();
    const { signal } = listening;
    menu.addEventListener('pointermove', followPointer, { signal });
    menu.addEventListener('click', takeClick, { signal });
    if (left.isPlayOpen) playLayer.setOpen(true, { animate: false, preferredAction: left.action });
    else selection.rebuild(left.action);
    return true;
  }

  // The place is noted only while bound. A second release would otherwise read the cleared
  // selection and overwrite, say, 'settings' with 'play'. For the same reason the reading comes
  // before clear() and reset().
  function release(): void {
    if (listening) {
      left.action = selection.selected?.dataset.action ?? 'play';
      left.isPlayOpen = playLayer.isOpen;
    }
    listening?.abort();
    listening = null;
    selection.clear();
    playLayer.reset();
    actions.abandonLaunch();
  }

  const takeKey = createMenuKeys(
    extendPorts(deps, {
      selection,
      playLayer,
      isBusy,
      goBack,
      activateSelected: actions.activateSelected,
    }),
  );
  // Not tied to the abort signal, so it outlives release() and has to be removed by hand in
  // dispose().
  document.addEventListener('keydown', takeKey);
  bind();
  window._startCarouselReady = true;
  window._focusMainMenuAfterReturn = focusMenuAfterReturn;

  function dispose(): void {
    release();
    document.removeEventListener('keydown', takeKey);
    achievementsScreen.dispose();
    notifications.dispose();
  }

  return { rebuild: selection.rebuild, focusMenuAfterReturn, bind, release, dispose };
}
