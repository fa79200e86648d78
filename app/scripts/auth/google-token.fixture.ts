/** A Google ID token for tests: readable, but signed by nobody. */
export const googleToken = (payload: object): string =>
  `header.${Buffer.from(JSON.stringify(payload)).toString('base64url')}.signature`;
