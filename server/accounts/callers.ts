import type { FastifyRequest } from 'fastify';
import type { Database } from '../database/database';
import { forbidden, unauthorized } from '../http/refusal';
import type { Identity } from '../outside/identity';
import type { Outside } from '../outside/outside';
import type { Clock } from '../services';
import type { Settings } from '../settings';
import { ensureAccount } from './accounts';
import { verifyAccessToken } from './sessions';

/** Names that mean something else wherever a player's id may stand. */
const RESERVED_IDS = /^(bot:.*|survival|inferno|campaign)$/;

export interface Caller extends Identity {
  isAdmin: boolean;
}

/** Decides whether an ID token that ran out, at most two hours ago, still serves. */
export type Grace = (sub: string, expiredAt: number) => Promise<boolean>;

type Request = Pick<FastifyRequest, 'headers'>;

/** Who is asking. The account exists once any of these has answered. Ask before a transaction, not inside. */
export interface Callers {
  /** 401 without a valid credential. */
  player(request: Request, grace?: Grace): Promise<Caller>;
  /** The player if the credential is valid, else nothing. */
  optionalPlayer(request: Request): Promise<Caller | undefined>;
  /** Nothing for a request without a credential, but 401 for one that is no longer good. */
  playerOrGuest(request: Request): Promise<Caller | undefined>;
  /** 401 without a valid credential, 403 for anybody but the administrator. */
  admin(request: Request): Promise<Caller>;
}

/** 403 unless the record is the caller's own. */
export function requireOwner(caller: Caller, ownerSub: string): void {
  if (caller.sub !== ownerSub) throw forbidden();
}

export function createCallers(
  database: Database,
  outside: Outside,
  settings: Settings,
  clock: Clock,
): Callers {
  async function identify({ headers }: Request): Promise<Identity | undefined> {
    const [, scheme, credential] = /^(\w+) +(\S+)$/.exec(headers.authorization ?? '') ?? [];
    switch (scheme?.toLowerCase()) {
      case 'bearer':
        return outside.verifyIdToken(credential);
      case 'steamticket':
        return outside.verifySteamTicket(credential);
      case 'quorravelsession':
        return verifyAccessToken(database.db, credential, clock());
      default:
        return undefined;
    }
  }

  function isAdministrator({ sub, email }: Identity): boolean {
    if (email && email === settings.administratorEmail) return true;
    return settings.administratorSteamId !== '' && sub === `steam:${settings.administratorSteamId}`;
  }

  async function find(request: Request, grace?: Grace): Promise<Caller | undefined> {
    const identity = await identify(request);
    if (!identity || RESERVED_IDS.test(identity.sub)) return undefined;
    if (identity.expiredAt !== undefined && !(await grace?.(identity.sub, identity.expiredAt)))
      return undefined;
    await ensureAccount(database, identity, clock());
    return { ...identity, isAdmin: isAdministrator(identity) };
  }

  async function player(request: Request, grace?: Grace): Promise<Caller> {
    const caller = await find(request, grace);
    if (!caller) throw unauthorized();
    return caller;
  }

  return {
    player,
    optionalPlayer: (request) => find(request),
    playerOrGuest: async (request) => (request.headers.authorization ? player(request) : undefined),
    async admin(request) {
      const caller = await player(request);
      if (!caller.isAdmin) throw forbidden();
      return caller;
    },
  };
}
