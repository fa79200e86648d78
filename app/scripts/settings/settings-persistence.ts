import type { AuthIdentityState } from '../auth/auth-identity-state';
import type { AuthWriteQueue } from '../auth/auth-write-queue';
import type { ProfileState } from '../auth/profile-state';
import type { ProfileStateSession } from '../auth/profile-state-session';
import { readAuthWriteQueue, waitingSettings } from '../auth/queued-writes';
import { type LanguagePreferences, storeTipsEnabled } from '../i18n/language-preferences';
import { LANGUAGE_STORE_KEY, type LanguageCode, readStored, writeStored } from '../i18n/languages';
import { isRecord } from '../rules/is-record';
import { choiceOf, PLAYER_CHOICES } from '../rules/player-choices';
import type { QuickMessage } from '../rules/versus/quick-messages';
import type { VersusRules } from '../rules/versus/versus-rules';
import { publishedLobby } from '../runtime/lobby-window';
import type { RuntimeEnvironment, RuntimeWindow, TimerHandle } from '../runtime/runtime-environment-types';
import { createPlayerPreferences, type MessageMode, type PreferenceNormalizers } from './player-preferences';
import { DEFAULT_VOLUMES, readVolume, SETTING_KEYS, type SettingsRecord } from './settings-record';

export interface SettingsPersistenceDeps {
  browser: Pick<RuntimeEnvironment, 'window' | 'persistentStore' | 'startTimeout' | 'cancelTimeout'>;
  normalize: PreferenceNormalizers & {
    normalizeSupportedLang(value: unknown): LanguageCode | '';
  };
  session: {
    language: LanguagePreferences;
    /** Its `setting` is the player's own language while a campaign's texts are edited in another; else null. */
    campaignEditorLanguage: { setting: LanguageCode | null };
    identity(): Pick<AuthIdentityState, 'googleUser' | 'revision'>;
    profile(): Pick<ProfileStateSession, 'state' | 'loadedSub'>;
  };
  /** Looked up when they are called: their providers are built later. */
  actions: {
    cacheUserState(state: ProfileState): void;
    authenticatedJsonWrite: AuthWriteQueue['writeJson'];
    enqueueAuthWrite: AuthWriteQueue['enqueue'];
    applyI18n(): void;
    /** Before a change of the language: an open level of the editor takes what stands in its panel. */
    readConfigPanel(): void;
    /** After a change of the language: words anew what a running game or an open editor shows, too. */
    refreshLanguage(): void;
    updateUserChip(): void;
    applySettings(): void;
  };
  editorApi: string;
}

/** As the profile keeps them: the fields and their order are the backend's. */
export interface SettingsPayload extends SettingsRecord {
  versusRules: VersusRules;
  versusQuickMessages: QuickMessage[];
  coopQuickMessages: QuickMessage[];
}

export type SettingName = keyof SettingsPayload;

export interface StorePreferenceOptions {
  /** Sends it to the player's profile, too. */
  save?: boolean;
  /** Shows it in the lobby; true when not given. */
  updateLobby?: boolean;
}

/** Every choice that outlives a level: on this machine, and in the profile of whoever is signed in. */
export interface SettingsPersistence {
  loadSettings(): SettingsRecord;
  saveSettings(musicVol: number, fxVol: number): void;
  /** The player's own language, also while another one is on the screen. */
  _persistedSettingsLanguage(): LanguageCode;
  _versusRulePreferencesStorageKey(): string;
  _readVersusRulePreferences(): VersusRules;
  _storeVersusRulePreferences(rules: unknown, options?: StorePreferenceOptions): VersusRules;
  _readVersusQuickMessages(): QuickMessage[];
  _readCoopQuickMessages(): QuickMessage[];
  _readMultiplayerQuickMessages(mode?: string): QuickMessage[];
  _storeVersusQuickMessages(messages: unknown, options?: StorePreferenceOptions): QuickMessage[];
  _storeCoopQuickMessages(messages: unknown, options?: StorePreferenceOptions): QuickMessage[];
  _storeMultiplayerQuickMessages(
    messages: unknown,
    mode?: string,
    options?: StorePreferenceOptions,
  ): QuickMessage[];
  _currentSettingsPayload(): SettingsPayload;
  /** Takes over what a profile holds, field by field, where it is valid. Never saves. */
  _applyRemoteSettings(settings: unknown): void;
  /** Call it after each change, with what has changed: the rest may be newer in the profile. By default it is all. */
  _scheduleUserSettingsSave(changed?: readonly SettingName[]): void;
  /**
   * Call it when a profile is asked for. What it returns tells, once the profile is there, which settings of the
   * player are newer than that; null for none.
   */
  _watchSettingsChoices(): () => Partial<SettingsPayload> | null;
}

const SAVE_DELAY_MS = 450;

/** The choices that are stored as they stand. */
type StoredChoice = keyof typeof PLAYER_CHOICES & keyof typeof SETTING_KEYS;

const messageModeOf = (mode: unknown): MessageMode => (mode === 'coop' ? 'coop' : 'versus');

export function createSettingsPersistenceRuntime(deps: SettingsPersistenceDeps): SettingsPersistence {
  const { normalize, session, actions } = deps;
  const { persistentStore, startTimeout, cancelTimeout } = deps.browser;
  const window: RuntimeWindow = deps.browser.window;
  let timer: TimerHandle | null = null;
  /** Grows with each change; tells whether an answer is still about the latest. */
  let revision = 0;
  /** The last one that the backend is known to have. */
  let confirmedRevision = 0;
  /** The sign-in in which the latest change was made. */
  let changedIn = '';
  let isSending = false;
  /** What the player has changed here and the backend may not know yet. */
  let unsent: readonly string[] = [];
  /** The revision that last changed each setting. */
  const changedAt = new Map<SettingName, number>();

  const currentSub = (): string => session.identity().googleUser?.sub ?? '';
  /** Most settings are the machine's: when a player comes back, they may be what somebody else has chosen since. */
  const currentSignIn = (): string => `${session.identity().revision} ${currentSub()}`;

  /** The profile of whoever plays. One that is still held of somebody else is none. */
  function ownProfile(): ProfileState | null {
    const { state, loadedSub } = session.profile();
    const sub = currentSub();
    return sub && loadedSub === sub ? state : null;
  }

  const preferences = createPlayerPreferences({
    ...normalize,
    persistentStore,
    currentSub,
    language: () => session.language.language,
    profileSettings: () => ownProfile()?.settings,
  });

  const storedChoice = <Choice extends string>(key: string, choices: readonly Choice[]): Choice =>
    choiceOf(choices, readStored(persistentStore, key)) ?? choices[0]!;
  const storedVolume = (name: keyof typeof DEFAULT_VOLUMES): number =>
    readVolume(readStored(persistentStore, SETTING_KEYS[name]), DEFAULT_VOLUMES[name]);

  function settingsLanguage(): LanguageCode {
    return (
      normalize.normalizeSupportedLang(readStored(persistentStore, LANGUAGE_STORE_KEY)) ||
      normalize.normalizeSupportedLang(session.campaignEditorLanguage.setting) ||
      session.language.language
    );
  }

  const loadSettings = (): SettingsRecord => ({
    musicVol: storedVolume('musicVol'),
    fxVol: storedVolume('fxVol'),
    language: settingsLanguage(),
    tipsEnabled: session.language.tipsEnabled,
    displayMode: storedChoice(SETTING_KEYS.displayMode, PLAYER_CHOICES.displayMode),
    invitationPolicy: storedChoice(SETTING_KEYS.invitationPolicy, PLAYER_CHOICES.invitationPolicy),
    onlineVisibility: storedChoice(SETTING_KEYS.onlineVisibility, PLAYER_CHOICES.onlineVisibility),
  });

  function currentPayload(): SettingsPayload {
    const { musicVol, fxVol, language, tipsEnabled, displayMode, onlineVisibility, invitationPolicy } =
      loadSettings();
    return {
      musicVol,
      fxVol,
      language,
      tipsEnabled,
      displayMode,
      onlineVisibility,
      invitationPolicy,
      versusRules: preferences.readRules(),
      versusQuickMessages: preferences.readMessages('versus'),
      coopQuickMessages: preferences.readMessages('coop'),
    };
  }

  function holdProfile(state: ProfileState): void {
    Object.assign(session.profile(), { state, loadedSub: currentSub() });
    actions.cacheUserState(state);
  }

  function keepInProfile(field: SettingName, value: unknown, save: boolean): void {
    if (!currentSub()) return;
    const state = ownProfile() ?? {};
    holdProfile({ ...state, settings: { ...state.settings, [field]: value } });
    if (save) scheduleSave([field]);
  }

  function storeRules(
    rules: unknown,
    { save = false, updateLobby = true }: StorePreferenceOptions = {},
  ): VersusRules {
    const stored = preferences.storeRules(rules);
    keepInProfile('versusRules', stored, save);
    if (updateLobby) publishedLobby(window)?.setRulePreferences?.(stored);
    return stored;
  }

  function storeMessages(
    messages: unknown,
    mode: MessageMode,
    { save = false, updateLobby = true }: StorePreferenceOptions = {},
  ): QuickMessage[] {
    const stored = preferences.storeMessages(messages, mode);
    keepInProfile(`${mode}QuickMessages`, stored, save);
    if (updateLobby) publishedLobby(window)?.setQuickMessages?.(stored, mode);
    return stored;
  }

  const takeVolume = (name: keyof typeof DEFAULT_VOLUMES) => (value: unknown) => {
    if (value === undefined) return;
    writeStored(persistentStore, SETTING_KEYS[name], String(readVolume(value, DEFAULT_VOLUMES[name])));
  };

  const takeChoice = (name: StoredChoice) => (value: unknown) => {
    const choice = choiceOf<string>(PLAYER_CHOICES[name], value);
    if (choice) writeStored(persistentStore, SETTING_KEYS[name], choice);
  };

  const takeMessages = (mode: MessageMode) => (messages: unknown) => {
    if (Array.isArray(messages)) storeMessages(messages, mode);
  };

  /** Takes over each setting of a profile, where it is valid. */
  const takers: { readonly [Name in SettingName]: (value: unknown) => void } = {
    musicVol: takeVolume('musicVol'),
    fxVol: takeVolume('fxVol'),
    language(value) {
      const language = normalize.normalizeSupportedLang(value);
      if (!language) return;
      writeStored(persistentStore, LANGUAGE_STORE_KEY, language);
      if (session.campaignEditorLanguage.setting) session.campaignEditorLanguage.setting = language;
      else if (language !== session.language.language) {
        actions.readConfigPanel();
        session.language.language = language;
      }
    },
    tipsEnabled(value) {
      if (value === undefined) return;
      session.language.tipsEnabled = Boolean(value);
      storeTipsEnabled(persistentStore, session.language.tipsEnabled);
    },
    displayMode: takeChoice('displayMode'),
    onlineVisibility: takeChoice('onlineVisibility'),
    invitationPolicy: takeChoice('invitationPolicy'),
    versusRules(rules) {
      if (isRecord(rules)) storeRules(rules);
    },
    versusQuickMessages: takeMessages('versus'),
    coopQuickMessages: takeMessages('coop'),
  };

  function applyRemoteSettings(settings: unknown): void {
    if (!isRecord(settings)) return;
    const shown = session.language.language;
    for (const [name, take] of Object.entries(takers)) take(settings[name]);
    if (session.language.language === shown) actions.applyI18n();
    else actions.refreshLanguage();
    actions.updateUserChip();
    actions.applySettings();
  }

  function startTimer(delay: number): void {
    cancelTimeout(timer);
    timer = startTimeout(() => void flush(), delay);
  }

  function scheduleSave(changed: readonly SettingName[] = Object.keys(takers) as SettingName[]): void {
    const sub = currentSub();
    if (!sub) return;
    const state = ownProfile();
    if (state) holdProfile({ ...state, settings: { ...currentPayload() } });
    revision += 1;
    if (changedIn !== currentSignIn()) changedAt.clear();
    changedIn = currentSignIn();
    for (const name of changed) changedAt.set(name, revision);
    const waiting = waitingSettings(readAuthWriteQueue(persistentStore), sub);
    unsent = [...new Set([...Object.keys(waiting ?? {}), ...changed])];
    // It waits in the player's queue from now on: the page may close before it is sent.
    actions.enqueueAuthWrite(settingsWrite());
    startTimer(SAVE_DELAY_MS);
  }

  const settingsWrite = () => ({
    queueType: 'userSettings',
    url: `${deps.editorApi}/user/settings`,
    method: 'PUT',
    body: { settings: currentPayload(), changed: unsent },
  });

  async function send(sub: string, sentRevision: number): Promise<void> {
    const { url, ...write } = settingsWrite();
    const response = await actions.authenticatedJsonWrite(url, { ...write, interactive: false });
    if (!response.ok || response.status === 202) return;
    confirmedRevision = sentRevision;
    const isCurrent = () => revision === sentRevision && currentSub() === sub;
    if (!isCurrent()) return;
    const answer: unknown = await response.json().catch(() => null);
    if (!isCurrent() || !isRecord(answer) || !isRecord(answer.settings)) return;
    takers.versusQuickMessages(answer.settings.versusQuickMessages);
    takers.coopQuickMessages(answer.settings.coopQuickMessages);
  }

  async function flush(): Promise<void> {
    const sub = currentSub();
    // Whoever has signed in since hasn't chosen any of this.
    if (!sub || currentSignIn() !== changedIn || isSending) return;
    timer = null;
    const sentRevision = revision;
    isSending = true;
    try {
      await send(sub, sentRevision);
    } catch {
      // The write queue keeps what couldn't be sent.
    }
    isSending = false;
    if (revision !== sentRevision) startTimer(0);
  }

  return {
    loadSettings,
    saveSettings(musicVol, fxVol) {
      const volumes = { musicVol, fxVol };
      const names = ['musicVol', 'fxVol'] as const;
      const changed = names.filter((name) => storedVolume(name) !== volumes[name]);
      for (const name of names) writeStored(persistentStore, SETTING_KEYS[name], String(volumes[name]));
      scheduleSave(changed);
    },
    _persistedSettingsLanguage: settingsLanguage,
    _versusRulePreferencesStorageKey: preferences.rulesKey,
    _readVersusRulePreferences: preferences.readRules,
    _storeVersusRulePreferences: storeRules,
    _readVersusQuickMessages: () => preferences.readMessages('versus'),
    _readCoopQuickMessages: () => preferences.readMessages('coop'),
    _readMultiplayerQuickMessages: (mode) => preferences.readMessages(messageModeOf(mode)),
    _storeVersusQuickMessages: (messages, options) => storeMessages(messages, 'versus', options),
    _storeCoopQuickMessages: (messages, options) => storeMessages(messages, 'coop', options),
    _storeMultiplayerQuickMessages: (messages, mode, options) =>
      storeMessages(messages, messageModeOf(mode), options),
    _currentSettingsPayload: currentPayload,
    _applyRemoteSettings: applyRemoteSettings,
    _scheduleUserSettingsSave: scheduleSave,
    _watchSettingsChoices() {
      const knownRevision = confirmedRevision;
      return () => {
        if (revision <= knownRevision || changedIn !== currentSignIn()) return null;
        const isNewer = ([name]: [string, unknown]) =>
          (changedAt.get(name as SettingName) ?? 0) > knownRevision;
        return Object.fromEntries(Object.entries(currentPayload()).filter(isNewer));
      };
    },
  };
}
