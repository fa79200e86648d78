import { isLocalPage } from '../../http/origins';

/** How the credential gets to the game that opened the sign-in page. */
export type WayBack =
  | { kind: 'loopback'; address: string; state: string }
  | { kind: 'popup'; origin: string; state: string }
  | { kind: 'app-link' };

const DESKTOP_SIGN_IN_PARAMETER = 'desktopSignIn';
const DESKTOP_RETURN = /^http:\/\/127\.0\.0\.1:\d{1,5}\/auth\/[\da-f]{48}$/;

/** Anybody can make up the page's address, so a credential only ever goes to this machine or to our own origin. */
export function readWayBack(query: URLSearchParams, webOrigin: string): WayBack | undefined {
  const state = query.get('state') ?? '';
  const hasState = /^[\w-]{1,128}$/.test(state);
  const address = query.get('desktopReturn');
  if (address !== null) {
    return hasState && DESKTOP_RETURN.test(address) ? { kind: 'loopback', address, state } : undefined;
  }
  const origin = query.get('returnOrigin');
  if (origin !== null) {
    return hasState && (origin === webOrigin || isLocalPage(origin))
      ? { kind: 'popup', origin, state }
      : undefined;
  }
  return query.get(DESKTOP_SIGN_IN_PARAMETER) === '1' ? { kind: 'app-link' } : undefined;
}
