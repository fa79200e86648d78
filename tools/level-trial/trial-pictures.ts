import type { RuntimeEnvironment, RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';

/**
 * Lets what moves or waits on the page itself do so on the game's clock: experience counts only once its number has
 * flown to its place. To be asked before a game is built.
 */
export function takeOverPictures(
  page: RuntimeWindow,
  { startTimeout, cancelTimeout }: Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>,
): void {
  const { animate } = page.Element.prototype;
  page.Element.prototype.animate = function (...motion) {
    const animation = animate.apply(this, motion);
    const endTime = Number(animation.effect?.getComputedTiming().endTime);
    animation.pause();
    if (Number.isFinite(endTime))
      startTimeout(() => animation.playState !== 'idle' && animation.finish(), endTime);
    return animation;
  };
  page.HTMLImageElement.prototype.decode = () => Promise.resolve();
  Object.assign(page, { setTimeout: startTimeout, clearTimeout: cancelTimeout });
}
