import type { CampaignAchievements } from '../campaign/campaign-runtime-parts';
import { campaignAchievementsFromProgress } from '../campaign/world-achievements';
import { readStored, writeStored } from '../i18n/languages';
import { isRecord } from '../rules/is-record';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { GAME_MILESTONES, type GameCounter, isAchievementId } from './achievement-ids';
import { findSteamAchievements, isSteamAvailable, STEAM_GAMES_STAT } from './steam-achievements';

/** The achievement service, as far as it follows the identity. */
export interface PlayerAchievements extends CampaignAchievements {
  syncProfileGames(total: number, owner: string, options: { awardMilestones: boolean }): void;
  recordGamePlayed(): void;
}

/** What one player has achieved on this machine. */
export interface AchievementSnapshot extends Readonly<Record<GameCounter, number>> {
  /** By id: when, in milliseconds since the epoch. */
  readonly unlocked: Readonly<Record<string, number>>;
}

export interface AchievementUnlock {
  id: string;
  owner: string;
}

/** Keeps the achievements and the counts behind them, for everyone who plays on this machine. */
export interface AchievementService extends PlayerAchievements {
  /** Says who plays. */
  setUserReader(read: () => { sub?: string } | null | undefined): void;
  /** Nothing is awarded while it answers false. */
  setAwardPolicy(mayAward: () => boolean): void;
  /** The key of whoever plays; the same for the same player. */
  scope(): string;
  /** Never fails. True when it is new. */
  award(id: string): boolean;
  unlockAchievement(id: string): boolean;
  /** Both return what ends the subscription. */
  onUnlock(listener: (unlock: AchievementUnlock) => void): () => void;
  /** After every change, also of who plays. */
  subscribe(listener: () => void): () => void;
  snapshot(): AchievementSnapshot;
  recordClassicGameFinished(owner: string): void;
  /** Settles when Steam knows what is known here, and the other way round. */
  syncSteam(): Promise<void>;
}

const STORE_KEY = 'qv_achievements_v1:';
const GUEST = 'guest';
/** Nobody announces a sign-out, so whoever listens has the player looked up this often. */
const OWNER_CHECK_MS = 1000;

const count = (value: unknown): number => {
  const whole = Math.floor(Number(value));
  return Number.isFinite(whole) ? Math.max(0, whole) : 0;
};

function readSnapshot(text: string | null): AchievementSnapshot | null {
  try {
    const stored: unknown = JSON.parse(text ?? 'null');
    if (!isRecord(stored)) return null;
    const unlocked = Object.entries(isRecord(stored.unlocked) ? stored.unlocked : {})
      .filter(([id]) => isAchievementId(id))
      .map(([id, time]) => [id, count(time)]);
    return {
      unlocked: Object.fromEntries(unlocked),
      gamesPlayed: count(stored.gamesPlayed),
      classicGamesFinished: count(stored.classicGamesFinished),
    };
  } catch {
    return null;
  }
}

function createAchievementService(window: RuntimeWindow): AchievementService {
  // A bot's window brings a store of its own; what it doesn't bring is the player's.
  const storage = () => window.persistentStore ?? window.localStorage;
  /** What the store may refuse to keep. */
  const held = new Map<string, AchievementSnapshot>();
  const changeListeners = new Set<() => void>();
  const unlockListeners = new Set<(unlock: AchievementUnlock) => void>();
  let readUser: () => { sub?: string } | null | undefined = () => null;
  let mayAward = () => true;
  let seenOwner = GUEST;
  let ownerCheck: number | null = null;
  let steamSync: Promise<void> | null = null;

  const scope = (): string => readUser()?.sub || GUEST;

  function tell<Told>(listeners: ReadonlySet<(told: Told) => void>, told: Told): void {
    for (const listener of [...listeners]) {
      try {
        listener(told);
      } catch {
        // An award is no reason for a game to stop.
      }
    }
  }
  const tellChange = () => tell(changeListeners as ReadonlySet<(told: undefined) => void>, undefined);

  function read(owner: string): AchievementSnapshot {
    const kept = held.get(owner);
    // Another window may have added to it.
    const stored = readSnapshot(readText(owner));
    if (!stored || !kept) return stored ?? kept ?? { unlocked: {}, gamesPlayed: 0, classicGamesFinished: 0 };
    return {
      unlocked: { ...kept.unlocked, ...stored.unlocked },
      gamesPlayed: Math.max(kept.gamesPlayed, stored.gamesPlayed),
      classicGamesFinished: Math.max(kept.classicGamesFinished, stored.classicGamesFinished),
    };
  }

  function readText(owner: string): string | null {
    try {
      return readStored(storage(), STORE_KEY + owner);
    } catch {
      return null;
    }
  }

  function write(owner: string, changes: Partial<AchievementSnapshot>): void {
    const snapshot = { ...read(owner), ...changes };
    held.set(owner, snapshot);
    try {
      writeStored(storage(), STORE_KEY + owner, JSON.stringify(snapshot));
    } catch {
      // It holds until the page closes.
    }
  }

  async function unlockOnSteam(id: string): Promise<void> {
    const steam = findSteamAchievements(window);
    try {
      if (await isSteamAvailable(steam)) await steam?.unlockAchievement?.(id);
    } catch {
      // The next synchronisation makes up for it.
    }
  }

  function unlock(id: string, owner: string): boolean {
    // Most of what play awards the player has long had: no look into the store for that.
    if (Object.hasOwn(held.get(owner)?.unlocked ?? {}, id)) return false;
    const snapshot = read(owner);
    held.set(owner, snapshot);
    const { unlocked } = snapshot;
    if (!isAchievementId(id) || Object.hasOwn(unlocked, id) || !mayAward()) return false;
    write(owner, { unlocked: { ...unlocked, [id]: Date.now() } });
    if (owner === scope()) void unlockOnSteam(id);
    tell(unlockListeners, { id, owner });
    tellChange();
    return true;
  }

  function awardMilestones(owner: string): void {
    const snapshot = read(owner);
    for (const { id, counter, target } of GAME_MILESTONES) {
      if (snapshot[counter] >= target) unlock(id, owner);
    }
  }

  function countGames(counter: GameCounter, games: number, owner: string): void {
    if (games <= read(owner)[counter]) return;
    write(owner, { [counter]: games });
    tellChange();
  }

  const award = (id: string): boolean => unlock(id, scope());

  function checkOwner(): void {
    const owner = scope();
    if (owner === seenOwner) return;
    seenOwner = owner;
    tellChange();
  }

  function watchOwner(): void {
    const isWatched = changeListeners.size > 0;
    if (isWatched && ownerCheck === null) {
      seenOwner = scope();
      ownerCheck = Number(window.setInterval(checkOwner, OWNER_CHECK_MS));
    } else if (!isWatched && ownerCheck !== null) {
      window.clearInterval(ownerCheck);
      ownerCheck = null;
    }
  }

  async function matchSteam(): Promise<void> {
    const owner = scope();
    const steam = findSteamAchievements(window);
    // Only this player's achievements belong to the account that Steam runs under.
    if (!steam || !owner.startsWith('steam:') || !(await isSteamAvailable(steam))) return;
    const games = count(await steam.getStatInt?.(STEAM_GAMES_STAT));
    countGames('gamesPlayed', games, owner);
    awardMilestones(owner);
    const { unlocked, gamesPlayed } = read(owner);
    if (gamesPlayed > games) await steam.setStatInt?.(STEAM_GAMES_STAT, gamesPlayed);
    for (const id of Object.keys(unlocked)) {
      if (scope() !== owner) return;
      await steam.unlockAchievement?.(id);
    }
  }

  return {
    setUserReader(read) {
      readUser = read;
      checkOwner();
    },
    setAwardPolicy(allow) {
      mayAward = allow;
    },
    scope,
    award,
    unlockAchievement: award,

    onUnlock(listener) {
      unlockListeners.add(listener);
      return () => void unlockListeners.delete(listener);
    },

    subscribe(listener) {
      changeListeners.add(listener);
      watchOwner();
      return () => {
        changeListeners.delete(listener);
        watchOwner();
      };
    },

    snapshot: () => read(scope()),

    recordGamePlayed() {
      const owner = scope();
      countGames('gamesPlayed', read(owner).gamesPlayed + 1, owner);
      awardMilestones(owner);
    },

    recordClassicGameFinished(owner) {
      countGames('classicGamesFinished', read(owner || GUEST).classicGamesFinished + 1, owner || GUEST);
      awardMilestones(owner || GUEST);
    },

    syncProfileGames(total, owner, options) {
      if (!owner) return;
      countGames('gamesPlayed', count(total), owner);
      if (options.awardMilestones) awardMilestones(owner);
    },

    syncCampaignProgress(progress, worlds, owner, options) {
      if (!owner || !options.awardMilestones) return;
      for (const id of campaignAchievementsFromProgress(progress, worlds)) unlock(id, owner);
    },

    syncSteam() {
      steamSync ??= matchSteam()
        .catch(() => {})
        .finally(() => {
          steamSync = null;
        });
      return steamSync;
    },
  };
}

const services = new WeakMap<RuntimeWindow, AchievementService>();

/** The one service of that window. */
export function getAchievementRuntime(window: RuntimeWindow): AchievementService {
  const service = services.get(window) ?? createAchievementService(window);
  services.set(window, service);
  return service;
}
