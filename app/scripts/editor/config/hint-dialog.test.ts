// @vitest-environment happy-dom
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { EditorLevel } from '../document/types';
import { mutableLevelVariant } from '../document/variants';
import { enter, find, press } from './config.fixture';
import { createEditorLevelHintDialog } from './hint-dialog';

const FIELD = '#editor-level-hint-input';

/**
 * Mounts one level row and opens the dialog on it. The interface language starts as Spanish while
 * the hint exists only in English, so a test can tell which language was written.
 */
function openHint(hint?: { en: string }, source = 'keyboard') {
  document.body.innerHTML = `<div id="editor-tree">
    <div class="editor-level-item" data-world="w" data-level="1"><button class="hint"></button></div></div>`;
  const level: EditorLevel = { id: 1, hint };
  const screen = { language: 'es', markDirty: vi.fn() };
  const dialog = createEditorLevelHintDialog({
    document,
    window,
    // Runs the callback at once, so the focus has already moved when `open` or `close` returns.
    requestFrame: (callback) => callback(),
    isReadOnly: () => false,
    getCurrentLevelId: () => 1,
    selectLevel: vi.fn(),
    // Answers from the argument and not from the level, so it still gives the opening text after
    // an edit.
    getHint: () => hint?.en ?? '',
    levelForHint: () => level,
    scopeModes: () => ['single', 'coop'],
    getLanguage: () => screen.language,
    mutableLevelVariant,
    markDirty: screen.markDirty,
    renderLevels: vi.fn(),
    applyI18n: vi.fn(),
    controlInputSource: () => source,
    setGamepadModalRoot: vi.fn(),
    gamepadModalSetFocus: vi.fn(),
    isBackActionKey: ({ key }) => key === 'Escape',
  });
  // Without this the key listener on the shared window would outlive the test and react in the
  // next one.
  onTestFinished(dialog.destroy);
  dialog.open('w', 1);
  return { level, screen };
}

describe('the hint dialog', () => {
  it('stores the text in every variant, under the language of its opening', () => {
    const { level, screen } = openHint({ en: 'Dig' });
    // The language changes while the dialog is open, yet the text must land under `es`, and
    // without its outer spaces.
    screen.language = 'zh-CN';
    enter(FIELD, ' Cava ');
    press(find(FIELD), 'Enter');
    const hint = { en: 'Dig', es: 'Cava' };
    expect(level).toMatchObject({ hint, coopConfig: { hint } });
    expect(document.activeElement).toBe(find('.hint'));
  });

  it.each(['keyboard', 'gamepad'])('gives way to what is typed next by %s', (source) => {
    openHint({ en: 'Dig' }, source);
    const field = find(FIELD);
    expect([field.selectionStart, field.selectionEnd]).toEqual([0, 3]);
    // With a controller, the field has to be confirmed before the on-screen keyboard opens.
    expect(document.activeElement === field).toBe(source === 'keyboard');
  });

  it('marks no button but the one with the focus', () => {
    openHint({ en: 'Dig' });
    // Focusing Save marks it; moving on to the close button must clear that mark without setting
    // another.
    for (const id of ['btn-level-hint-save', 'btn-level-hint-close']) find(`#${id}`).focus();
    expect(document.querySelector('.editor-exit-kb-selected')).toBeNull();
  });

  // The first two attempts leave the dialog open, as the later ones need its field. The third
  // closes it without marking the document as changed.
  it('saves neither blanks, nor a half-composed text, nor the text it opened with', () => {
    const { screen } = openHint({ en: 'Dig' });
    enter(FIELD, '  ');
    press(find(FIELD), 'Enter');
    enter(FIELD, 'wa');
    press(find(FIELD), 'Enter', { isComposing: true });
    enter(FIELD, 'Dig');
    press(find(FIELD), 'Enter');
    expect(find(FIELD)).toBeNull();
    expect(screen.markDirty).not.toHaveBeenCalled();
  });

  it('deletes by keyboard, and lets no key through', () => {
    const { level } = openHint({ en: 'Dig' });
    const behind = vi.fn();
    document.addEventListener('keydown', behind, { once: true });
    // ArrowDown goes from the field to Save, `d` steps round the end to Delete, and the space
    // presses it.
    for (const key of ['ArrowDown', 'd', ' ']) press(document.activeElement ?? document, key);
    // The co-op variant stays behind as an empty object, since asking for a variant to write to
    // creates it.
    expect(level).toEqual({ id: 1, coopConfig: {} });
    expect(behind).not.toHaveBeenCalled();
  });

  it('leaves the keys to the on-screen keyboard that is open over it', () => {
    openHint({ en: 'Dig' }, 'gamepad');
    const heard: string[] = [];
    document.body.insertAdjacentHTML('beforeend', '<div id="virtual-keyboard-overlay" class="active"></div>');
    // Hearing Escape here shows that the dialog did not stop the event, and the field still being
    // there shows that it did not close.
    document.addEventListener('keydown', ({ key }) => heard.push(key), { once: true });
    press(document.body, 'Escape');
    expect([heard, find(FIELD).value]).toEqual([['Escape'], 'Dig']);
  });
});
