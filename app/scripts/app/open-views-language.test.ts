// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { createClassicLore } from '../classic/lore/classic-lore';
import { createModerationDialogController } from '../editor/access/moderation-dialog-controller';
import {
  mountModerationDialogView,
  releaseModerationDialogView,
} from '../editor/access/moderation-dialog-view';
import { createEditorCampaignsController } from '../editor/campaigns/campaigns-controller';
import { actionButton } from '../editor/campaigns/elements';
import { find, wizardDeps } from '../editor/missions/missions.fixture';
import { installMissionWizard, type OpenMissionWizard } from '../editor/missions/wizard/dialog';
import { mountMissionWizardView } from '../editor/missions/wizard/markup';
import { createSoloResumeView, type SoloResumeViewDeps } from '../game/outcome/solo-save/solo-resume-view';
import {
  renderPracticeUpgradeConfirm,
  renderPracticeUpgradeHelp,
} from '../game/rewards/practice/upgrade-dialog-texts';
import { cardsOf, createPickerBench } from '../game/rewards/practice/upgrade-picker.fixture';
import { localizeContentText } from '../i18n/content-text';
import { TRANSLATIONS, type TranslationKey } from '../i18n/tables';
import { translateMountedDom } from '../i18n/translate-mounted-dom';
import { createHighscorePromptController } from '../rankings/highscore-prompt';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { createSignoutController } from '../settings/signout-controller';
import { createStatisticsDialog } from '../settings/statistics/statistics-dialog';

type Language = 'en' | 'es';
/**
 * All the views share this state. `show` alone changes it, and each test sets it before it opens
 * anything.
 */
let language: Language = 'en';
const translate = (key: string) => TRANSLATIONS[language][key as TranslationKey] ?? key;
const nothing = () => {};

/** As the language runtime does it, whoever has chosen the language. */
async function show(next: Language): Promise<void> {
  // The variable changes first, so that whoever reacts to the `lang` attribute already gets the
  // new texts from `translate`.
  language = next;
  document.documentElement.setAttribute('lang', next);
  translateMountedDom(document, translate);
  // The page tells of it after that.
  await new Promise((seen) => setTimeout(seen));
}

/**
 * Collects, in document order, what can be read on the page: text nodes, three attributes and the
 * values of fields. Each element gives only its own text nodes, so a nested text counts once and
 * not again for its ancestors. Blank and missing entries are dropped.
 */
const texts = () =>
  [...document.body.querySelectorAll<HTMLElement>('*')]
    .flatMap((element) => [
      ...[...element.childNodes]
        .filter(({ nodeType }) => nodeType === Node.TEXT_NODE)
        .map((node) => node.textContent),
      ...['aria-label', 'placeholder', 'title'].map((name) => element.getAttribute(name)),
      element.matches('input, textarea') ? (element as HTMLInputElement).value : '',
    ])
    .filter((text) => text?.trim());

/**
 * The clicks are ids without their `mw-`. With 'type-item-block' and 'btn-next' the wizard is left
 * at the step after the choice of a block, and without clicks at its first step.
 */
function openWizard(...clicks: string[]) {
  mountMissionWizardView(document);
  const wizard = installMissionWizard({
    ...wizardDeps('coop'),
    t: translate,
    tLabel: ({ id }) => translate(`block.${id}.label`),
  });
  ((window as RuntimeWindow)._openMissionWizard as OpenMissionWizard)(nothing);
  for (const id of clicks) find(`#mw-${id}`).click();
  return wizard.destroy;
}

function openCampaign(...steps: string[]) {
  document.body.innerHTML = '<div id="editor-worlds-screen"></div>';
  const campaigns = createEditorCampaignsController({
    document,
    translate,
    fetchWorlds: async () => Response.json({}),
    apiUrl: '/editor/worlds',
    assetUrl: String,
    worldName: (text) => localizeContentText(text, language),
    reload: nothing,
    createPublicWorldsClient: () => ({
      loadMore: nothing,
      search: nothing,
      ensure: async () => [],
      get: () => null,
      release: nothing,
    }),
  });
  const worlds = ['a', 'b'].map((worldId) => ({ worldId, name: worldId, approved: true, isPublic: true }));
  campaigns.sync([], worlds, true);
  // The name has a text for each language and the description is a single string, so both forms of
  // content are covered.
  campaigns.open({
    campaignId: 'c',
    name: { en: 'Saga', es: 'Leyenda' },
    description: 'Long',
    worldIds: ['a', 'b'],
  });
  for (const step of steps) actionButton(document, step).click();
  return () => void campaigns.close({ force: true });
}

function openStatistics() {
  const statistics = createStatisticsDialog({
    document,
    window: window as RuntimeWindow,
    translate,
    getLanguage: () => language,
    getUser: () => ({ sub: 'ana' }),
    getProfile: () => null,
    getWorlds: () => [{ levelCount: 7 }],
    pendingSeconds: () => 0,
    playSound: nothing,
    readScores: () => ({}),
    // Never settles, so no refreshed profile can arrive between the two readings and change the
    // texts for another reason than the language.
    refreshProfile: () => new Promise(nothing),
    loadScores: async () => [],
  });
  statistics.open();
  return () => statistics.close();
}

function askToSignOut() {
  const question = createSignoutController({
    document,
    // Drops the callback: what the dialog would do in a later frame doesn't happen here.
    requestFrame: () => 0,
    cancelFrame: nothing,
    isSteamSessionActive: () => false,
    getGoogleUser: () => ({ sub: 'ana' }),
    isGoogleCredentialUsable: () => true,
    applyI18n: nothing,
    signOutUser: nothing,
  });
  question.open();
  return question.release;
}

function askForName() {
  const prompt = createHighscorePromptController({
    document,
    translate,
    startTimeout: () => 0,
    cancelTimeout: nothing,
    rankMedal: () => '',
    signedIn: () => true,
    currentPublicName: () => 'Ana',
    onSubmit: nothing,
    onSkip: nothing,
  });
  prompt.show(1200, {} as Parameters<typeof prompt.show>[1], 12);
  return prompt.release;
}

function tellOfSavedGame() {
  const view = createSoloResumeView({ document, translate } as SoloResumeViewDeps);
  void view.tellUnreadable('campaign');
  return view.release;
}

async function chooseUpgrades() {
  const { dialog } = createPickerBench({
    document,
    window: window as RuntimeWindow,
    translate,
    translateView: nothing,
    cardPool: () => cardsOf('xp.skip', 'xp.reroll'),
    cardMarkup: ({ id }) => translate(id),
    // Both texts are drawn with the `language` of the moment they are asked for. A copy taken when
    // the bench is made would stay in the old one.
    updateHelp: () => renderPracticeUpgradeHelp(document, language, String),
    updateConfirm: (level, options) =>
      renderPracticeUpgradeConfirm({
        document,
        language,
        level,
        options,
        totalLevels: 64,
        resolveLevel: () => ({ levelName: translate('hud.level'), worldName: translate('hud.world') }),
        translate,
      }),
  });
  void dialog.show(5);
  // `show` isn't awaited; the open dialog is recognised by its active class. Reading the texts
  // before that could catch it unfinished.
  await vi.waitUntil(() => document.querySelector('#practice-upgrades-modal.active'));
  return () => dialog.close();
}

function tellOfLock() {
  const dialog = createModerationDialogController({
    document,
    requestFrame: () => 0,
    cancelFrame: nothing,
    mount: mountModerationDialogView,
    release: releaseModerationDialogView,
    applyAccess: nothing,
    translate,
    language: () => language,
    isBackActionKey: () => false,
    closeCreateWorld: nothing,
    closeWorlds: nothing,
  });
  dialog.show({ canAccessEditor: false, blockedUntil: 1_800_000_000, activeStrikes: 3, maxStrikes: 3 });
  return dialog.close;
}

function tellLore() {
  const lore = createClassicLore({ window: window as RuntimeWindow, document, translate });
  const stage = document.createElement('div');
  lore.open(stage, stage);
  return lore.close;
}

/**
 * Each opener leaves one view open and answers the function that closes it. The keys become the
 * titles of the tests. One opener is async, which is why the test awaits them all; a plain
 * function passes through the await unchanged.
 */
const VIEWS: Record<string, () => (() => void) | Promise<() => void>> = {
  'the mission wizard, at its first step': () => openWizard(),
  'the mission wizard, at the blocks': () => openWizard('type-item-block', 'btn-next'),
  'the mission wizard, at the combos': () => openWizard('type-item-combo', 'btn-next'),
  "a campaign's worlds": () => openCampaign(),
  "a campaign's texts": () => openCampaign('next'),
  'the question whether to delete a campaign': () => openCampaign('delete'),
  'the word that the editor is locked': tellOfLock,
  'the story of the classic game': tellLore,
  'the choice of upgrades for a practice': chooseUpgrades,
  "the player's statistics": openStatistics,
  'the question before signing out': askToSignOut,
  'the question for the name of a record': askForName,
  "the word about a saved game that can't be read": tellOfSavedGame,
};

// Clears the page even when an expectation failed before `close` could run.
afterEach(() => document.body.replaceChildren());

// The measure is the view itself, opened in Spanish from the start. It is then opened in English,
// the language changes under it, and its texts must equal the first reading, entry by entry. Thus
// a label that was written once on opening and isn't renewed shows up as English among the Spanish
// ones.
test.each(Object.entries(VIEWS))('%s reads as if it had been opened in the new language', async (_, open) => {
  await show('es');
  const closeSpanish = await open();
  // Covers markup whose opener leaves the translation to the page: the sign-out question, for one,
  // gets an `applyI18n` that does nothing.
  translateMountedDom(document, translate);
  const expected = texts();
  closeSpanish();
  document.body.replaceChildren();
  await show('en');
  const close = await open();
  translateMountedDom(document, translate);
  // Without this the last comparison could pass for a view that shows the same in both languages,
  // and so prove nothing about the switch.
  expect(texts()).not.toEqual(expected);
  // A view that is redrawn for the new language must put the focus back on an element with the
  // same id.
  const focused = document.activeElement?.id;
  await show('es');
  expect(texts()).toEqual(expected);
  expect(document.activeElement?.id).toBe(focused);
  close();
});
