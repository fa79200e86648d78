/*
 * Joins the keeping of the settings to the controls that put them into effect, and offers both as
 * one set of ports. The two halves call each other: the controls load, save and schedule through
 * the persistence, and the persistence applies settings through the controls. What is read from
 * `game` directly must be there when the ports are made; what sits behind an arrow is looked up at
 * the call.
 */
import { normalizeSupportedLang } from '../../i18n/languages';
import { normalizeVersusQuickMessageValues } from '../../rules/versus/quick-messages';
import { normalizeVersusRules } from '../../rules/versus/versus-rules';
import { createSettingsDisplayControls, type SettingsDisplayControls } from '../../settings/display-controls';
import {
  createSettingsPersistenceRuntime,
  type SettingsPersistence,
} from '../../settings/settings-persistence';
import type { GamePorts } from '../ports/game-ports';

export interface SettingsPorts
  extends Pick<
      SettingsPersistence,
      | '_persistedSettingsLanguage'
      | '_applyRemoteSettings'
      | '_readMultiplayerQuickMessages'
      | '_readVersusQuickMessages'
      | '_readVersusRulePreferences'
      | '_scheduleUserSettingsSave'
      | '_storeMultiplayerQuickMessages'
      | '_storeVersusRulePreferences'
      | '_watchSettingsChoices'
      | 'loadSettings'
    >,
    Pick<
      SettingsDisplayControls,
      'applySettings' | 'setDisplayMode' | 'setOnlineVisibility' | 'setSliderVisual'
    > {
  _settingsDisplayControls: SettingsDisplayControls;
}

/** Every setting: where it is kept, and what makes it heard and seen. */
export function createSettingsPorts(game: GamePorts): SettingsPorts {
  const persistence = createSettingsPersistenceRuntime({
    browser: game,
    normalize: { normalizeSupportedLang, normalizeVersusRules, normalizeVersusQuickMessageValues },
    session: {
      language: game._languagePreferences,
      campaignEditorLanguage: game._campaignEditorLanguage,
      // Asked for at the call, so a replaced identity or profile session is seen, while the two
      // language objects above are read once and kept.
      identity: () => game._identity,
      profile: () => game._profileStateSession,
    },
    actions: {
      cacheUserState: (state) => game._cacheUserState(state),
      authenticatedJsonWrite: (...write) => game._authenticatedJsonWrite(...write),
      enqueueAuthWrite: (write) => game._enqueueAuthWrite(write),
      applyI18n: () => game.applyI18n(),
      readConfigPanel: () => game._readConfigPanel(),
      refreshLanguage: () => game._languageDomain.showLanguage(),
      updateUserChip: () => game.updateUserChip(),
      // `controls` is declared below, so this may run once the controls exist, but not while the
      // persistence runtime is being created: that would throw a ReferenceError.
      applySettings: () => controls.applySettings(),
    },
    editorApi: game.EDITOR_API,
  });
  // The two volume setters are read from `game` right here, and `createSoundPorts` provides them,
  // so the sound ports have to be in place first.
  const controls: SettingsDisplayControls = createSettingsDisplayControls({
    document: game.document,
    window: game.window,
    persistentStore: game.persistentStore,
    loadSettings: persistence.loadSettings,
    saveSettings: persistence.saveSettings,
    scheduleSave: persistence._scheduleUserSettingsSave,
    setMusicVolume: game.setMusicOutputVolume,
    setEffectsVolume: game.setFxOutputVolume,
    isDesktopApp: () => game.IS_DESKTOP_APP,
    isFullscreenActive: game._isFullscreenActive,
    requestFullscreenRoot: game._requestFullscreenRoot,
  });
  // The named controls come after the spread, so they would win over a persistence member of the
  // same name.
  return {
    ...persistence,
    applySettings: controls.applySettings,
    setDisplayMode: controls.setDisplayMode,
    setOnlineVisibility: controls.setOnlineVisibility,
    setSliderVisual: controls.setSliderVisual,
    _settingsDisplayControls: controls,
  };
}
