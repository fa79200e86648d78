import type { GamePorts } from '../app/ports/game-ports';
import {
  isGameShown,
  isLevelScreenShown,
  isMenuScreenInFront,
  isMenuScreenOpen,
  MAP_OPEN,
} from '../runtime/start-screen';

/**
 * How an invitation's card in the corner is answered before the player has turned to it: by Enter and the back
 * keys, or by a controller's A and B. Y turns to it. `back` is asked besides, for the back keys and B.
 */
export type CardPress = 'keys' | 'buttons' | 'back' | 'turn';

export type CardPressPorts = Pick<
  GamePorts,
  | '_canRotateCurrentBlock'
  | '_hasBlockingOverlayOpen'
  | '_infernoVictoryView'
  | '_playGate'
  | '_runMode'
  | '_settingsSlot'
  | '_virtualKeyboardState'
  | 'document'
>;

/**
 * Whether what stands before the player uses such a press itself, so that the card must leave it alone. Nobody plays
 * the menu's demo.
 */
export function createCardPresses(api: CardPressPorts): (press: CardPress) => boolean {
  const { document, _playGate: gate, _runMode: mode } = api;

  /** In a match, play that stands still for a cascade goes on at once. */
  const isMatchPlayed = (): boolean => (mode.versus || mode.coop) && !gate.isHeld();

  const usesKeys = (): boolean =>
    !mode.demo &&
    (api._hasBlockingOverlayOpen() ||
      // There they place blocks, and on the map any key starts the level.
      isLevelScreenShown(document) ||
      isMenuScreenInFront(document, MAP_OPEN) ||
      // On the map between two levels, too, and in the settings that a pause has opened.
      gate.isHeldBy('pause', 'level won') ||
      api._settingsSlot.current?.screen.returnTarget === 'pause' ||
      (isGameShown(document) && (mode.versus || mode.coop || gate.isHeld())));

  const uses: Readonly<Record<CardPress, () => boolean>> = {
    keys: usesKeys,
    buttons: () =>
      usesKeys() || (isGameShown(document) && !mode.demo) || isMenuScreenInFront(document, 'classic-open'),
    // Each of the menu's screens names what leads back from it.
    back: () => isMenuScreenOpen(document),
    turn: () =>
      api._virtualKeyboardState.active ||
      api._canRotateCurrentBlock() ||
      // These are asked first, and take whatever a controller does.
      gate.isHeldBy('controls intro', 'story') ||
      api._infernoVictoryView.active ||
      isMatchPlayed() ||
      // There, it opens the recent blocks.
      isLevelScreenShown(document),
  };
  return (press) => uses[press]();
}
