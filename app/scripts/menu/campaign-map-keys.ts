import { consumeKey, hasModifier, isConfirmKey } from '../runtime/dialog-keys';
import type { StartCarouselDeps } from './title/start-carousel-types';

export type CampaignMapKeysDeps = Pick<
  StartCarouselDeps,
  | 'document'
  | '_attractorReset'
  | '_canUseTestingShortcuts'
  | '_isBackActionKey'
  | 'closeCampaignWorldsScreen'
  | 'isCampaignPracticeMode'
  | 'isCampaignAdminSelection'
  | 'isCampaignWorldStartKey'
  | 'startSelectedCampaignWorld'
  | 'selectCampaignPracticeLevel'
  | 'selectCampaignPracticeWorld'
  | 'setCampaignPracticePopoverAction'
  | 'activateCampaignPracticePopoverAction'
  | 'startCampaignPracticeLevelByNumberKey'
  | 'campaignPracticeWorldSwitchDelta'
  | 'toggleCampaignUnlockAllPreview'
  | '_campaignPracticePopoverActionIdx'
  | '_campaignWorldAllowBack'
>;

const SIDEWAYS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };
const UPRIGHT: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 };

const isUnlockKey = (event: KeyboardEvent): boolean =>
  (event.key === 'l' || event.key === 'L') && !hasModifier(event);

/** The keys of the open campaign map. What it doesn't take goes on to everyone else. */
export function createCampaignMapKeys(deps: CampaignMapKeysDeps): (event: KeyboardEvent) => void {
  /** Takes the key; the menu is not idle then. */
  function take(event: KeyboardEvent, run: () => unknown): void {
    consumeKey(event);
    deps._attractorReset();
    run();
  }

  function toggleUnlocked(event: KeyboardEvent): void {
    consumeKey(event);
    if (event.repeat || !deps._canUseTestingShortcuts()) return;
    deps._attractorReset();
    deps.toggleCampaignUnlockAllPreview();
  }

  function goBack(): void {
    if (deps._campaignWorldAllowBack) deps.closeCampaignWorldsScreen();
  }

  /** On the practice map, and where an administrator picks any level: the keys move the selection. */
  function takeSelectionKey(event: KeyboardEvent): void {
    const { key } = event;
    const isPractice = deps.isCampaignPracticeMode();
    const sideways = SIDEWAYS[key];
    const upright = UPRIGHT[key];

    if (isPractice && /^\d$/.test(key)) {
      take(event, () => deps.startCampaignPracticeLevelByNumberKey(key));
    } else if (isUnlockKey(event) && deps._canUseTestingShortcuts()) {
      toggleUnlocked(event);
    } else if (sideways) {
      take(event, () => deps.selectCampaignPracticeLevel(sideways));
    } else if (upright) {
      take(event, () =>
        isPractice
          ? deps.setCampaignPracticePopoverAction(deps._campaignPracticePopoverActionIdx + upright)
          : deps.selectCampaignPracticeWorld(upright),
      );
    } else if (isConfirmKey(event)) {
      consumeKey(event);
      if (isPractice) deps.activateCampaignPracticePopoverAction();
      else deps.startSelectedCampaignWorld();
    } else if (deps._isBackActionKey(event)) {
      consumeKey(event);
      goBack();
    } else {
      const worlds = deps.campaignPracticeWorldSwitchDelta(event);
      if (worlds) take(event, () => deps.selectCampaignPracticeWorld(worlds));
    }
  }

  /** On the campaign's own map there is one way on, and nearly every key takes it. */
  function takeJourneyKey(event: KeyboardEvent): void {
    if (isUnlockKey(event)) toggleUnlocked(event);
    else if (deps._isBackActionKey(event)) take(event, goBack);
    else if (SIDEWAYS[event.key] || UPRIGHT[event.key] || deps.isCampaignWorldStartKey(event)) {
      take(event, () => {
        // It may still be held from the level before.
        if (!event.repeat) deps.startSelectedCampaignWorld();
      });
    }
  }

  /** Its pictures are still being loaded: nobody has seen it yet. */
  const isHidden = () => deps.document.querySelector('#campaign-worlds-screen.is-loading-art') !== null;

  return (event) => {
    if (isHidden() && !deps._isBackActionKey(event)) consumeKey(event);
    else if (deps.isCampaignPracticeMode() || deps.isCampaignAdminSelection()) takeSelectionKey(event);
    else takeJourneyKey(event);
  };
}
