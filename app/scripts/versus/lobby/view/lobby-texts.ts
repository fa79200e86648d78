/** Every word of the lobby, and the small helpers that its views share. */
import { textLanguage } from '../../challenges/challenge-text';
import { SHOW_DUEL_MODE } from '../rules/competitive-presets';
import * as en from './text/en';
import * as es from './text/es';
import * as zh from './text/zh';

export { node as el } from '../../../runtime/node';
export { icon } from './lobby-icons';

export type LobbyTextKey = keyof typeof en.versus;
type LobbyTable = Readonly<Record<LobbyTextKey, string>>;

const LANGUAGES = { en, es, zh };

const versusTable = ({ versus, modesWithDuel }: (typeof LANGUAGES)['es' | 'en' | 'zh']): LobbyTable =>
  SHOW_DUEL_MODE ? { ...versus, missionsRuleTooltip: modesWithDuel } : versus;

export const COPY = { en: versusTable(en), es: versusTable(es), zh: versusTable(zh) } as const;

export const COOP_COPY: typeof COPY = {
  en: { ...COPY.en, ...en.coop },
  es: { ...COPY.es, ...es.coop },
  zh: { ...COPY.zh, ...zh.coop },
};

export const contentKindText = (kind: 'campaign' | 'world', language: string): string =>
  LANGUAGES[textLanguage(language)].contentKinds[kind];

/** The form in which names and searches are compared: no accents, no capitals, single spaces. */
export const normalize = (value: unknown): string =>
  String(value ?? '')
    .normalize('NFKD')
    .replace(/\p{M}/gu, '')
    .toLocaleLowerCase()
    .trim()
    .replace(/\s+/g, ' ');
