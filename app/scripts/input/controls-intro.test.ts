// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { TRANSLATIONS } from '../i18n/tables';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { type ControlsIntroDeps, createControlsIntroController } from './controls-intro';

it.each(['es', 'zh-CN'] as const)('tells in %s what to do with a key', (language) => {
  const texts: Readonly<Record<string, string>> = TRANSLATIONS[language];
  const given: Partial<ControlsIntroDeps> = {
    document,
    window: window as unknown as RuntimeWindow,
    translate: (key) => texts[key] ?? key,
    translateMountedDom,
    getCoopMode: () => false,
  };
  const nothing = () => undefined;
  // Whatever isn't given reads as a function that returns undefined, constants included.
  const deps = new Proxy(given, { get: (own, name) => Reflect.get(own, name) ?? nothing });
  const guide = createControlsIntroController(deps as ControlsIntroDeps);
  // Forced, because the stubbed tips setting answers undefined. Not awaited, as the promise
  // settles only on closing.
  void guide.show({ force: true, mode: 'versus' });
  const labels = [0, 1, 2].flatMap((frame) => {
    // The longest list of hints has three entries, so three frames show them all.
    guide.setCycleFrame(frame);
    return [...document.querySelectorAll('.controls-callout > b')].map((label) => label.textContent);
  });
  // Marked as synchronized, so that no report goes to a lobby.
  guide.close({ synchronized: true });
  expect(labels).toContain('1 – 9');
  // A missing text falls back on its key, which the pattern catches by `controls.`, just like
  // English words left over.
  expect(labels.filter((label) => !label || /HOLD|CLICK|ITEM|controls\./.test(label))).toEqual([]);
});
