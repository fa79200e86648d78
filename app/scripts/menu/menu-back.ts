/*
 * Builds a single function that leaves one opened screen per call and reports whether it left
 * anything. Each call reads the state classes on the start screen afresh. Screens with a closing
 * routine of their own come first, then those left by pressing their back button, and the play
 * layer comes last.
 */
import { publishedLobby } from '../runtime/lobby-window';
import type { ChildScreen } from './child-screens';
import { findStartScreen } from './child-screens';
import type { PlayLayer } from './play-layer';
import type { ClassicScreen, StartCarouselDeps } from './title/start-carousel-types';

export interface MenuBackDeps
  extends Pick<
    StartCarouselDeps,
    | 'window'
    | 'document'
    | 'closeCredits'
    | '_onlineDetailState'
    | '_closeOnlineDetail'
    | 'playMenuConfirmSound'
  > {
  classicScreen: ClassicScreen;
  playLayer: PlayLayer;
}

/** The screens that a click on their own back button closes. An open level lies over the list of worlds. */
const BACK_BUTTONS: readonly (readonly [screen: ChildScreen, button: string])[] = [
  ['settings-open', 'btn-ajustes-volver'],
  ['achievements-open', 'btn-logros-volver'],
  ['inventory-open', 'btn-inventario-volver'],
  ['rankings-open', 'btn-rankings-volver'],
  ['online-open', 'btn-online-volver'],
  ['level-open', 'btn-editor-volver'],
  ['worlds-open', 'btn-worlds-volver'],
];

/** Goes back by one screen, out of whatever the menu has opened; false when there was nothing to leave. */
export function createMenuBack(deps: MenuBackDeps): () => boolean {
  const { document, classicScreen, playLayer } = deps;

  // Hands the closing routine back unrun, so that undefined sends goBack on to the button table.
  // While _onlineDetailState is set, the detail closes here and btn-online-volver isn't pressed.
  function close(shows: (screen: ChildScreen) => boolean): (() => unknown) | undefined {
    if (shows('versus-lobby-open')) return () => publishedLobby(deps.window)?.close?.();
    if (classicScreen.isOpen()) return () => classicScreen.close();
    if (shows('credits-open')) return () => deps.closeCredits();
    if (shows('online-open') && deps._onlineDetailState) return () => deps._closeOnlineDetail();
    return undefined;
  }

  return function goBack(): boolean {
    const classes = findStartScreen(document)?.classList;
    const shows = (screen: ChildScreen) => classes?.contains(screen) ?? false;

    const closeScreen = close(shows);
    if (closeScreen) {
      closeScreen();
      return true;
    }
    // The first match wins, so the order of the table decides: with level-open and worlds-open
    // both set, the level's button is pressed.
    const named = BACK_BUTTONS.find(([screen]) => shows(screen));
    if (named) {
      const button = document.getElementById(named[1]) as HTMLButtonElement | null;
      // A disabled button ignores click(), so the answer is false, and the play layer isn't tried
      // while this screen still shows.
      if (!button || button.disabled) return false;
      button.click();
      return true;
    }
    if (!playLayer.isOpen) return false;
    deps.playMenuConfirmSound();
    playLayer.setOpen(false);
    return true;
  };
}
