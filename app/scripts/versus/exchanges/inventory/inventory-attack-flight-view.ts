/*
 * Sends an attack card from its inventory slot to a rival's portrait and hands the caller a handle
 * on that flight. `launch` measures both ends, prepares the card or a clone of it, and plays one
 * animation through page effects made for this flight alone. `finished` and `cancel` lead to the
 * same clean-up, so the caller may use either.
 */
import { prefersReducedMotion } from '../../../campaign/map/reduced-motion';
import type { CardUseOptions } from '../../../inventory/card-use';
import type { VersusInventoryAttackFlightDeps } from '../../../inventory/gameplay-composition-types';
import { bodyRectOf, centerOf, createPageEffects, glow, pose, restartClass, sizeTo } from '../page-effects';

const SWALLOWING_CLASS = 'is-swallowing-inventory-attack';
const REDUCED_MOTION_MS = 180;

/** An attack card on its way from its slot to a rival's portrait. */
export interface VersusInventoryAttackFlightView {
  launch: CardUseOptions['launchFlight'];
}

export function createVersusInventoryAttackFlightView(
  deps: VersusInventoryAttackFlightDeps,
): VersusInventoryAttackFlightView {
  const { document, window } = deps;

  return Object.freeze<VersusInventoryAttackFlightView>({
    launch(source, targetId, { item, totalCount }) {
      const avatar = deps.getAvatar(targetId);
      const from = bodyRectOf(deps, source);
      const to = bodyRectOf(deps, avatar);
      // Tested before anything on the page changes, so a null answer leaves the source card and
      // the portrait as they were.
      if (!avatar || !from || !to) return null;

      // The last card of a stack leaves its slot itself.
      const projectile = (totalCount <= 1 ? source : source.cloneNode(true)) as HTMLElement;
      projectile.classList.add('versus-inventory-attack-flight');
      projectile.classList.toggle('is-card', deps.itemMeta(item).card);
      projectile.setAttribute('alt', '');
      projectile.setAttribute('draggable', 'false');
      projectile.setAttribute('aria-hidden', 'true');
      sizeTo(projectile, from);

      const effects = createPageEffects({
        document,
        startTimeout: (callback, ms) => window.setTimeout(callback, ms),
        cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
      });
      effects.place(projectile, centerOf(from));
      restartClass(avatar, SWALLOWING_CLASS);

      let landed = false;
      // Runs its body once. When `finished` resolves after a `cancel`, the flag keeps it from
      // stripping the class off a portrait that a later flight has already marked again.
      function land(): void {
        if (landed) return;
        landed = true;
        effects.release();
        avatar?.classList.remove(SWALLOWING_CLASS);
      }

      const dx = centerOf(to).x - centerOf(from).x;
      const dy = centerOf(to).y - centerOf(from).y;
      // With dx 200 and dy -100, the card is at (172, -120) after 62% of the time, above the
      // portrait's centre, reaches (200, -100) at 78%, and shrinks there to 0.04 of its size.
      const flight = effects.play(
        projectile,
        [
          { transform: pose(0, 0, 1), filter: glow(1), opacity: 1 },
          {
            transform: pose(0.86 * dx, 0.86 * dy - 34, 0.9, -5),
            filter: glow(1.22),
            opacity: 1,
            offset: 0.62,
          },
          { transform: pose(dx, dy, 1.08, 2), filter: glow(1.7), opacity: 1, offset: 0.78 },
          { transform: pose(dx, dy, 0.04, 9), filter: glow(2.5, 4), opacity: 0 },
        ],
        {
          duration: prefersReducedMotion(document) ? REDUCED_MOTION_MS : deps.durationMs,
          easing: 'cubic-bezier(.2,.72,.22,1)',
        },
      );
      return { finished: flight.then(land), cancel: land };
    },
  });
}
