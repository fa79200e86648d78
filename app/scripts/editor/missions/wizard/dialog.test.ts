// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import type { AuthoredMission } from '../../../game/outcome/types';
import { createKeyboardGuards } from '../../../input/keyboard-guards';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import type { DesignMode } from '../../document/types';
import { find, pointer, wizardDeps } from '../missions.fixture';
import { installMissionWizard, type MissionWizard, type OpenMissionWizard } from './dialog';
import { mountMissionWizardView, releaseMissionWizardView } from './markup';
import { createMissionWizardModel } from './model';

/**
 * Kept outside the tests so that `afterEach` can destroy it even when an expectation has failed
 * halfway.
 */
let wizard: MissionWizard | undefined;

/**
 * The view has to be mounted before the installation, which looks up its elements at once. The
 * returned spy receives the confirmed mission.
 */
function open(mode: DesignMode, existingMissions: AuthoredMission[], edited?: AuthoredMission) {
  const deps = wizardDeps(mode);
  const onConfirm = vi.fn();
  mountMissionWizardView(document);
  wizard = installMissionWizard(deps);
  (deps.window._openMissionWizard as OpenMissionWizard)(onConfirm, edited, { existingMissions });
  return onConfirm;
}

// The wizard goes before its view, because closing still works on the elements. Real timers come
// back here since one test replaces them.
afterEach(() => {
  wizard?.destroy();
  releaseMissionWizardView(document);
  vi.useRealTimers();
});

const ANY = { kind: 'any' };
const TRIO = { kind: 'double' };

// Each row gives the mode, the missions already in the list, the ids to click in order without
// their `mw-` prefix, and the mission expected on confirming. With no clicks, the row shows where
// the wizard opens: beside "any", "double", "simple" and "triple" no pair is left in single mode,
// so it starts with a combo of 2.
it.each<[DesignMode, AuthoredMission[], string, AuthoredMission]>([
  ['single', [], '', { kind: 'any', count: 8 }],
  ['coop', [ANY], '', { kind: 'simple', count: 8 }],
  ['single', [ANY, { kind: 'simple', team: true }], '', { kind: 'double', count: 3 }],
  [
    'single',
    [ANY, TRIO, { kind: 'simple' }, { kind: 'triple' }],
    '',
    { kind: 'combo', comboSize: 2, count: 1 },
  ],
  ['coop', [], 'btn-next assignee-host pill-air', { kind: 'air', count: 8 }],
  ['coop', [TRIO], 'btn-next pill-double', { kind: 'double', assignee: 'host', count: 3 }],
  ['coop', [], 'btn-next assignee-guest team-link', { kind: 'any', team: true, count: 8 }],
  ['coop', [], 'btn-next assignee-guest team-link team-link', { kind: 'any', assignee: 'guest', count: 8 }],
  [
    'coop',
    [],
    'type-item-combo btn-next pill-7 team-combo',
    { kind: 'combo', comboSize: 7, team: true, count: 1 },
  ],
  [
    'single',
    [{ kind: 'block', blockIdx: 'cross' }],
    'type-item-block btn-next block-card-cross',
    { kind: 'block', blockIdx: 'cross', linkSize: 'double', count: 3 },
  ],
])('in %s beside %j, "%s" makes %j', (mode, existing, clicks, mission) => {
  const onConfirm = open(mode, existing);
  for (const id of clicks.split(' ').filter(Boolean)) find(`#mw-${id}`).click();
  // The clicks leave the wizard on different steps, so Next is pressed until it gives way to
  // Confirm, three times at most.
  for (let step = 0; step < 3 && !find('#mw-btn-next').hidden; step++) find('#mw-btn-next').click();
  find('#mw-btn-confirm').click();
  expect(onConfirm.mock.calls).toEqual([[mission]]);
});

it('hands out every co-op mission once, and then none', () => {
  const missions: AuthoredMission[] = [];
  // A new model is needed for every mission, because a model collects the taken keys once, when it
  // is created.
  const next = () => createMissionWizardModel(wizardDeps('coop'), null, missions).mission();
  // The limit of 200 ends the loop if a mission were handed out again and again; the expected
  // total is 51 + 36 = 87.
  for (let mission = next(); mission && missions.length < 200; mission = next()) missions.push(mission);
  // Four sizes in four executions and the air pair, for any block and for two named ones; nine combos in four.
  expect(missions).toHaveLength(17 * 3 + 36);
});

it('repeats a held counter button up to 99', () => {
  vi.useFakeTimers();
  open('single', [], { kind: 'any', count: 95 });
  pointer(find('#mw-inc'), 'pointerdown');
  // The press itself steps from 95 to 96. The first repeat comes after 360 + 110 = 470 ms, so 469
  // ms still show 96 and one more shows 97. The next periods give 98 and 99, and the last finds
  // the counter at its end.
  const counts = [469, 1, 110, 110, 110].map((ms) => {
    vi.advanceTimersByTime(ms);
    return find('.mw-count').textContent;
  });
  expect(counts).toEqual(['96', '97', '98', '99', '99']);
  // The step that answered false has cleared the interval, although the button was never released.
  expect(vi.getTimerCount()).toBe(0);
  find('#mw-dec').click();
  expect(find('.mw-count').textContent).toBe('98');
});

it('leaves a held Enter to its counter buttons alone, which the browser then clicks on and on', () => {
  open('single', [], ANY);
  const no = () => false;
  const guards = createKeyboardGuards({
    ...{ window: window as unknown as RuntimeWindow, document, navigator },
    ...{ isDesktopApp: no, isShortcutBlocked: no, canUseTestingShortcuts: no, isPlaying: no },
  });
  // Registered in the capture phase and ahead of the guards, yet expected to stay silent, so the
  // guards have to stop the event before it gets to the document.
  const others = vi.fn();
  document.addEventListener('keydown', others, true);
  guards.bind();
  // `dispatchEvent` answers false once a listener has prevented the default, so true means that
  // the browser may still turn the key into a click.
  const isLeft = (id: string) =>
    find(id).dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true }),
    );
  const left = ['#mw-inc', '#mw-dec', '#mw-btn-confirm'].map(isLeft);
  guards.release();
  document.removeEventListener('keydown', others, true);
  expect(left).toEqual([true, true, false]);
  expect(others).not.toHaveBeenCalled();
});

it('leaves the keyboard on its buttons at either end of the steps, where one of them is hidden', () => {
  open('single', []);
  const press = (id: string) => {
    find(id).focus();
    find(id).click();
    return document.activeElement?.id;
  };
  // The second Next reaches the last step, where Next is hidden and Confirm takes the focus. The
  // second Back returns to the first step, where Back is invisible and Next takes it.
  const reached = ['next', 'next', 'back', 'back'].map((name) => press(`#mw-btn-${name}`));
  expect(reached).toEqual(['mw-btn-next', 'mw-btn-confirm', 'mw-btn-back', 'mw-btn-next']);
});

it('keeps Escape to itself while it is open, and confirms nothing', () => {
  const onConfirm = open('single', [], ANY);
  const behind = vi.fn();
  const pressEscape = () =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  document.body.addEventListener('keydown', behind);
  // A click within the card must not count as one on the backdrop. If it closed the dialog, the
  // first Escape would already reach `behind`.
  find('.mw-card').click();
  pressEscape();
  expect(behind).not.toHaveBeenCalled();
  expect(find('#mission-wizard').classList.contains('mw-active')).toBe(false);
  // With the dialog closed the key is no longer held back, so the same listener now hears it.
  pressEscape();
  expect(behind).toHaveBeenCalledOnce();
  expect(onConfirm).not.toHaveBeenCalled();
});

it('keeps the mission when a press on one of its buttons ends beside the dialog, where a click closes it', () => {
  open('single', []);
  const root = find('#mission-wizard');
  // Both rounds send the click to the backdrop and differ only in where the press began: on Next
  // the dialog stays open, on the backdrop itself it closes.
  const openAfter = [find('#mw-btn-next'), root].map((pressed) => {
    pointer(pressed, 'pointerdown');
    root.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    return root.classList.contains('mw-active');
  });
  expect(openAfter).toEqual([true, false]);
});
