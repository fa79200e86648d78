/** Under which name the running game is reported. */
export type GameplayMode =
  'versus' | 'coop' | 'survival' | 'practice_community' | 'practice_campaign' | 'community' | 'campaign';

/** Under which heading the play statistics count a game. */
export type StatsCategory =
  'survival' | 'coop' | 'versusDeathmatch' | 'versusCampaign' | 'versusDuel' | 'community' | 'campaign';

export interface GameplayModeSnapshot {
  versus: boolean;
  coop: boolean;
  survival: boolean;
  demo: boolean;
  editorPlay: boolean;
  practice: boolean;
  /** A community or editor world is being played. */
  onlineWorld: boolean;
  trailer: boolean;
  recording: boolean;
  admin: boolean;
  versusMissionsMode?: string | null;
}

export interface GameplayModeSessionDeps {
  read(): GameplayModeSnapshot;
  /** Tells the lobby that the player's presence has changed. May fail, at once or later. */
  syncSocialSession(): unknown;
}

export interface GameplayModeSession {
  /** Null for the demo and for a playtest from the editor. */
  mode(): GameplayMode | null;
  /** Null for a game that counts for no category. */
  statsCategory(): StatsCategory | null;
  activity(): 'playing' | 'available';
  setSocialGameplay(active: unknown): void;
  /** Whether a one-time hint that is shown now counts as seen for good. */
  shouldPersistHelperSeen(): boolean;
  readonly socialGameplayActive: boolean;
  release(): void;
}

function gameplayModeOf(game: GameplayModeSnapshot): GameplayMode | null {
  if (game.versus) return 'versus';
  if (game.coop) return 'coop';
  if (game.survival) return 'survival';
  if (game.demo || game.editorPlay) return null;
  if (game.practice) return game.onlineWorld ? 'practice_community' : 'practice_campaign';
  return game.onlineWorld ? 'community' : 'campaign';
}

/** Survival goes before co-op and co-op before versus: not the order in which a mode gets its name. */
function statsCategoryOf(game: GameplayModeSnapshot): StatsCategory | null {
  if (game.demo || game.editorPlay || game.trailer || game.recording || game.admin) return null;
  if (game.survival) return 'survival';
  if (game.coop) return 'coop';
  if (game.versus) {
    if (game.versusMissionsMode === 'deathmatch') return 'versusDeathmatch';
    return game.versusMissionsMode === 'campaign' ? 'versusCampaign' : 'versusDuel';
  }
  return game.onlineWorld ? 'community' : 'campaign';
}

export function createGameplayModeSession(deps: GameplayModeSessionDeps): GameplayModeSession {
  let socialGameplayActive = false;

  // Presence is a courtesy to friends: no failure of it may reach the game.
  async function syncPresence() {
    try {
      await deps.syncSocialSession();
    } catch {
      // The next change tells the lobby anew.
    }
  }

  return Object.freeze({
    mode: () => gameplayModeOf(deps.read()),
    statsCategory: () => statsCategoryOf(deps.read()),
    activity() {
      if (!socialGameplayActive) return 'available';
      const { demo, trailer, editorPlay } = deps.read();
      return demo || trailer || editorPlay ? 'available' : 'playing';
    },
    setSocialGameplay(active: unknown) {
      if (Boolean(active) === socialGameplayActive) return;
      socialGameplayActive = Boolean(active);
      void syncPresence();
    },
    shouldPersistHelperSeen() {
      const mode = gameplayModeOf(deps.read());
      return mode !== null && mode !== 'versus' && mode !== 'coop';
    },
    get socialGameplayActive() {
      return socialGameplayActive;
    },
    release() {
      socialGameplayActive = false;
    },
  });
}
