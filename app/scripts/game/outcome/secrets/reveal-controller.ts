import type { LevelSecret } from '../../launch/types';
import type { SecretRevealView } from './reveal-view';

export interface SecretRevealControllerDeps {
  view: Pick<
    SecretRevealView,
    'gogglesPreview' | 'showGoggles' | 'clearGoggles' | 'showFlash' | 'clearFlash'
  >;
  /** The active level's secret. */
  getSecret(): LevelSecret | null | undefined;
  isSecretUnlocked(): boolean;
  gogglesAvailable(): boolean;
  /** Whether the player has the card that knows this world's secrets. */
  ownsSecretGuide(): boolean;
  getOnlineWorld(): { isCommunity?: unknown } | null | undefined;
  isVersus(): boolean;
  /** A demo, a trailer or a recording: nobody plays. */
  isShowcase(): boolean;
}

/** Who may see what of a secret. Both operations answer whether they showed something. */
export interface SecretRevealController {
  /** Flashes the cells of the pattern. */
  revealClues(): boolean;
  /** Shows the blocks of the pattern until it is found. */
  showGoggles(): boolean;
}

export function createSecretRevealController(deps: SecretRevealControllerDeps): SecretRevealController {
  const { view } = deps;
  const isHidden = (): boolean => deps.isVersus() || deps.isShowcase();

  function revealClues(): boolean {
    view.clearFlash();
    const secret = deps.getSecret();
    const world = deps.getOnlineWorld();
    const isCommunity = Boolean(world) && world?.isCommunity !== false;
    if (!secret || isCommunity || isHidden() || !deps.ownsSecretGuide()) return false;
    view.showFlash(secret.pattern);
    return true;
  }

  return {
    revealClues,
    showGoggles() {
      const secret = deps.getSecret();
      if (!secret || deps.isSecretUnlocked() || view.gogglesPreview) return false;
      if (isHidden() || !deps.gogglesAvailable()) return false;
      view.showGoggles(secret.pattern);
      if (revealClues()) return true;
      view.clearGoggles();
      return false;
    },
  };
}
