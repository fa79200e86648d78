/*
 * Keeps the chosen music theme, draws the options and previews a theme on choice. Paging, dragging
 * and coasting belong to the carousel, which passes a tapped or clicked element back through
 * `onSelect`; the option is then marked and its theme started. The first preview that finds audio
 * active notes the track playing at that moment, and `restorePreview` uses that note once.
 * `render` fills the strip, so it has to run before there is an option to choose.
 */
import type { MusicEngine } from '../../../audio/music-engine';
import {
  MUSIC_THEME_OPTIONS,
  type MusicTheme,
  normalizeMusicTheme,
  resolveLevelMusicTheme,
} from '../../../audio/music-themes';
import { buildElement } from '../../build-element';
import { type CarouselClock, createWorldOptionCarousel, type WorldOptionCarousel } from './option-carousel';

export interface WorldMusicSelectorDeps extends Partial<CarouselClock> {
  document: Document;
  translate(key: string): string;
  isLocked(): boolean;
  isAudioActive(): boolean;
  getAudioCtx(): unknown;
  music: Pick<MusicEngine, 'play' | 'playForWorld' | 'stop' | 'getCurrentTrack'> | null | undefined;
  playMainMenuMusic(): void;
}

/** The world dialog's strip of themes. A theme plays as soon as it is chosen. */
export interface WorldMusicSelector extends Omit<WorldOptionCarousel, 'scheduleUpdate'> {
  readonly value: MusicTheme;
  render(selected?: unknown): void;
  startPreview(theme: unknown): void;
  /** Brings back what played before the first preview; works after `release` too. */
  restorePreview(): void;
}

export function createWorldMusicSelector(deps: WorldMusicSelectorDeps): WorldMusicSelector {
  const { document } = deps;
  let chosen: MusicTheme = 'random';
  // Null means that no preview has begun. A preview begun in silence is an object whose
  // `previousTrack` is null, and that one still has to be undone.
  let preview: { previousTrack: string | null } | null = null;

  const { scheduleUpdate, ...carousel } = createWorldOptionCarousel({
    ...deps,
    gridId: 'cw-music-grid',
    leftId: 'cw-music-left',
    rightId: 'cw-music-right',
    onSelect(element) {
      const option = element.closest<HTMLElement>('.cw-music-option');
      // False tells the carousel that nothing was taken, so it leaves the click alone. This covers
      // a locked dialog and a press between two options.
      if (deps.isLocked() || !option) return false;
      choose(option);
      startPreview(chosen);
      return true;
    },
  });

  const buildOption = ({ id, icon }: (typeof MUSIC_THEME_OPTIONS)[number]) =>
    buildElement(
      document,
      'button',
      {
        type: 'button',
        class: id === chosen ? 'cw-music-option selected' : 'cw-music-option',
        role: 'option',
        'aria-selected': String(id === chosen),
        'data-theme': id,
      },
      buildElement(document, 'span', { class: 'cw-music-icon', 'aria-hidden': 'true' }, icon),
      buildElement(document, 'span', { 'data-i18n': `music.${id}` }, deps.translate(`music.${id}`)),
    );

  function render(selected: unknown = 'random'): void {
    // Stored before the strip is looked up, so `value` is right even when the strip is not in the
    // page.
    chosen = normalizeMusicTheme(selected);
    const strip = document.getElementById('cw-music-grid');
    if (!strip) return;
    strip.replaceChildren(...MUSIC_THEME_OPTIONS.map(buildOption));
    scheduleUpdate();
  }

  /** The strip is not built anew: the option may hold the keyboard's or the controller's focus. */
  function choose(option: HTMLElement): void {
    chosen = normalizeMusicTheme(option.dataset.theme);
    for (const each of document.querySelectorAll('.cw-music-option')) {
      each.classList.toggle('selected', each === option);
      each.setAttribute('aria-selected', String(each === option));
    }
  }

  function attempt(change: () => void): void {
    try {
      change();
    } catch {
      // The dialog goes on without music.
    }
  }

  function startPreview(theme: unknown): void {
    attempt(() => {
      // With audio inactive nothing is noted either, so a later `restorePreview` leaves the music
      // as it is.
      if (!deps.isAudioActive()) return;
      deps.getAudioCtx();
      // `??=` keeps the first note: after trying three themes in a row, the track from before the
      // first one comes back, not the second theme.
      preview ??= { previousTrack: deps.music?.getCurrentTrack() ?? null };
      const played = resolveLevelMusicTheme({ musicTheme: normalizeMusicTheme(theme) });
      if (played === 'silence') deps.music?.stop();
      else deps.music?.playForWorld(played);
    });
  }

  function restorePreview(): void {
    if (!preview) return;
    const { previousTrack } = preview;
    // Cleared before the music changes, so a second call does nothing, even when the change
    // throws.
    preview = null;
    // The dialog may close behind a player who looks away while it saves.
    attempt(() => {
      // A noted track wins. Without one, the open worlds screen gets the menu music, and elsewhere
      // the preview is just stopped.
      if (previousTrack) deps.music?.play(previousTrack);
      else if (document.querySelector('#start-screen.worlds-open')) deps.playMainMenuMusic();
      else deps.music?.stop();
    });
  }

  return {
    ...carousel,
    get value() {
      return chosen;
    },
    render,
    startPreview,
    restorePreview,
  };
}
