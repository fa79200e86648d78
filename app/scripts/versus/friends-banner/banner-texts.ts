/**
 * Holds the banner's wording by language. Each language needs the same keys, since the view reads
 * them without a fallback, and the placeholders in braces must keep their names to be filled.
 */
export const BANNER_TEXTS = {
  en: {
    one: '{name} is online',
    many: '{count} friends online',
    versus: 'Go to Versus',
    coop: 'Go to Cooperative',
    inviteVersus: 'Invite to versus',
    inviteCoop: 'Invite to cooperative',
    close: 'Dismiss',
  },
  es: {
    one: '{name} está en línea',
    many: '{count} amigos en línea',
    versus: 'Ir a Versus',
    coop: 'Ir a Cooperativo',
    inviteVersus: 'Invitar a versus',
    inviteCoop: 'Invitar a cooperativo',
    close: 'Descartar',
  },
  zh: {
    one: '{name} 在线',
    many: '{count} 位好友在线',
    versus: '前往对决',
    coop: '前往合作模式',
    inviteVersus: '邀请对决',
    inviteCoop: '邀请合作',
    close: '关闭',
  },
} as const;
