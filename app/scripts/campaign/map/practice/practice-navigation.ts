/*
 * Turns keys, pointer hits and gamepad input into a choice of level or world on the practice map,
 * and starts what was chosen. The session holds that choice: a selecting method first writes it
 * through choose, then moves the pawn, brings the route into view and asks for the popover a frame
 * later. The popover view and the start action read the choice back from the session, so the
 * writing has to come first. A move that isn't possible shakes an element of the map instead.
 */
import { clamp } from '../../../rules/numbers';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { CampaignMapWorld } from '../../campaign-map-worlds';
import type { CampaignProgress } from '../../campaign-progress';
import type { CampaignSessionState, PracticeSelectionKind } from '../../campaign-session-state';
import {
  cardOfWorld,
  cardsIn,
  MAP_CLASS,
  mapViewport,
  routeIn,
  stepOfLevel,
  stepsIn,
  unmark,
} from '../map-hooks';
import { prefersReducedMotion } from '../reduced-motion';
import { animateHop, displacementOf, type PawnDisplacement } from '../route/pawn-hop';
import type {
  CampaignPracticeNavigation,
  CampaignPracticePopoverView,
  CampaignRouteFocus,
  LevelPracticeStartOptions,
  PracticeStartOptions,
  WorldForLevel,
} from '../types';
import { type PracticeSelection, stepAlongRoute } from './practice-step-rule';

export interface CampaignPracticeNavigationDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame'>,
    Pick<CampaignRouteFocus, 'focusCampaignRouteOnSelected'> {
  /**
   * Has to be the same session that the popover view reads, because choose writes the selection
   * here and showKeyboard looks it up there.
   */
  session: CampaignSessionState;
  popoverView: CampaignPracticePopoverView;
  /**
   * Stands in for a world's level count when the world doesn't carry one.
   */
  levelsPerWorld: number;
  /** With the boss encounter once it is due. */
  getCampaignMapWorlds(): readonly CampaignMapWorld[];
  isCampaignPracticeMode(): boolean;
  campaignMaxUnlockedGlobalLevel(): number;
  campaignWorldForGlobalLevel: WorldForLevel;
  campaignWorldStartGlobalLevel: CampaignProgress['worldStartGlobalLevel'];
  campaignTotalLevels(): number;
  canUseCampaignUnlockPreview(): boolean;
  setCampaignPracticeInputMode: CampaignPracticePopoverView['setInputMode'];
  setCampaignWorldAccent(world: CampaignMapWorld): void;
  updateCampaignWorldHint(world: CampaignMapWorld): void;
  playCampaignPracticeAdvanceSound(): void;
  playMenuConfirmSound(): void;
  startPracticeWorld(worldId: number, options: PracticeStartOptions): unknown;
  startPracticeLevel(globalLevel: number, options: LevelPracticeStartOptions): unknown;
}

const HOP = { duration: 440, height: 28, peak: { at: 0.5, left: 0.5 } };
const NUDGE = 12;
/**
 * Index of the popover's second button. Index 0 is practice without upgrades.
 */
const WITH_UPGRADES = 1;
const SELECTED = 'is-selected';
const PLAYER_LEVEL = 'is-player-level';
const DENIED = 'is-denied';

const isLocked = (element: Element): boolean => element.classList.contains('is-locked');

/** One hop at a time; a finished one leaves nothing behind. */
function createHopSlot() {
  let running: Animation | undefined;
  const cancel = () => {
    // The slot is emptied before the animation is cancelled, so nothing that runs on cancelling
    // still sees it as the current hop.
    const animation = running;
    running = undefined;
    animation?.cancel();
  };
  return {
    cancel,
    run(element: HTMLElement, displacement: PawnDisplacement) {
      cancel();
      const animation = animateHop(element, { ...HOP, ...displacement });
      running = animation;
      // A finish that arrives after a newer hop has begun no longer matches the running one, and
      // so can't cancel it.
      if (animation) animation.onfinish = () => animation === running && cancel();
    },
  };
}

/** The player's choice of a world or a level on the practice map. */
export function createCampaignPracticeNavigation(
  deps: CampaignPracticeNavigationDeps,
): CampaignPracticeNavigation {
  const { document, session, popoverView } = deps;
  const pawnHop = createHopSlot();
  const popoverHop = createHopSlot();

  const map = () => mapViewport(document);
  const isPreview = () => session.unlockAllPreview && deps.canUseCampaignUnlockPreview();
  // The list of worlds is fetched anew on each call, since the boss encounter joins it later.
  const startOf = (world: CampaignMapWorld) =>
    deps.campaignWorldStartGlobalLevel(deps.getCampaignMapWorlds(), world.id);
  const selectedWorld = () => deps.getCampaignMapWorlds().find(({ id }) => id === session.selectedWorldId);

  /** The boss encounter has no levels. It stands under the number after the last one. */
  function highestSelectableLevel(): number {
    // With 30 levels and the boss on the map the answer is 31. Without the boss it is the highest
    // unlocked level, or 30 in the preview.
    const highest = isPreview() ? deps.campaignTotalLevels() : deps.campaignMaxUnlockedGlobalLevel();
    const hasBoss = deps.getCampaignMapWorlds().some(({ finalEncounter }) => finalEncounter);
    return hasBoss ? Math.max(highest, deps.campaignTotalLevels() + 1) : highest;
  }

  // A world opens with its first level: one that starts at level 11 can be chosen once the highest
  // selectable level is 11 or more.
  const isSelectable = (world: CampaignMapWorld): boolean =>
    Boolean(world.finalEncounter) || isPreview() || startOf(world) <= highestSelectableLevel();

  function cancelPawnJump(): void {
    pawnHop.cancel();
    popoverHop.cancel();
  }

  /** Answers the hop that started, if one did. */
  function movePawnToLevel(globalLevel: number): PawnDisplacement | undefined {
    const pawn = map()?.querySelector<HTMLElement>(`.${MAP_CLASS.pawn}`);
    if (!pawn) return;
    const step = stepOfLevel(map(), globalLevel);
    const platform = step?.querySelector<HTMLElement>(`.${MAP_CLASS.platform}`);
    // Has to be read before the toggle below overwrites the mark. A pawn that comes back onto the
    // map has no visible place to hop from.
    const wasOffMap = pawn.classList.contains('is-off-map');
    pawn.classList.toggle('is-off-map', !platform);
    // Without a platform the pawn keeps its old parent and is just marked as off the map. On the
    // platform it already stands on, there is nothing to move.
    if (!platform || platform === pawn.parentElement) return;

    // The move itself happens inside this callback. The pawn's old step has to be found before the
    // append, because afterwards closest would answer the new one.
    const displacement = displacementOf(pawn, () => {
      cancelPawnJump();
      pawn.closest(`.${MAP_CLASS.step}`)?.classList.remove(PLAYER_LEVEL);
      step?.classList.add(PLAYER_LEVEL);
      platform.append(pawn);
    });
    // The pawn has already moved by now, and only the animation is left out. Answering nothing
    // also keeps the popover from hopping.
    if (wasOffMap || prefersReducedMotion(document)) return;
    pawnHop.run(pawn, displacement);
    return displacement;
  }

  /** A frame later, when the selection's marks and places hold. */
  function showPopoverSoon(hop?: PawnDisplacement): void {
    deps.requestFrame(() => {
      // Has to come before the check below, since it decides which step carries the open mark. A
      // locked step gets none, and for a world the mark is on the card, so in both cases no
      // popover hops.
      popoverView.showKeyboard();
      const step = hop && stepOfLevel(map(), session.practiceSelectedGlobalLevel);
      const popover =
        step?.classList.contains('is-keyboard-open') &&
        step.querySelector<HTMLElement>(`:scope > .${MAP_CLASS.popover}`);
      if (hop && popover) popoverHop.run(popover, hop);
    });
  }

  function showWorldOf(world: CampaignMapWorld | null): void {
    // Without a world the level still changes, while the selected world, its accent and its hint
    // stay as they were.
    if (!world) return;
    session.selectedWorldId = world.id;
    deps.setCampaignWorldAccent(world);
    deps.updateCampaignWorldHint(world);
  }

  function choose(kind: PracticeSelectionKind, globalLevel: number, world: CampaignMapWorld | null): void {
    session.practiceSelectionKind = kind;
    session.practiceSelectedGlobalLevel = globalLevel;
    // Fitting the index to a popover with a single button can lower it to 0. Going back to the
    // player's last pick with each new selection undoes that.
    session.practicePopoverActionIdx = session.practiceLastPopoverActionIdx;
    showWorldOf(world);
  }

  const bringIntoView = () => void deps.focusCampaignRouteOnSelected({ animate: true });

  function nudgeCampaignPracticeDenied(delta = 1): void {
    const direction = delta < 0 ? -1 : 1;
    // Forwards, the first step past the limit shakes, or else the first locked card. Backwards, it
    // is the first locked step, or else the card of the selected world.
    const target =
      direction > 0
        ? (stepOfLevel(map(), highestSelectableLevel() + 1) ?? cardsIn(map()).find(isLocked))
        : (stepsIn(map()).find(isLocked) ?? cardOfWorld(map(), session.selectedWorldId));
    if (!target) return;
    target.style.setProperty('--practice-denied-x', `${direction * NUDGE}px`);
    target.classList.remove(DENIED);
    // Reading the width forces a layout between removing and adding the class. Without it the
    // browser would merge the two changes, and a repeated nudge wouldn't restart the animation.
    void target.offsetWidth;
    target.classList.add(DENIED);
    target.addEventListener('animationend', function end(event) {
      // The event bubbles, so an animation that ends inside the target arrives here too. It must
      // not use up the listener, which is why the listener removes itself by hand.
      if (event.target !== target) return;
      target.removeEventListener('animationend', end);
      target.classList.remove(DENIED);
    });
  }

  // Answers false so that a caller can nudge and report the failed move in one return.
  function deny(direction: number): false {
    nudgeCampaignPracticeDenied(direction);
    return false;
  }

  function nextSelection(direction: 1 | -1): PracticeSelection | null {
    const isPractice = deps.isCampaignPracticeMode();
    const highest = highestSelectableLevel();
    // Outside practice the boss's number is out of reach: with 30 levels and the boss, the limit
    // is 31 in practice and 30 elsewhere.
    const limit = isPractice ? highest : Math.min(highest, deps.campaignTotalLevels());
    // A missing or unreadable level counts as 1, and one beyond the limit is pulled back to it
    // before the step is taken.
    const current = clamp(Number(session.practiceSelectedGlobalLevel) || 1, 1, limit);
    if (isPractice) {
      const { practiceSelectionKind: kind } = session;
      const span = { ...deps.campaignWorldForGlobalLevel(current), worlds: deps.getCampaignMapWorlds() };
      return stepAlongRoute(kind, current, direction, span, { limit, startOf });
    }
    // Outside practice the selection goes from level to level by number, without stopping at
    // worlds.
    const globalLevel = current + direction;
    if (globalLevel < 1 || globalLevel > limit) return null;
    const { world } = deps.campaignWorldForGlobalLevel(globalLevel);
    return world && { kind: 'level', globalLevel, world };
  }

  function selectCampaignPracticeLevel(step: number, { deferPopover = false } = {}): boolean {
    deps.setCampaignPracticeInputMode('keyboard');
    const direction = step < 0 ? -1 : 1;
    // A longer step is walked one at a time until one is denied. With three places left, a step of
    // 5 moves three times, nudges once and still answers true. The popover opens once at the end,
    // without a hop.
    if (Math.abs(step) > 1) {
      let moved = 0;
      while (moved < Math.abs(step) && selectCampaignPracticeLevel(direction, { deferPopover: true }))
        moved++;
      if (moved > 0 && !deferPopover) showPopoverSoon();
      return moved > 0;
    }
    const next = nextSelection(direction);
    if (!next) return deny(direction);
    // The session is written before anything is shown, because the popover finds its step through
    // it.
    choose(next.kind, next.globalLevel, next.world);
    const hop = movePawnToLevel(next.globalLevel);
    bringIntoView();
    if (!deferPopover) showPopoverSoon(hop);
    deps.playCampaignPracticeAdvanceSound();
    return true;
  }

  function markOnly(selected: HTMLElement): void {
    // Steps and cards are cleared together, so that a level and a world are never both marked on
    // the route.
    const route = selected.closest(`.${MAP_CLASS.route}`) ?? routeIn(map());
    unmark([...stepsIn(route), ...cardsIn(route)], SELECTED);
    selected.classList.add(SELECTED);
  }

  function startChosen(start: (options: PracticeStartOptions) => unknown, canUpgrade = true): void {
    // The choice is read at the moment of starting, so it follows the button that is marked then.
    // The confirm sound belongs to a start without upgrades.
    const chooseUpgrades = session.practicePopoverActionIdx === WITH_UPGRADES;
    if (!chooseUpgrades) deps.playMenuConfirmSound();
    start({ chooseUpgrades: chooseUpgrades && canUpgrade });
  }

  return {
    selectCampaignPracticeLevel,
    nudgeCampaignPracticeDenied,
    cancelPawnJump,
    showCampaignPracticeKeyboardPopover: () => popoverView.showKeyboard(),

    selectCampaignPracticeWorld(step, { deferPopover = false } = {}) {
      deps.setCampaignPracticeInputMode('keyboard');
      const candidates = deps.getCampaignMapWorlds().filter(isSelectable);
      // Is -1 when the selected world isn't among the candidates. The step is then counted from
      // the first one.
      const position = candidates.findIndex(({ id }) => id === session.selectedWorldId);
      // With three candidates and the last selected, a step of 1 gives 3, is held at 2 and so
      // counts as denied below. A step of 0 chooses the same world again.
      const target = clamp(Math.max(0, position) + step, 0, candidates.length - 1);
      const world = candidates[target];
      if (!world) return false;
      if (target === position && step !== 0) return deny(step);
      const globalLevel = startOf(world);
      choose('world', globalLevel, world);
      movePawnToLevel(globalLevel);
      bringIntoView();
      if (!deferPopover) showPopoverSoon();
      deps.playCampaignPracticeAdvanceSound();
      return true;
    },

    selectCampaignPracticeDot(dot, { lockedNudge = false } = {}) {
      const globalLevel = Number(dot?.dataset.globalLevel ?? Number.NaN);
      if (!dot || !Number.isFinite(globalLevel)) return false;
      // Compared before choose overwrites the level, or it would never differ.
      const isChange = globalLevel !== session.practiceSelectedGlobalLevel;
      deps.setCampaignPracticeInputMode('keyboard');
      choose('level', globalLevel, deps.campaignWorldForGlobalLevel(globalLevel).world);
      markOnly(dot);
      const hop = movePawnToLevel(globalLevel);
      bringIntoView();
      showPopoverSoon(hop);
      // A locked dot can be selected too, but it stays silent, and the popover view opens nothing
      // above it.
      if (isChange && !isLocked(dot)) deps.playCampaignPracticeAdvanceSound();
      if (lockedNudge) nudgeCampaignPracticeDenied();
      return true;
    },

    selectCampaignPracticeWorldCard(card, { lockedNudge = false } = {}) {
      if (!card) return false;
      const worldId = Number(card.dataset.worldId);
      const world = deps.getCampaignMapWorlds().find(({ id }) => id === worldId);
      // Unlike a locked dot, a locked card doesn't take over the selection: the call ends with a
      // nudge towards its side of the selected world.
      if (!world || lockedNudge || !isSelectable(world)) {
        return deny(worldId < session.selectedWorldId ? -1 : 1);
      }
      // Going from a level to its own world's card counts as a change, so the kind is compared as
      // well as the world.
      const isChange = session.practiceSelectionKind !== 'world' || session.selectedWorldId !== worldId;
      deps.setCampaignPracticeInputMode('keyboard');
      const globalLevel = startOf(world);
      choose('world', globalLevel, world);
      markOnly(card);
      movePawnToLevel(globalLevel);
      bringIntoView();
      showPopoverSoon();
      if (isChange) deps.playCampaignPracticeAdvanceSound();
      return true;
    },

    setCampaignPracticePopoverAction(index) {
      deps.setCampaignPracticeInputMode('keyboard');
      // The boss encounter has a single button, so its index stays 0. An index that isn't a number
      // becomes 0 too.
      const action = clamp(Number(index) || 0, 0, selectedWorld()?.finalEncounter ? 0 : 1);
      const isChange = action !== session.practicePopoverActionIdx;
      // Both indexes are written before the popover is shown, because syncAction marks the button
      // by the first and choose restores it from the second.
      session.practicePopoverActionIdx = action;
      session.practiceLastPopoverActionIdx = action;
      popoverView.showKeyboard();
      popoverView.syncAction();
      if (isChange) deps.playCampaignPracticeAdvanceSound();
    },

    activateCampaignPracticePopoverAction() {
      if (session.practiceSelectionKind === 'world') {
        const world = selectedWorld();
        if (!world || !(world.finalEncounter || startOf(world) <= highestSelectableLevel())) {
          nudgeCampaignPracticeDenied();
          return;
        }
        startChosen((options) => deps.startPracticeWorld(world.id, options), !world.finalEncounter);
        return;
      }
      const globalLevel = session.practiceSelectedGlobalLevel;
      const step = stepOfLevel(map(), globalLevel);
      // Whether a level may start is read from the step's mark on the map. A level without a step
      // there is denied as well.
      if (!step || isLocked(step)) nudgeCampaignPracticeDenied();
      else startChosen((options) => deps.startPracticeLevel(globalLevel, options));
    },

    startCampaignPracticeLevelByNumberKey(key) {
      if (!deps.isCampaignPracticeMode() || !/^[0-9]$/.test(key)) return false;
      // Key 0 stands for the tenth level of the world.
      const number = Number(key) || 10;
      const world = selectedWorld() ?? deps.getCampaignMapWorlds()[0];
      // From here on the answer is true even when nothing starts: it tells that the key was taken,
      // not that a level began.
      if (!world) return true;
      // In a world that starts at level 11, key 3 gives 11 + 3 - 1 = 13.
      const globalLevel = startOf(world) + number - 1;
      // The boss encounter has no numbered levels.
      const levelCount = world.finalEncounter ? 0 : world.levelCount || deps.levelsPerWorld;
      // Both limits are needed: key 9 in a world of eight levels would otherwise reach into the
      // next world, even if that one is unlocked.
      if (number > levelCount || globalLevel > highestSelectableLevel()) {
        nudgeCampaignPracticeDenied();
        return true;
      }
      deps.setCampaignPracticeInputMode('keyboard');
      session.practiceSelectedGlobalLevel = globalLevel;
      // A number key starts with upgrades whatever was chosen before, and the popover will offer
      // that way first from now on.
      session.practicePopoverActionIdx = WITH_UPGRADES;
      session.practiceLastPopoverActionIdx = WITH_UPGRADES;
      showWorldOf(world);
      bringIntoView();
      deps.playCampaignPracticeAdvanceSound();
      deps.startPracticeLevel(globalLevel, { chooseUpgrades: true });
      return true;
    },

    campaignPracticeWorldSwitchDelta(event) {
      if (event.key === 'Tab') return event.shiftKey ? -1 : 1;
      // PageUp and PageDown switch worlds when the event carries the gamepad mark. From a plain
      // keyboard they answer 0.
      if (!('_qvGamepadSynthetic' in event && event._qvGamepadSynthetic)) return 0;
      if (event.key === 'PageDown') return 1;
      return event.key === 'PageUp' ? -1 : 0;
    },

    campaignLevelDotFromPointerEvent(event) {
      const selector = `.${MAP_CLASS.step}`;
      // The target may be a node without closest, such as the document, hence the optional call.
      const around = (event.target as Element | null)?.closest?.<HTMLElement>(selector);
      if (around) return around;
      // When something else covers the step, the elements under the pointer are searched from the
      // topmost down.
      const beneath = document.elementsFromPoint?.(event.clientX, event.clientY) ?? [];
      return beneath.find((element): element is HTMLElement => element.matches(selector)) ?? null;
    },
  };
}
