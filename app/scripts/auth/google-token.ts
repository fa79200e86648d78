/** What is read of a Google ID token. Nobody here checks its signature: the backend does. */
export interface GoogleTokenPayload {
  name?: string;
  email?: string;
  sub?: string;
  picture?: string;
  aud?: string;
  iss?: string;
}

/** Throws when the text isn't a token. */
export function parseJwt(token: string): GoogleTokenPayload {
  const base64 = (token.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/');
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  return JSON.parse(new TextDecoder().decode(bytes));
}
