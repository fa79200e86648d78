/**
 * Words the calls for a found secret and a secret match.
 */
export const secret = {
  'secret.found': '¡SECRETO ENCONTRADO!',
  'secret.match': '¡ENLACE SECRETO!',
} as const;
