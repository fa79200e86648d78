// @vitest-environment happy-dom
import { afterEach, describe, expect, it, vi } from 'vitest';
import { enter, find, mountConfig, openConfig, point, press } from './config.fixture';

/**
 * Already in the authored form, with the block given by id and every field filled in, so a mission
 * that passes through the panel can be compared as it stands.
 */
const blockMission = (blockIdx: string) => ({ kind: 'block', blockIdx, linkSize: 'simple', count: 2 });
/**
 * Writes the clipboard entry directly, which lets a test start from a form that the copy buttons
 * need not produce.
 */
const keep = (clip: unknown) => localStorage.setItem('qv_editor_specials_clipboard', JSON.stringify(clip));

// The page and the local storage outlive a test, so panel markup or a copied clip would otherwise
// leak into the next one.
afterEach(() => {
  document.body.replaceChildren();
  localStorage.clear();
});

describe('render and read', () => {
  it('leaves what the designer has not touched as it is stored', () => {
    // 7000 ms is below the shortest limit and is shown as 15 s, yet the level keeps 7000. The 400
    // stays as well, although the slider stands for 397. The column count of 8 is added because
    // the level had none.
    const { level } = openConfig({ timeMs: 7000, fallMs: 400 });
    expect(find('#cfg-time-sec-val').textContent).toBe('15 s');
    expect(level()).toEqual({ id: 1, cols: 8, timeMs: 7000, fallMs: 400, missions: [], coopMissions: [] });
  });

  it('reads nothing from a panel that was never filled', () => {
    const { config, level } = mountConfig({ missions: [blockMission('bomb')] });
    // The panel is mounted but not rendered. Without the check for a blank panel, its empty
    // mission list would replace the bomb mission.
    config._readConfigPanel();
    expect(level()).toEqual({ id: 1, missions: [blockMission('bomb')] });
  });

  it('writes only the touched control into both variants', () => {
    // Scope 'all' writes to both variants. Their different fall times, 250 and 500, show that the
    // untouched speed is not carried across.
    const { level } = openConfig({ fallMs: 250, coopConfig: { fallMs: 500 } }, { scope: 'all' });
    enter('#cfg-max-types', 9);
    expect(level()).toMatchObject({ maxTypes: 9, fallMs: 250, coopConfig: { maxTypes: 9, fallMs: 500 } });
  });

  it('gives a co-op variant a time limit although its level has none', () => {
    const { level, render } = openConfig({ timeUnlimited: true }, { scope: 'coop' });
    enter('#cfg-time-sec', 60);
    render();
    expect(find('#cfg-time-sec-val').textContent).toBe('60 s');
    // The 60 s above proves that the co-op variant no longer counts as unlimited, since that flag
    // would win over its time. The level's own flag must stay.
    expect(level().timeUnlimited).toBe(true);
  });

  it('makes one undo step of a drag, also when another slider loses the focus to it', () => {
    const { level, history } = openConfig({ maxTypes: 8 });
    point(find('#cfg-max-types'), 'pointerdown');
    // The blur arrives after the press has opened a history group. If it closed that group, the
    // three values would become separate steps and one undo would not lead back to 8.
    find('#cfg-fall-ms').dispatchEvent(new Event('blur'));
    for (const variety of [9, 10, 11]) enter('#cfg-max-types', variety);
    point(find('#cfg-max-types'), 'pointerup');
    expect(level().maxTypes).toBe(11);
    history.undo();
    expect(level().maxTypes).toBe(8);
  });

  it('takes a slider from a finger that lets it go, and not from one that scrolls the panel', () => {
    const { level, history } = openConfig({ timeMs: 240_000 });
    const slider = find<HTMLInputElement>('#cfg-time-sec');
    // Plays one touch from press to the given end event and returns the slider, its label, the
    // stored time and whether there is something to undo.
    const touch = (end: string) => {
      point(slider, 'pointerdown', { pointerType: 'touch' });
      enter('#cfg-time-sec', 555);
      point(slider, end, { pointerType: 'touch' });
      return [slider.value, find('#cfg-time-sec-val').textContent, level().timeMs, history.canUndo()];
    };
    // A cancelled touch goes back to 240 and leaves no undo step, although 555 was shown in
    // between. The second touch therefore starts from 240 again.
    expect(touch('pointercancel')).toEqual(['240', '240 s', 240_000, false]);
    expect(touch('pointerup')).toEqual(['555', '555 s', 555_000, true]);
  });

  it("leaves the next level its own time when a finger still lay on the last one's slider", () => {
    const { level, render } = openConfig({ timeMs: 240_000 });
    const slider = find('#cfg-time-sec');
    point(slider, 'pointerdown', { pointerType: 'touch' });
    enter('#cfg-time-sec', 555);
    // Changing the time and rendering stands in for switching levels during a touch. The render
    // also sets the slider's default value, so the cancel goes back to 60 and not to 240.
    level().timeMs = 60_000;
    render();
    point(slider, 'pointercancel', { pointerType: 'touch' });
    expect([slider.value, level().timeMs]).toEqual(['60', 60_000]);
  });

  it('switches to the co-op missions by arrow key', () => {
    openConfig({ missions: [], coopMissions: [{ kind: 'air', count: 1 }] }, { scope: 'all' });
    press(find('#cfg-mission-mode-single'), 'ArrowRight');
    expect(find('.cfg-mission-chip').dataset.kind).toBe('air');
    expect(document.activeElement?.id).toBe('cfg-mission-mode-coop');
  });

  it('adds one mission for one click when the markup of the last visit is bound again', () => {
    const { session, mount, level } = openConfig();
    // Confirms at once, so each call of the wizard adds one mission and a doubled click listener
    // would show up as two.
    const wizard = vi.fn((confirm) => confirm(blockMission('bomb')));
    Object.assign(window, { _openMissionWizard: wizard });
    session.release();
    // Mounted twice on the markup that the released session had already bound, which covers both a
    // later visit and a repeated mount.
    mount();
    mount();
    find('#cfg-add-mission').click();
    expect(level().missions).toEqual([blockMission('bomb')]);
  });
});

describe('the clipboard', () => {
  it('carries parameters to a later visit, keeps the variety that missions need, and is one undo step', () => {
    openConfig({ maxTypes: 2, fallMs: 250, timeMs: 0 });
    find('#cfg-copy-params').click();
    // Removes the first panel but not the local storage, through which the copied parameters reach
    // the second visit.
    document.body.replaceChildren();

    const { level, history } = openConfig({ timeUnlimited: true, missions: [blockMission('heart')] });
    expect(find('#cfg-paste-specials').disabled).toBe(true);
    find('#cfg-paste-params').click();
    // The copied variety is 2, but the heart mission needs 7, so the paste ends at 7. The pasted
    // time of 0 already means unlimited, and the old flag is removed.
    expect(level()).toMatchObject({ maxTypes: 7, fallMs: 250, timeMs: 0 });
    expect(level()).not.toHaveProperty('timeUnlimited');
    history.undo();
    expect(level()).not.toHaveProperty('fallMs');
  });

  it('refuses specials, stored in the older form, that starve a co-op mission', () => {
    // The older form has no `type` and `data` around the settings. It switches off bomb, which the
    // co-op mission needs, so the paste must be refused as a whole.
    keep({ allowedSpecials: { bomb: false } });
    const { screen, level } = openConfig(
      { missions: [], coopMissions: [blockMission('bomb')] },
      { scope: 'all' },
    );
    find('#cfg-paste-specials').click();
    expect(screen.cards).toEqual(['• Level: editor.inconsistentSpecialInactive']);
    expect(level()).not.toHaveProperty('allowedSpecials');
  });

  it('pastes missions into the shown list only', () => {
    keep({ type: 'missions', data: [] });
    const { level } = openConfig({ missions: [blockMission('bomb')] }, { scope: 'all' });
    // Pasting follows the mission mode that is shown. The empty clip goes to the co-op list, and
    // the bomb mission in the other list shows that it was left alone.
    find('#cfg-mission-mode-coop').click();
    find('#cfg-paste-missions').click();
    expect(level()).toMatchObject({ missions: [blockMission('bomb')], coopMissions: [] });
  });
});
