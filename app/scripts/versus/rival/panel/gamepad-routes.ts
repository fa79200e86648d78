/*
 * Lets a gamepad steer the pause menu and switch the watched rival in a versus match. A button
 * that closes the menu or activates an item answers true; steering acts too but answers false. The
 * direction held and the time of its next repeat are kept behind the deps, not here.
 */
import { PAD_BUTTON } from '../../../runtime/gamepad-layout';
import type { VersusGamepadRoutes, VersusGamepadRoutesDeps } from '../../opponent-input-types';

/**
 * Holding down acts at 0, 320, 485 and 650 ms; sideways the later gaps are 280 ms.
 */
const FIRST_REPEAT_MS = 320;
const SCROLL_REPEAT_MS = 280;
const SELECT_REPEAT_MS = 165;

export function createVersusGamepadRoutes(deps: VersusGamepadRoutesDeps): VersusGamepadRoutes {
  function stepAlong(pad: Gamepad, back: number, forth: number): number {
    if (deps.buttonPressed(pad, back)) return -1;
    return deps.buttonPressed(pad, forth) ? 1 : 0;
  }

  /** The d-pad alone: the left stick goes on playing. */
  function steerMenu(pad: Gamepad, now: number): void {
    const dx = stepAlong(pad, PAD_BUTTON.left, PAD_BUTTON.right);
    // Sideways wins over up and down, so a diagonal makes one move.
    const dy = dx ? 0 : stepAlong(pad, PAD_BUTTON.up, PAD_BUTTON.down);
    if (!dx && !dy) {
      // Forgetting the direction lets the next press act at once, even the same one.
      deps.setMenuDirKey('');
      deps.setMenuRepeatAt(0);
      return;
    }
    const key = `versus-pause:${dx},${dy}`;
    const isFirst = key !== deps.menuDirKey();
    if (!isFirst && now < deps.menuRepeatAt()) return;

    deps.setPauseMenuInputMode('keyboard');
    if (dy) deps.pauseSelect(deps.pauseSelectedIndex() + dy);
    // Up and down sound every time, sideways only when the cards did scroll.
    if (dy || deps.scrollPauseActiveCards(dx)) deps.playAdvanceSound();
    const repeatMs = dx ? SCROLL_REPEAT_MS : SELECT_REPEAT_MS;
    deps.setMenuDirKey(key);
    deps.setMenuRepeatAt(now + (isFirst ? FIRST_REPEAT_MS : repeatMs));
  }

  return {
    handleLiveMenu(pad, now) {
      if (!deps.pauseMenuOpen()) return false;
      if (deps.buttonEdge(pad, PAD_BUTTON.start) || deps.buttonEdge(pad, PAD_BUTTON.b)) {
        deps.hidePauseMenu();
        return true;
      }
      if (deps.buttonEdge(pad, PAD_BUTTON.a)) {
        deps.activatePauseItem();
        return true;
      }
      steerMenu(pad, now);
      return false;
    },
    handleOpponentSwitch(pad) {
      if (!deps.isVersus()) return false;
      // Both are read every time: reading is what records a button's state.
      const back = deps.buttonEdge(pad, PAD_BUTTON.l2);
      const forth = deps.buttonEdge(pad, PAD_BUTTON.r2);
      // Both triggers together cancel out, yet still count as handled.
      if (back !== forth && deps.activateOpponentSwitch(back ? -1 : 1)) deps.markGameplayInput();
      return back || forth;
    },
  };
}
