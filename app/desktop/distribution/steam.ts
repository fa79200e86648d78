/*
 * Connects to Steam through steamworks.js and wraps the client in operations that answer a
 * fallback when something goes wrong. initSteam gives a client or null, and createSteam takes
 * either, so callers needn't tell the two apart. Every operation that uses the client goes through
 * ask, which covers both a missing client and a failing one.
 */
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { messageOf } from '../helpers';
import { APP_NAME } from '../settings';
import { lookUpSteamAvatar } from './steam-avatar';

const TICKET_SECONDS = 2;

/** What the game uses of the Steamworks binding. */
export interface SteamClient {
  localplayer: {
    getName(): string;
    getLevel(): number;
    getIpCountry(): string;
    getSteamId(): { steamId64: bigint } | null;
  };
  auth: { getAuthTicketForWebApi(identity: string, timeoutSeconds: number): Promise<{ getBytes(): Buffer }> };
  achievement: { isActivated(id: string): boolean; activate(id: string): boolean };
  stats: {
    getInt(name: string): number | null;
    setInt(name: string, value: number): boolean;
    store(): boolean;
  };
}

/** Nothing here fails: without Steam, and when Steam fails, the answer is false or null. */
export interface Steam {
  isAvailable(): boolean;
  getPlayer(): Promise<{
    name: string;
    level: number;
    country: string;
    steamId: string | null;
    avatarUrl: string;
  } | null>;
  /** The Web API ticket in hexadecimal. */
  getSteamAuthTicket(): Promise<string | null>;
  unlockAchievement(id: unknown): Promise<boolean>;
  isAchievementUnlocked(id: unknown): Promise<boolean>;
  setStatInt(name: unknown, value: unknown): Promise<boolean>;
  getStatInt(name: unknown): Promise<number | null>;
}

/** On Linux, where Steam notes its process. Without it, the library tells at length what it looked for. */
const STEAM_PROCESS_NOTE = join(homedir(), '.steam', 'steam.pid');

/** Steam's overlay stays off: it hooks the process that draws, and that one is the browser's. */
export async function initSteam(appId: number): Promise<SteamClient | null> {
  try {
    // Thrown into this function's own catch, so that it ends in the same warning and null as a
    // failed init, before the library is loaded.
    if (process.platform === 'linux' && !existsSync(STEAM_PROCESS_NOTE)) throw new Error('it is not running');
    // Imported here and not at the top, so that a library that can't load means no Steam and
    // doesn't stop the app.
    const { default: steamworks } = await import('steamworks.js');
    const client = steamworks.init(appId);
    // Reading the name is part of the attempt: if it throws, the client counts as unavailable.
    console.log(`[Steam] OK (${appId}) — player:`, client.localplayer.getName());
    return client;
  } catch (error) {
    console.warn('[Steam] Not available:', messageOf(error));
    return null;
  }
}

export function createSteam(client: SteamClient | null): Steam {
  // Runs the operation on the client, or answers `otherwise`. The await inside the try is needed:
  // without it, a rejected promise would pass the catch. Failures are logged only when the caller
  // gives warning words, to which the error's message is added.
  async function ask<Answer>(
    otherwise: Answer,
    operation: (steam: SteamClient) => Answer | Promise<Answer>,
    ...warning: unknown[]
  ): Promise<Answer> {
    try {
      return client ? await operation(client) : otherwise;
    } catch (error) {
      if (warning.length) console.warn(...warning, messageOf(error));
      return otherwise;
    }
  }

  return {
    isAvailable: () => client !== null,

    // One failing read turns the whole player into null, whereas a failed avatar lookup only
    // leaves avatarUrl empty.
    getPlayer: () =>
      ask(null, async ({ localplayer }) => {
        // As text, because a 64-bit id such as 76561197960287930 is beyond the integers that a
        // number holds exactly.
        const steamId = localplayer.getSteamId()?.steamId64.toString() ?? null;
        return {
          name: localplayer.getName(),
          level: localplayer.getLevel(),
          country: localplayer.getIpCountry(),
          steamId,
          avatarUrl: await lookUpSteamAvatar(steamId),
        };
      }),

    getSteamAuthTicket: () =>
      ask(
        null,
        async ({ auth }) =>
          (await auth.getAuthTicketForWebApi(APP_NAME, TICKET_SECONDS)).getBytes().toString('hex'),
        '[Steam] getAuthTicketForWebApi failed:',
      ),

    // An achievement that is already active counts as success and isn't stored again. Otherwise
    // both activating and storing must succeed. An empty id gives false without asking Steam.
    unlockAchievement: (id) =>
      ask(
        false,
        ({ achievement, stats }) =>
          Boolean(id) &&
          (achievement.isActivated(String(id)) || (achievement.activate(String(id)) && stats.store())),
        '[Steam] unlock achievement failed:',
        id,
      ),

    isAchievementUnlocked: (id) =>
      ask(false, ({ achievement }) => Boolean(id) && achievement.isActivated(String(id))),

    // Setting changes the value in the client, and storing sends it to Steam; true means that both
    // reported success.
    setStatInt: (name, value) =>
      ask(false, ({ stats }) => Boolean(name) && stats.setInt(String(name), Number(value)) && stats.store()),

    getStatInt: (name) => ask(null, ({ stats }) => (name ? stats.getInt(String(name)) : null)),
  };
}
