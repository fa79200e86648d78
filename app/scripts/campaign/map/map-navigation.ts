/*
 * Turns keys and clicks on the map into calls on the injected dependencies, and keeps no state of
 * its own. The mode is asked anew for each event: an auto race map swallows the input, practice
 * and the administrator's preview let the player choose, and the plain campaign map goes on into
 * the world. Choosing by key takes two steps: `selectionAction` finds the action, and
 * `selectByKey` consumes the event before running it. How far an event is stopped differs by
 * branch: `consumeKey` takes it from other listeners, while a bare `preventDefault` leaves it to
 * them.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { CampaignSessionState } from '../campaign-session-state';
import { isMapOpen, MAP_CLASS } from './map-hooks';
import type {
  CampaignMapNavigation,
  CampaignPracticeNavigation,
  CampaignPracticePopoverView,
  LevelPracticeStartOptions,
  PracticeStartOptions,
} from './types';

export interface CampaignMapNavigationDeps
  extends Pick<
    CampaignPracticeNavigation,
    | 'selectCampaignPracticeLevel'
    | 'selectCampaignPracticeWorld'
    | 'setCampaignPracticePopoverAction'
    | 'activateCampaignPracticePopoverAction'
    | 'campaignPracticeWorldSwitchDelta'
    | 'selectCampaignPracticeDot'
    | 'selectCampaignPracticeWorldCard'
    | 'campaignLevelDotFromPointerEvent'
  > {
  document: Document;
  session: Pick<CampaignSessionState, 'practicePopoverActionIdx'>;
  isCampaignPracticeMode(): boolean;
  /** The map departs by itself. */
  isAutoRaceMap(): boolean;
  /** An administrator chooses among all levels on the campaign map. */
  isAdminCampaignSelection(): boolean;
  _canUseTestingShortcuts(): boolean;
  setCampaignPracticeInputMode: CampaignPracticePopoverView['setInputMode'];
  /** The player is there: the main menu's show has to wait. */
  _attractorReset(): void;
  toggleCampaignUnlockAllPreview(): unknown;
  startPracticeWorld(worldId: number, options?: PracticeStartOptions): unknown;
  startPracticeLevel(globalLevel: number, options?: LevelPracticeStartOptions): unknown;
  startSelectedCampaignWorld(): unknown;
  closeCampaignWorldsScreen(): unknown;
  canGoBack(): boolean;
  _isBackActionKey(event: KeyboardEvent): boolean;
  isCampaignWorldStartKey(event: KeyboardEvent): boolean;
  getAudioCtx(): unknown;
}

type KeyAction = () => unknown;

const isArrow = (key: string): boolean => key.startsWith('Arrow');

/** Keys and clicks on the open map. In practice they choose; on the campaign map they go on into the world. */
export function createCampaignMapNavigation(deps: CampaignMapNavigationDeps): CampaignMapNavigation {
  function goBack(): void {
    if (deps.canGoBack()) deps.closeCampaignWorldsScreen();
  }

  // A named function, because `selectByKey` compares the action with it to recognise a held key.
  function togglePreview(): void {
    deps._attractorReset();
    deps.toggleCampaignUnlockAllPreview();
  }

  /** What a key does where levels are chosen; nothing for a key that isn't ours. */
  function selectionAction(event: KeyboardEvent): KeyAction | null {
    const isPreview = deps.isAdminCampaignSelection();
    // The index isn't bounded here: at 0, ArrowUp asks the popover for action -1 and ArrowDown for
    // 1.
    const worldOrAction = (delta: number) =>
      isPreview
        ? deps.selectCampaignPracticeWorld(delta)
        : deps.setCampaignPracticePopoverAction(deps.session.practicePopoverActionIdx + delta);
    switch (event.key) {
      case 'l':
      case 'L':
        // Without the right to it the key has no action and isn't consumed, unless it is the back
        // key.
        return deps._canUseTestingShortcuts() ? togglePreview : null;
      case 'ArrowRight':
        return () => deps.selectCampaignPracticeLevel(1);
      case 'ArrowLeft':
        return () => deps.selectCampaignPracticeLevel(-1);
      case 'ArrowDown':
        return () => worldOrAction(1);
      case 'ArrowUp':
        return () => worldOrAction(-1);
      case 'Enter':
      case ' ':
        // Handed over bare and later called without `deps` in front, so these two can't rely on
        // `this`.
        return isPreview ? deps.startSelectedCampaignWorld : deps.activateCampaignPracticePopoverAction;
    }
    // Reached by keys without a case above; a delta of 0 means no switch.
    const worldDelta = deps.campaignPracticeWorldSwitchDelta(event);
    return worldDelta ? () => deps.selectCampaignPracticeWorld(worldDelta) : null;
  }

  function selectByKey(event: KeyboardEvent): void {
    const action = selectionAction(event);
    if (!action) {
      // Asked last, so a key that has an action here doesn't go back.
      if (!deps._isBackActionKey(event)) return;
      consumeKey(event);
      goBack();
      return;
    }
    consumeKey(event);
    // A held key would flip the preview back and forth; the arrows may repeat.
    if (event.repeat && action === togglePreview) return;
    deps.setCampaignPracticeInputMode('keyboard');
    action();
  }

  function continueByKey(event: KeyboardEvent): void {
    const isPreviewKey = event.key.toLowerCase() === 'l';
    const isBack = deps._isBackActionKey(event);
    // These keys are consumed even when they then do nothing, such as L without the right to the
    // preview.
    if (isPreviewKey || isBack || isArrow(event.key)) {
      consumeKey(event);
      deps._attractorReset();
      // It may still be held from the level before.
      if (event.repeat) return;
      if (isBack) goBack();
      else if (!isPreviewKey) deps.startSelectedCampaignWorld();
      else if (deps._canUseTestingShortcuts()) deps.toggleCampaignUnlockAllPreview();
      return;
    }
    if (!deps.isCampaignWorldStartKey(event)) return;
    // The default is stopped for a held key too, but the event travels on to other listeners.
    event.preventDefault();
    deps._attractorReset();
    if (event.repeat) return;
    deps.startSelectedCampaignWorld();
  }

  function clickInPreview(event: MouseEvent, card: HTMLElement | null): void {
    const step = deps.campaignLevelDotFromPointerEvent(event);
    if (!step && !card) return;
    event.preventDefault();
    if (step) deps.selectCampaignPracticeDot(step);
    else deps.selectCampaignPracticeWorldCard(card);
  }

  /** The way to start that was clicked in a popover. */
  function clickedStart(target: Element | null): KeyAction | null {
    const button = target?.closest<HTMLElement>(`.${MAP_CLASS.popoverButton}`);
    if (!button) return null;
    const owner = (name: string) => button.closest<HTMLElement>(`.${name}`)?.dataset;
    // The number comes from the element around the button. In a card with world 2 this is 2, and
    // `globalLevel` is NaN if no level surrounds the button; the attribute found below decides
    // which of the two is used.
    const worldId = Number(owner(MAP_CLASS.card)?.worldId);
    const globalLevel = Number(owner(MAP_CLASS.step)?.globalLevel);
    const { practiceWorldStartUpgrades, practiceWorldStart, practiceStartUpgrades, practiceStart } =
      button.dataset;
    // The attributes can stand without a value, so their presence counts; a test for truth would
    // miss them.
    if (practiceWorldStartUpgrades !== undefined) {
      return () => deps.startPracticeWorld(worldId, { chooseUpgrades: true });
    }
    if (practiceWorldStart !== undefined) return () => deps.startPracticeWorld(worldId);
    if (practiceStartUpgrades !== undefined) {
      return () => deps.startPracticeLevel(globalLevel, { chooseUpgrades: true });
    }
    return practiceStart === undefined ? null : () => deps.startPracticeLevel(globalLevel);
  }

  function clickInPractice(event: MouseEvent, target: Element | null, card: HTMLElement | null): void {
    deps.setCampaignPracticeInputMode('pointer');
    const start = clickedStart(target);
    if (start) {
      consumeKey(event);
      deps._attractorReset();
      start();
      return;
    }
    const step = deps.campaignLevelDotFromPointerEvent(event);
    // The level decides if one was clicked, otherwise the card; with neither it is false.
    const lockedNudge = (step ?? card)?.classList.contains('is-locked') ?? false;
    if (step) {
      consumeKey(event);
      deps.selectCampaignPracticeDot(step, { lockedNudge });
    } else if (card) {
      // Unlike a click on a level, this one is left to other listeners.
      deps.selectCampaignPracticeWorldCard(card, { lockedNudge });
    }
  }

  return {
    handleCampaignWorldScreenKeydown(event) {
      const startScreen = deps.document.getElementById('start-screen');
      // Keys are left alone while the map is closed or the start screen is hidden.
      if (!isMapOpen(deps.document) || startScreen?.style.display === 'none') return;
      if (deps.isAutoRaceMap()) consumeKey(event);
      else if (deps.isCampaignPracticeMode() || deps.isAdminCampaignSelection()) selectByKey(event);
      else continueByKey(event);
    },

    handleCampaignWorldScreenClick(event) {
      if (deps.isAutoRaceMap()) {
        consumeKey(event);
        return;
      }
      const target = event.target as Element | null;
      const card = target?.closest<HTMLElement>(`.${MAP_CLASS.card}`) ?? null;
      const isPractice = deps.isCampaignPracticeMode();
      // Asked before the modes part, so the map's way back works in the preview as well; the
      // practice control counts in practice alone.
      if (
        target?.closest('[data-campaign-map-back]') ||
        (isPractice && target?.closest('[data-campaign-practice-back]'))
      ) {
        consumeKey(event);
        deps._attractorReset();
        goBack();
      } else if (deps.isAdminCampaignSelection()) {
        clickInPreview(event, card);
      } else if (isPractice) {
        clickInPractice(event, target, card);
      } else {
        consumeKey(event);
        deps._attractorReset();
        // Called while the click is being handled, as browsers tie the start of sound to a user
        // gesture.
        deps.getAudioCtx();
        deps.startSelectedCampaignWorld();
      }
    },
  };
}
