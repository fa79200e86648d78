/**
 * Fetches a player's public profile as XML and picks the avatar's address out of it. A malformed
 * id never reaches the network, and a timeout, an error status or a page without a match all give
 * the same empty answer.
 */
const PROFILES = 'https://steamcommunity.com/profiles/';
const STATIC_DOMAIN = '.steamstatic.com';
const ALTERNATE_HOST = 'steamcdn-a.akamaihd.net';
const LOOKUP_MS = 5000;
const FULL_AVATAR = /<avatarFull>\s*<!\[CDATA\[(https:\/\/[^\]]+)\]\]>\s*<\/avatarFull>/i;

/** The address of a player's full-size avatar; empty when there is none on Steam's own hosts. */
export async function lookUpSteamAvatar(steamId: string | null): Promise<string> {
  if (!steamId || !/^\d{17}$/.test(steamId)) return '';
  try {
    const answer = await fetch(`${PROFILES}${steamId}?xml=1`, { signal: AbortSignal.timeout(LOOKUP_MS) });
    const address = answer.ok && (await answer.text()).match(FULL_AVATAR)?.[1].replaceAll('&amp;', '&');
    if (!address) return '';
    const { hostname } = new URL(address);
    // The domain's leading dot matters: without it, notsteamstatic.com would pass.
    return hostname.endsWith(STATIC_DOMAIN) || hostname === ALTERNATE_HOST ? address : '';
  } catch {
    return '';
  }
}
