/*
 * Runs keys and clicks through the map's handlers and compares a text log of what came out.
 * `setup` answers the questions about the mode with fixed values, and a proxy turns the remaining
 * dependencies into recorders. `send` adds how the event was treated and empties the log, so an
 * expected string such as `startPracticeLevel 7, consumed` is the whole effect of one event. The
 * tables repeat inputs across modes, since the mode decides which branch gets them.
 */
import { expect, it, vi } from 'vitest';
import { createStagePage } from '../../game/stage/stage-page.fixture';
import { type CampaignMapNavigationDeps, createCampaignMapNavigation } from './map-navigation';

type Mode = 'campaign' | 'practice' | 'preview' | 'auto';

const MARKUP = `<div id="start-screen" class="campaign-worlds-open">
  <span data-campaign-map-back></span>
  <div class="campaign-world-card" data-world-id="2">
    <button class="practice-level-btn" data-practice-world-start-upgrades></button>
  </div>
  <div class="campaign-level-dot is-locked" data-global-level="7">
    <button class="practice-level-btn" data-practice-start></button>
  </div><p></p></div>`;

function setup(mode: Mode, { back = true, admin = false } = {}) {
  const { document, find } = createStagePage(MARKUP);
  const calls: string[] = [];
  const answers: Partial<Record<string, unknown>> = {
    document,
    session: { practicePopoverActionIdx: 0 },
    isCampaignPracticeMode: () => mode === 'practice',
    isAutoRaceMap: () => mode === 'auto',
    isAdminCampaignSelection: () => mode === 'preview',
    _canUseTestingShortcuts: () => admin,
    canGoBack: () => back,
    _isBackActionKey: ({ key }: KeyboardEvent) => key === 'Escape',
    isCampaignWorldStartKey: ({ altKey, key }: KeyboardEvent) => !altKey && key !== 'Dead',
    campaignPracticeWorldSwitchDelta: ({ key }: KeyboardEvent) => (key === 'Tab' ? 1 : 0),
    campaignLevelDotFromPointerEvent: ({ target }: MouseEvent) =>
      (target as Element).closest('.campaign-level-dot'),
    // This and the next two are empty so that their calls stay out of the log, which is compared
    // as a whole.
    setCampaignPracticeInputMode() {},
    _attractorReset() {},
    getAudioCtx() {},
  };
  // A name without an answer becomes a recorder, made afresh on each read, that returns undefined.
  const deps = new Proxy(answers, {
    get: (known, name: string) =>
      known[name] ??
      ((...values: unknown[]) => {
        // Elements are logged by class and other values as JSON, so a call with 2 and an options
        // object reads `startPracticeWorld 2 {"chooseUpgrades":true}`.
        const shown = values.map((value) => (value as HTMLElement)?.className ?? JSON.stringify(value));
        calls.push([name, ...shown].join(' '));
      }),
  });
  const navigation = createCampaignMapNavigation(deps as unknown as CampaignMapNavigationDeps);

  /** What happened, and whether anybody else saw the event. */
  function send(handle: (event: never) => void, values: object): string {
    const event = { preventDefault: vi.fn(), stopImmediatePropagation: vi.fn(), ...values };
    handle(event as never);
    // Added after the handler has returned, so `consumed` stands last even where the handler
    // consumes before it acts. `prevented` means that other listeners still get the event.
    if (event.stopImmediatePropagation.mock.calls.length > 0) calls.push('consumed');
    else if (event.preventDefault.mock.calls.length > 0) calls.push('prevented');
    // Hands the log over and empties it, so one `setup` can send several events.
    return calls.splice(0).join(', ');
  }
  return {
    press: (key: string, more = {}) =>
      send(navigation.handleCampaignWorldScreenKeydown, { key, repeat: false, ...more }),
    click: (selector: string) => send(navigation.handleCampaignWorldScreenClick, { target: find(selector) }),
  };
}

const start = 'startSelectedCampaignWorld';

// The popover action starts at 0, so ArrowDown asks for 1. On the campaign map ArrowUp is consumed
// but Tab merely prevented, and a repeat of either starts nothing. L without the right to the
// preview is consumed there, but left alone in practice.
it.each<[Mode, string, string, object?]>([
  ['campaign', 'ArrowUp', `${start}, consumed`],
  ['campaign', 'Tab', `${start}, prevented`],
  ['campaign', 'ArrowUp', 'consumed', { repeat: true }],
  ['campaign', 'Tab', 'prevented', { repeat: true }],
  ['campaign', 'Enter', '', { altKey: true }],
  ['campaign', 'Dead', ''],
  ['campaign', 'L', 'consumed'],
  ['campaign', 'Escape', 'closeCampaignWorldsScreen, consumed'],
  ['practice', 'ArrowRight', 'selectCampaignPracticeLevel 1, consumed'],
  ['practice', 'ArrowDown', 'setCampaignPracticePopoverAction 1, consumed'],
  ['practice', 'Tab', 'selectCampaignPracticeWorld 1, consumed'],
  ['practice', ' ', 'activateCampaignPracticePopoverAction, consumed'],
  ['practice', 'Escape', 'closeCampaignWorldsScreen, consumed'],
  ['practice', 'l', ''],
  ['preview', 'ArrowDown', 'selectCampaignPracticeWorld 1, consumed'],
  ['preview', 'Enter', `${start}, consumed`],
  ['auto', 'Escape', 'consumed'],
])('on the %s map, %s does “%s”', (mode, key, expected, more) => {
  expect(setup(mode).press(key, more)).toBe(expected);
});

it('switches the administrators’ preview once for a held key, and goes back only where there is a way', () => {
  for (const mode of ['campaign', 'practice'] as const) {
    const { press } = setup(mode, { admin: true, back: false });
    expect(press('l')).toBe('toggleCampaignUnlockAllPreview, consumed');
    expect(press('l', { repeat: true })).toBe('consumed');
    expect(press('Escape')).toBe('consumed');
  }
});

// The numbers come from the elements around the buttons: 2 from the card, 7 from the level dot.
// The dot is locked and the card isn't, hence the two values of `lockedNudge`; in practice a click
// on the dot is consumed and one on the card is not.
it.each<[Mode, string, string]>([
  ['campaign', 'p', `${start}, consumed`],
  ['campaign', '[data-campaign-map-back]', 'closeCampaignWorldsScreen, consumed'],
  ['auto', '[data-campaign-map-back]', 'consumed'],
  ['preview', 'p', ''],
  ['preview', '.campaign-world-card', 'selectCampaignPracticeWorldCard campaign-world-card, prevented'],
  ['practice', 'p', ''],
  [
    'practice',
    '[data-practice-world-start-upgrades]',
    'startPracticeWorld 2 {"chooseUpgrades":true}, consumed',
  ],
  ['practice', '[data-practice-start]', 'startPracticeLevel 7, consumed'],
  [
    'practice',
    '.campaign-level-dot',
    'selectCampaignPracticeDot campaign-level-dot is-locked {"lockedNudge":true}, consumed',
  ],
  [
    'practice',
    '.campaign-world-card',
    'selectCampaignPracticeWorldCard campaign-world-card {"lockedNudge":false}',
  ],
])('on the %s map, a click on %s does “%s”', (mode, selector, expected) => {
  expect(setup(mode).click(selector)).toBe(expected);
});
