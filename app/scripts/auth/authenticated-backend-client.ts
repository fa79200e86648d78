import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { withinTime } from '../runtime/time-limit';

export interface BackendRequestOptions extends Omit<RequestInit, 'headers'> {
  headers?: Record<string, string>;
  /** Whether the sign-in may open for this request; true when not given. */
  authInteractive?: boolean;
  /** Only with the credential that is held at the call, even if the player gives it back before this is sent. */
  lastWord?: boolean;
  /** Asked before each sending. Once it is false, the request fails as an aborted one does. */
  sendWhile?(): boolean;
  /**
   * For who can do nothing else until it is answered. A sign-in on the way takes as long as the player needs, and what
   * the answer holds may take a minute.
   */
  answerWithinMs?: number;
}

export interface AuthHeaderOptions {
  interactive?: boolean;
}

export interface GoogleTokenRequest extends AuthHeaderOptions {
  /** The backend has turned down the token that is held, or its player. */
  refused?: boolean;
}

export interface AuthenticatedBackendClientDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  /** Milliseconds on the wall clock. */
  now(): number;
  wait(ms: number): Promise<void>;
  request: RuntimeEnvironment['fetch'];
  offline(): boolean;
  onNetworkFailure(): void;
  steamActive(): boolean;
  /** Empty when Steam gives none. */
  getSteamTicket(): Promise<string | null | undefined> | null | undefined;
  directDistribution: boolean;
  directAccessToken(): Promise<string> | null | undefined;
  refreshDirectAccessToken(): Promise<string> | null | undefined;
  /** Sees to it that the identity holds a token, if one can be had. */
  ensureGoogleToken(request: GoogleTokenRequest): Promise<unknown>;
  googleToken(): string | null;
  /** Whoever was asked to sign in again came back as somebody else. */
  isOtherPlayer(): boolean;
  /** Settles when the player has signed in again or given up. */
  onDirectUnauthorized(options: { interactive: boolean }): unknown;
}

/** The way to the backend. Adds the credential of whoever plays, and tries once more where a fresh one can be had. */
export interface AuthenticatedBackendClient {
  /** Fails with the code STEAM_AUTH_UNAVAILABLE. */
  steamTicketHex(): Promise<string>;
  authHeader(options?: AuthHeaderOptions): Promise<{ Authorization?: string }>;
  /** Never signs anybody out, whatever the backend answers. */
  request(url: string, options?: BackendRequestOptions): Promise<Response>;
}

const CONTENT_LIMIT_MS = 60_000;
const TICKET_LIFETIME_MS = 50_000;
const TICKET_ATTEMPTS = 3;
/** Also how long the backend may need until it takes a new ticket. */
const TICKET_RETRY_MS = 250;

const noSteamTicket = () =>
  Object.assign(new Error('Steam authentication ticket unavailable'), { code: 'STEAM_AUTH_UNAVAILABLE' });

const steamAuthorization = (ticket: string) => `SteamTicket ${ticket}`;
const directAuthorization = (token: string) => `QuorravelSession ${token}`;

/** Header names know no case: the caller's own must not go out beside ours. */
function withAuthorization(headers: Record<string, string> = {}, authorization = ''): Record<string, string> {
  if (!authorization) return headers;
  const others = Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization');
  return { ...Object.fromEntries(others), Authorization: authorization };
}

/** The caller gave up; any other failure to send means that there was no answer. */
const isGivenUp = (error: unknown): boolean =>
  ['AbortError', 'TimeoutError'].includes((error as Error | null)?.name ?? '');

export function createAuthenticatedBackendClient(
  deps: AuthenticatedBackendClientDeps,
): AuthenticatedBackendClient {
  let ticket: { hex: string; at: number } | null = null;
  let ticketUnderWay: Promise<string> | null = null;
  /** The Google credential that the backend turned down last, empty for a request without one, and where. */
  let refused: { authorization: string; address: string } | null = null;
  /** One that serves, but may be of the wrong account, and whether the player has been asked for another since. */
  let doubted = { authorization: '', isAsked: true };

  async function tryForTicket(): Promise<string | null | undefined> {
    try {
      return await deps.getSteamTicket();
    } catch {
      return null;
    }
  }

  async function askForTicket(): Promise<string> {
    for (let attempt = 1; attempt <= TICKET_ATTEMPTS; attempt += 1) {
      const hex = await tryForTicket();
      if (hex) {
        ticket = { hex, at: deps.now() };
        return hex;
      }
      if (attempt < TICKET_ATTEMPTS) await deps.wait(TICKET_RETRY_MS * attempt);
    }
    throw noSteamTicket();
  }

  async function steamTicketHex(): Promise<string> {
    if (ticket && deps.now() - ticket.at < TICKET_LIFETIME_MS) return ticket.hex;
    ticketUnderWay ??= askForTicket().finally(() => {
      ticketUnderWay = null;
    });
    return ticketUnderWay;
  }

  const googleAuthorization = (): string => {
    const token = deps.googleToken();
    return token ? `Bearer ${token}` : '';
  };

  async function currentAuthorization(interactive: boolean, lastWord = false): Promise<string> {
    if (deps.steamActive()) return steamAuthorization(await steamTicketHex());
    if (deps.directDistribution) {
      const token = await deps.directAccessToken();
      return token ? directAuthorization(token) : '';
    }
    const held = googleAuthorization();
    if (lastWord) return held;
    const isDoubted = interactive && held === doubted.authorization && !doubted.isAsked;
    if (isDoubted) doubted.isAsked = true;
    await deps.ensureGoogleToken({ interactive, refused: held === refused?.authorization || isDoubted });
    return googleAuthorization();
  }

  return {
    steamTicketHex,

    async authHeader({ interactive = false } = {}) {
      const authorization = await currentAuthorization(interactive);
      // With a credential that the backend has turned down, the writes that wait would use up their tries.
      return authorization && authorization !== refused?.authorization
        ? { Authorization: authorization }
        : {};
    },

    async request(
      url,
      { authInteractive = true, lastWord, sendWhile, answerWithinMs, headers, ...options } = {},
    ) {
      async function send(authorization: string): Promise<Response> {
        if (sendWhile?.() === false) throw new DOMException('No longer wanted', 'AbortError');
        const sent = { ...options, headers: withAuthorization(headers, authorization) };
        if (!answerWithinMs) return deps.request(url, sent);
        const answer = await withinTime(deps, answerWithinMs, (limit) => {
          const signal = sent.signal ? AbortSignal.any([sent.signal, limit]) : limit;
          return deps.request(url, { ...sent, signal });
        });
        // One whose rest never comes has no content, as one that can't be read.
        const content = await withinTime(deps, CONTENT_LIMIT_MS, () => answer.arrayBuffer()).catch(
          () => null,
        );
        return new Response(content?.byteLength ? content : null, answer);
      }

      let authorization = '';
      let response: Response;
      let isSent = false;
      try {
        authorization = await currentAuthorization(authInteractive, lastWord);
        isSent = true;
        response = await send(authorization);
      } catch (error) {
        if (deps.offline() || (isSent && !isGivenUp(error))) deps.onNetworkFailure();
        throw error;
      }
      if (response.status === 403 && authInteractive && deps.isOtherPlayer()) {
        if (doubted.authorization !== authorization) doubted = { authorization, isAsked: false };
      }
      const address = `${options.method ?? 'GET'} ${url.split('?')[0]}`;
      // The credential serves after all. Elsewhere that tells nothing: some addresses answer anybody.
      if (response.ok && refused?.authorization === authorization && refused.address === address)
        refused = null;
      if (response.status !== 401 || lastWord) return response;

      if (deps.steamActive()) {
        await deps.wait(TICKET_RETRY_MS);
        // Another request may have had the same answer and brought a new one already.
        if (ticket && steamAuthorization(ticket.hex) === authorization) ticket = null;
        const renewed = await currentAuthorization(authInteractive);
        return renewed ? send(renewed) : response;
      }
      if (deps.directDistribution) {
        const token = await deps.refreshDirectAccessToken();
        if (token) return send(directAuthorization(token));
        await deps.onDirectUnauthorized({ interactive: authInteractive });
        return response;
      }
      refused = { authorization, address };
      return response;
    },
  };
}
