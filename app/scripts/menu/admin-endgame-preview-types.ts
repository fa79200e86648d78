import type { MenuMusicSession } from '../audio/menu-music-session';
import type { MusicEngine } from '../audio/music-engine';
import type { RunMode } from '../game/engine/types';

/** Both clocks count up to the given frame time. */
interface PlayClock {
  accumulate(frameTime: number): void;
}

export interface AdminEndgamePreviewDeps {
  music: Pick<MusicEngine, 'getCurrentTrack' | 'isPaused' | 'play' | 'pause' | 'stop'>;
  menuMusic: Pick<MenuMusicSession, 'hasTimer' | 'clear'>;
  runMode: Pick<RunMode, 'running' | 'paused'>;
  rankingDuration: PlayClock;
  gameplayStats: PlayClock;
  now(): number;
  isMainMenuActive(): boolean;
  /** The preview opens over a game: it shows that game's own numbers. */
  useLiveData(): boolean;
  stopAttractor(): void;
  resetAttractor(): void;
  stopRankings: readonly (() => void)[];
  stopInput: readonly (() => void)[];
  unlockAudio(): unknown;
  /** Both previews run `restore` when the last page closes. */
  preview(restore: () => void, options: { useLiveData: boolean }): void;
  communityCampaign(): boolean;
  communityPreview(restore: () => void): void;
  playMainMenuMusic(): void;
}

/** Lets an administrator see the game's ending at any moment. */
export interface AdminEndgamePreview {
  /** False when one is open already. */
  open(): boolean;
  active(): boolean;
  /** A match has taken over: what the preview had interrupted stays as the match leaves it. */
  abandon(): void;
}
