import type { ControlsIntroController } from '../../input/controls-intro';
import type { Challenge } from '../../rules/wire/challenge';
import { isLivingHuman } from './match-players';

/** The server holds the world back until the players have seen the controls. */
export function versusControlsGuidePending(challenge: Challenge | null | undefined): boolean {
  const match = challenge?.match;
  if (match?.world.phase !== 'preparing' || !match.players.some(isLivingHuman)) return false;
  return match.controlsGuide?.required === true && match.controlsGuide.closed !== true;
}

export type VersusControlsGuideDeps = Pick<ControlsIntroController, 'show' | 'active' | 'mode' | 'close'>;

/** Opens the guide to the controls when the server asks for it, and closes it together with the others. */
export interface VersusControlsGuideController {
  /** True while the guide blocks the world's start. */
  sync(challenge: Challenge | null | undefined): boolean;
  reset(): void;
}

export function createVersusControlsGuideController(
  intro: VersusControlsGuideDeps,
): VersusControlsGuideController {
  let shownKey = '';

  return {
    sync(challenge) {
      const mode = challenge?.gameMode === 'coop' ? 'coop' : 'versus';
      const key = [challenge?.id, challenge?.match?.world.round ?? 0, 'controls'].join(':');
      const pending = versusControlsGuidePending(challenge);
      if (pending && key !== shownKey) {
        shownKey = key;
        // A level may be showing its own.
        if (intro.active()) intro.close({ synchronized: true });
        void intro.show({ force: true, mode });
      } else if (!pending && key === shownKey) {
        shownKey = '';
        if (intro.active() && intro.mode() === mode) intro.close({ synchronized: true });
      }
      return pending;
    },
    reset() {
      shownKey = '';
    },
  };
}
