import { isLoopbackHost, type Settings } from '../settings';

export function isLocalPage(origin: string): boolean {
  if (!URL.canParse(origin)) return false;
  const address = new URL(origin);
  return address.origin === origin && /^https?:$/.test(address.protocol) && isLoopbackHost(address.hostname);
}

/** Whether a page of this origin may call the API and open its socket. */
export const isAllowedOrigin = (settings: Settings, origin: string): boolean =>
  settings.allowedOrigins.includes(origin) || (settings.isLocal && isLocalPage(origin));
