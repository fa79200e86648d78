import type { MenuMusicSession } from './menu-music-session';
import type { MusicEngine } from './music-engine';
import type { LevelMusic, LevelMusicTheme } from './music-themes';

export interface RuntimeMusicRoutingDeps {
  activeLevelConfig(): LevelMusic | null | undefined;
  resolveLevelMusicTheme(config: LevelMusic | null | undefined): LevelMusicTheme;
  music: Pick<MusicEngine, 'stop' | 'playForWorld'>;
  menuMusic(): Pick<MenuMusicSession, 'play'>;
  /** The ending preview plays music of its own. */
  endgamePreviewActive(): boolean;
}

export interface RuntimeMusicRouting {
  /** Plays the active level's theme, or silence if that is its theme. */
  playLevel(): void;
  playMenu(): void;
}

export function createRuntimeMusicRouting(deps: RuntimeMusicRoutingDeps): RuntimeMusicRouting {
  return {
    playLevel() {
      const theme = deps.resolveLevelMusicTheme(deps.activeLevelConfig());
      if (theme === 'silence') deps.music.stop();
      else deps.music.playForWorld(theme);
    },
    playMenu() {
      if (!deps.endgamePreviewActive()) deps.menuMusic().play();
    },
  };
}
