import { type AnnouncedCause, isAnnouncedCause } from './death-causes';

export interface DeathAnnouncementCopy {
  title: string;
  /** May be empty. */
  detail: string;
  celebrate: boolean;
}

export interface DeathAnnouncementNames {
  /** The rival who died. */
  opponentName?: string;
  /** The co-op player who died. */
  coopName?: string;
  /** Victory confetti for a rival's death; by default, always. */
  celebrate?: boolean;
}

interface Vocabulary {
  /** What killed the player, as a title. */
  own: Record<AnnouncedCause, string>;
  opponent: string;
  /** What killed the rival, below the title. */
  by: Record<AnnouncedCause, string>;
}

const VOCABULARIES = {
  es: {
    own: {
      skull: 'MUERTE POR CALAVERA',
      timeout: 'TIEMPO AGOTADO',
      overflow: 'DESBORDAMIENTO',
      disconnect: 'DESCONEXIÓN',
      abandon: 'POR ABANDONO',
    },
    opponent: '{name} ha muerto',
    by: {
      skull: 'POR CALAVERA',
      timeout: 'POR TIEMPO',
      overflow: 'POR DESBORDAMIENTO',
      disconnect: 'DESCONEXIÓN',
      abandon: 'POR ABANDONO',
    },
  },
  en: {
    own: {
      skull: 'DEATH BY SKULL',
      timeout: 'TIME UP',
      overflow: 'OVERFLOW',
      disconnect: 'DISCONNECTION',
      abandon: 'BY ABANDONMENT',
    },
    opponent: '{name} has died',
    by: {
      skull: 'BY SKULL',
      timeout: 'BY TIME',
      overflow: 'BY OVERFLOW',
      disconnect: 'DISCONNECTION',
      abandon: 'BY ABANDONMENT',
    },
  },
  zh: {
    own: {
      skull: '死于骷髅',
      timeout: '时间耗尽',
      overflow: '方块溢出',
      disconnect: '连接中断',
      abandon: '主动退出',
    },
    opponent: '{name} 已阵亡',
    by: {
      skull: '死于骷髅',
      timeout: '因时间耗尽',
      overflow: '因方块溢出',
      disconnect: '连接中断',
      abandon: '主动退出',
    },
  },
} satisfies Record<string, Vocabulary>;

const vocabularyFor = (language: string): Vocabulary => {
  const key = language.slice(0, 2).toLowerCase();
  return key === 'es' || key === 'zh' ? VOCABULARIES[key] : VOCABULARIES.en;
};

/** Null for a cause that isn't announced. The language is a tag like `es-ES`. */
export function deathAnnouncementCopy(
  cause: string,
  language: string,
  { opponentName = '', coopName = '', celebrate = opponentName !== '' }: DeathAnnouncementNames = {},
): DeathAnnouncementCopy | null {
  if (!isAnnouncedCause(cause)) return null;
  const texts = vocabularyFor(language);
  if (!opponentName) return { title: texts.own[cause], detail: coopName, celebrate: false };
  // The name goes in by a function: "$&" in it is no pattern.
  const title = texts.opponent.replace('{name}', () => opponentName);
  return { title, detail: texts.by[cause], celebrate };
}
