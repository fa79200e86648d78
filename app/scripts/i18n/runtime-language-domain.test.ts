/*
 * Runs the language domain against fake elements, storage and screens, so no browser is needed.
 * `setUp` joins the real tables, DOM translation and locale controls to the domain, while the
 * other screen calls land in `calls`. The tests then give a command or call `runtime.apply`, and
 * read the outcome from `preferences`, `store`, the fake elements and the order of `calls`. The
 * last test brings its own tables, to watch texts arrive late.
 */
import { describe, expect, test } from 'vitest';
import { usesEscapeBackKey } from './back-key';
import { type LanguageCode, normalizeSupportedLang, resolveInitialLang } from './languages';
import type { Translations } from './runtime-language-controller';
import type { LanguageDomainActions } from './runtime-language-domain';
import { createRuntimeLanguageDomain } from './runtime-language-domain';
import { syncLocaleControls } from './sync-locale-controls';
import { TRANSLATIONS } from './tables';
import { translateMountedDom } from './translate-mounted-dom';

/** As much of an element as the language touches. */
function fakeElement(...classes: string[]) {
  // Shared by `contains` and `toggle`, so a test that keeps the element sees the marks put on it
  // later.
  const names = new Set(classes);
  const attributes = new Map<string, string>();
  return {
    textContent: '',
    innerHTML: '',
    childElementCount: 0,
    classList: {
      contains: (name: string) => names.has(name),
      // `on` has to be given: without it this would only remove the name, where a real class list
      // would flip it.
      toggle: (name: string, on: boolean) => (on ? names.add(name) : names.delete(name)),
    },
    // Null for an attribute never set, as in the DOM; `querySelectorAll` below relies on it to
    // leave elements out.
    getAttribute: (name: string) => attributes.get(name) ?? null,
    setAttribute: (name: string, value: string) => void attributes.set(name, value),
  };
}

type FakeElement = ReturnType<typeof fakeElement>;

function fakeDocument(byId: Record<string, FakeElement> = {}, bySelector: Record<string, FakeElement> = {}) {
  const elements = [...Object.values(byId), ...Object.values(bySelector)];
  return {
    documentElement: fakeElement(),
    getElementById: (id: string) => byId[id] ?? null,
    // Found by the exact selector string, with no matching of classes or tags.
    querySelector: (selector: string) => bySelector[selector] ?? null,
    // Understands a bare attribute selector alone: `[data-i18n]` loses its brackets and becomes
    // the name `data-i18n`.
    querySelectorAll: (selector: string) =>
      elements.filter((element) => element.getAttribute(selector.slice(1, -1)) !== null),
  };
}

interface Setup {
  ids?: Record<string, FakeElement>;
  selectors?: Record<string, FakeElement>;
  /**
   * What storage holds before the domain is made. The first language is read at that moment, so it
   * can't be set here later.
   */
  stored?: Record<string, string>;
  desktop?: boolean;
  /**
   * The two belong together: what `loadTexts` fetches has to turn up in this same `translations`
   * object.
   */
  texts?: { translations: Translations; loadTexts(language: LanguageCode): Promise<void> };
  /**
   * Return values by action name. An action answered here is no longer written to `calls`.
   */
  answers?: Partial<Record<keyof LanguageDomainActions, unknown>>;
}

/** A domain whose every screen writes its name into `calls`. */
function setUp({
  ids = {},
  selectors = {},
  stored = {},
  desktop = false,
  answers = {},
  texts = { translations: TRANSLATIONS, loadTexts: async () => {} },
}: Setup = {}) {
  // One list for the actions and the fake editor, so that their order among each other can be
  // checked.
  const calls: string[] = [];
  const document = fakeDocument(ids, selectors);
  const store = new Map(Object.entries(stored));
  // These two stay real, for the tests to see texts and marks on the fake elements. They are found
  // first, so `answers` can't replace them.
  const actions = new Proxy({ translateMountedDom, syncLocaleControls } as unknown as LanguageDomainActions, {
    get: (own, name: keyof LanguageDomainActions) =>
      own[name] ??
      ((...args: unknown[]) => {
        // Asks for the name and not the value, so that an answer of false counts, too.
        if (name in answers) return answers[name];
        // Only the first argument is kept, as JSON: a world with id 2 gives
        // `updateCampaignWorldHint {"id":2}`.
        calls.push(args.length ? `${name} ${JSON.stringify(args[0])}` : name);
        return name === 'campaignMapWorlds' ? [] : undefined;
      }),
  });
  const domain = createRuntimeLanguageDomain({
    document: document as unknown as Document,
    window: {},
    storage: {
      getItem: (key) => store.get(key) ?? null,
      setItem: (key, value) => void store.set(key, value),
    },
    navigator: { language: 'en' },
    ...texts,
    normalizeLang: normalizeSupportedLang,
    resolveInitialLanguage: resolveInitialLang,
    isDesktop: () => desktop,
    actions,
    createBadges: () => 'badges',
    // Hands the ports back, so that a test can use the language switch as the editor would.
    createCampaignEditor: (ports) => ({
      ports,
      refreshLocalizedContent: () => void calls.push('editor content'),
      syncButton: () => void calls.push('editor button'),
    }),
  });
  return { ...domain, calls, store, document };
}

describe('translate', () => {
  test('falls back to the key, also for names that every object has', () => {
    const { commands } = setUp({ stored: { qv_lang: 'es' } });
    // A plain lookup of `constructor` would find what the table inherits from Object. `map` also
    // calls `translate` apart from `commands`, so it can't lean on `this`.
    expect(['no.such', 'constructor', '__proto__'].map(commands.translate)).toEqual([
      'no.such',
      'constructor',
      '__proto__',
    ]);
  });

  // The two Chinese rows differ in the desktop flag alone, which turns 退格 into ESC.
  test.each([
    ['en', false, 'BACKSPACE'],
    ['es', false, 'RETROCESO'],
    ['zh-CN', false, '退格'],
    ['zh-CN', true, 'ESC'],
  ])('names the back key in %s (desktop: %s)', (lang, desktop, label) => {
    const { commands } = setUp({ stored: { qv_lang: lang }, desktop });
    expect(commands.backKeyLabel()).toBe(label);
    // The Chinese text itself says ESC, so the third row shows that the key cap is replaced and
    // not just read from the table.
    expect(commands.translate('nav.esc')).toContain(`<span class="keycap">${label}</span>`);
  });

  test('Escape is the back key inside the desktop app only', () => {
    expect(usesEscapeBackKey({ location: { protocol: 'https:' } })).toBe(false);
    expect(usesEscapeBackKey({ location: { protocol: 'quorravel:' } })).toBe(true);
    // The flag is enough without a location, but it must be true itself: the string below doesn't
    // count.
    expect(usesEscapeBackKey({ QuorravelDesktop: { isQuorravelDesktop: true } })).toBe(true);
    expect(usesEscapeBackKey({ QuorravelDesktop: { isQuorravelDesktop: 'yes' as never } })).toBe(false);
  });
});

describe('changing the language', () => {
  test('keeps the typed level, then stores, shows and saves', () => {
    const inventory = fakeElement();
    // Stands for an inventory already filled, for which `initInventoryScreen` is expected below.
    inventory.childElementCount = 3;
    const { commands, calls, store, document, preferences } = setUp({
      ids: {
        'start-screen': fakeElement('level-open', 'campaign-worlds-open'),
        'inventory-content': inventory,
        'pause-overlay': fakeElement('active'),
      },
      answers: {
        editorTutorialIsOpen: true,
        isDesktopApp: false,
        hasSeenHelpersToReset: true,
        selectedWorldId: 2,
        campaignMapWorlds: [{ id: 1 }, { id: 2 }],
      },
    });
    // A regional tag comes down to the supported language: `es-MX` is kept and stored as `es`.
    commands.setLanguage('es-MX');
    expect([preferences.language, store.get('qv_lang')]).toEqual(['es', 'es']);
    expect(document.documentElement.getAttribute('lang')).toBe('es');
    // The order matters: `readConfigPanel` comes before any redraw could replace what was typed,
    // and `saveSettings` after all of them. The two editor entries follow the runtime's refresh,
    // as in `showLanguage`. Questions such as `selectedWorldId` are missing because `answers`
    // replied to them.
    expect(calls).toEqual([
      'readConfigPanel',
      'syncVersionLabels',
      'updateSettingsSessionPanel',
      'updateCampaignWorldTitle',
      'updateCampaignWorldHint {"id":2}',
      'syncWorldAssetHoverLabels',
      'renderCampaignWorldMap',
      'renderEditorTutorialStep',
      'updateUserChip',
      'refreshGameplayHudLanguage',
      'updateRankDisplay',
      'updateMissionUI',
      'renderVersusOpponentAvatars',
      'renderVersusOpponentStats',
      'initInventoryScreen {"preserveSelection":true}',
      'initEditorPalette',
      'renderPauseActiveCards',
      'editor content',
      'editor button',
      'saveSettings "language"',
    ]);
  });

  test('an unknown tag gives English; the administrators go round', () => {
    const { commands, preferences } = setUp({ stored: { qv_lang: 'es' } });
    // The stored Spanish doesn't survive an unknown tag, so the round below starts from English.
    commands.setLanguage('fr');
    const seen = [preferences.language];
    // Three steps for three languages, which brings the last one back to the first.
    for (let step = 0; step < 3; step++) {
      commands.cycleAdminLanguage();
      seen.push(preferences.language);
    }
    expect(seen).toEqual(['en', 'es', 'zh-CN', 'en']);
  });

  test("the editor's switch changes the live language without storing it", () => {
    const { campaignEditor, preferences, store, calls } = setUp();
    campaignEditor.ports.setLanguage('zh-CN');
    // Storage began empty, so a size of 0 shows that nothing was written; no calls means that
    // nothing was redrawn.
    expect([preferences.language, store.size, calls.length]).toEqual(['zh-CN', 0, 0]);
  });
});

test('tips off closes the tutorial, is stored and hides the reset button', () => {
  const reset = fakeElement('visible');
  const on = fakeElement('active');
  const { commands, preferences, calls, store } = setUp({
    ids: { 'tips-reset-btn': reset, 'tips-btn-on': on },
    answers: { hasSeenHelpersToReset: true },
  });
  expect(preferences.tipsEnabled).toBe(true);
  // Zero instead of false: the command takes a falsy value, and storage gets the string `0`.
  commands.setTipsEnabled(0);
  expect(calls[0]).toBe('closeEditorTutorial {"immediate":true}');
  expect(calls.at(-1)).toBe('saveSettings "tipsEnabled"');
  // This call belongs to the full refresh listed in the language test; its absence shows that tips
  // don't set one off.
  expect(calls).not.toContain('updateUserChip');
  expect(store.get('qv_tips_enabled')).toBe('0');
  expect([reset.classList.contains('visible'), on.classList.contains('active')]).toEqual([false, false]);
  // The hints stay seen throughout, so the reset button comes and goes with the tips alone.
  commands.setTipsEnabled(true);
  expect([reset.classList.contains('visible'), on.classList.contains('active')]).toEqual([true, true]);
});

test('mounted markup takes each text in its place, and the splash its own wording after it', () => {
  const button = fakeElement();
  button.setAttribute('data-i18n', 'start.play');
  button.setAttribute('data-i18n-tooltip', 'start.versusSignIn');
  const hint = fakeElement();
  hint.setAttribute('data-i18n-html', 'nav.esc');
  const prompt = fakeElement();
  prompt.setAttribute('data-i18n', 'splash.press');
  const { runtime } = setUp({
    ids: { button, hint },
    selectors: { '.splash-prompt': prompt },
    answers: { isGamepadConnected: true },
  });
  // The general pass writes `splash.press` into the prompt first. In the other order it would
  // overwrite the wording for the gamepad.
  runtime.apply();
  expect([button.textContent, button.getAttribute('data-tooltip')]).toEqual([
    'PLAY',
    'Sign in to play online',
  ]);
  expect(hint.innerHTML).toContain('<span class="keycap">BACKSPACE</span>');
  expect(prompt.textContent).toBe('Press any button to continue');
});

test('a language is fetched when it is to show, and shown when it has come', async () => {
  const title = fakeElement();
  title.setAttribute('data-i18n', 'xp.skip');
  // A fresh object with English only, so that adding languages leaves the shared tables alone.
  const translations = { en: TRANSLATIONS.en };
  const fetches: Promise<void>[] = [];
  function loadTexts(language: LanguageCode): Promise<void> {
    // Puts the arrival off until the running code is done, which leaves a moment in which English
    // must stand in.
    const fetch = Promise.resolve().then(
      () => void Object.assign(translations, { [language]: TRANSLATIONS[language] }),
    );
    fetches.push(fetch);
    return fetch;
  }
  const { commands, preferences, runtime } = setUp({ ids: { title }, texts: { translations, loadTexts } });
  commands.setLanguage('es');
  expect(title.textContent).toBe(TRANSLATIONS.en['xp.skip']);
  // The domain began waiting on this promise before the test did, so its redraw has run by the
  // time the test goes on.
  await Promise.all(fetches);
  expect(title.textContent).toBe('Omitir');
  commands.setLanguage('en');
  commands.setLanguage('es');
  // Spanish is in `translations` by now, so choosing it again fetches nothing.
  expect(fetches).toHaveLength(1);

  // A profile brings its language without a command.
  preferences.language = 'zh-CN';
  runtime.apply();
  // The first call has already started the fetch; this one finds the language awaited and must not
  // start another.
  runtime.apply();
  await Promise.all(fetches);
  // Two fetches in all: one for Spanish, one for Chinese.
  expect([title.textContent, fetches.length]).toEqual([TRANSLATIONS['zh-CN']['xp.skip'], 2]);
});
