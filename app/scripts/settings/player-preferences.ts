import { readStored, writeStored } from '../i18n/languages';
import {
  areStandardQuickMessages,
  type normalizeVersusQuickMessageValues,
  type QuickMessage,
} from '../rules/versus/quick-messages';
import type { VersusRules } from '../rules/versus/versus-rules';

/** The modes whose players talk to each other in quick messages. */
export type MessageMode = 'versus' | 'coop';

export interface PreferenceNormalizers {
  normalizeVersusRules(rules?: unknown): VersusRules;
  normalizeVersusQuickMessageValues: typeof normalizeVersusQuickMessageValues;
}

export interface PlayerPreferencesDeps extends PreferenceNormalizers {
  persistentStore: Storage;
  /** Empty for a guest. */
  currentSub(): string;
  language(): string;
  /** The settings in the profile of whoever plays; nothing for a guest. */
  profileSettings(): Record<string, unknown> | undefined;
}

/** What each player of this machine has chosen for games with others. */
export interface PlayerPreferences {
  rulesKey(): string;
  readRules(): VersusRules;
  storeRules(rules: unknown): VersusRules;
  /** Four messages, whatever is stored. */
  readMessages(mode: MessageMode): QuickMessage[];
  storeMessages(messages: unknown, mode: MessageMode): QuickMessage[];
}

const MESSAGE_KEYS: Readonly<Record<MessageMode, string>> = {
  versus: 'qv_versus_quick_messages',
  coop: 'qv_coop_quick_messages',
};

export function createPlayerPreferences(deps: PlayerPreferencesDeps): PlayerPreferences {
  const { persistentStore } = deps;

  const ownKey = (key: string): string => `${key}:${deps.currentSub() || 'guest'}`;
  const rulesKey = (): string => ownKey('qv_versus_rule_preferences');

  /** Nothing when there is none, or when it is damaged. */
  function read(key: string): { value: unknown } | undefined {
    const text = readStored(persistentStore, key);
    if (text === null) return undefined;
    try {
      return { value: JSON.parse(text) };
    } catch {
      return undefined;
    }
  }

  function store<Value>(key: string, value: Value): Value {
    writeStored(persistentStore, key, JSON.stringify(value));
    return value;
  }

  const normalizeMessages = (messages: unknown, defaults: boolean): QuickMessage[] =>
    deps.normalizeVersusQuickMessageValues(messages, deps.language(), { defaults });

  return {
    rulesKey,
    readRules() {
      const stored = read(rulesKey());
      return deps.normalizeVersusRules(stored ? stored.value : deps.profileSettings()?.versusRules);
    },
    storeRules: (rules) => store(rulesKey(), deps.normalizeVersusRules(rules)),
    readMessages(mode) {
      const stored = read(ownKey(MESSAGE_KEYS[mode]));
      // A profile also holds what nobody has chosen, in the language of the day on which it was saved.
      const isChosen = stored && !areStandardQuickMessages(stored.value);
      return isChosen ? normalizeMessages(stored.value, false) : normalizeMessages(null, true);
    },
    storeMessages: (messages, mode) => store(ownKey(MESSAGE_KEYS[mode]), normalizeMessages(messages, false)),
  };
}
