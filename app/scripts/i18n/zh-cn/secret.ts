/**
 * Chinese lines for a secret found and a secret match.
 */
export const secret = {
  'secret.found': '发现秘密！',
  'secret.match': '秘密连接！',
} as const;
