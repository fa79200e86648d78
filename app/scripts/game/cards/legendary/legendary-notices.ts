/*
 * Turns two events into floating text over the board: a found secret, and creatures drawn near by
 * an earthquake. Both can carry a still picture, which for a creature is its mystery image. The
 * view keeps no state; the world, the choice of creature and the chance come from the resonance
 * session through `deps`.
 */
import { fillText } from '../../../i18n/fill-text';
import type { LegendaryNotices, LegendaryRuntimeDeps } from '../card-effects-types';
import type { CardDefinition } from '../types';
import type { LegendaryResonanceSession } from './legendary-resonance';

export interface LegendaryNoticeDeps
  extends Pick<
      LegendaryRuntimeDeps,
      | 'ownedGuide'
      | 'definitions'
      | 'mysteryAsset'
      | 'trophyName'
      | 'showFloatingText'
      | 'translate'
      | 'locale'
    >,
    Pick<LegendaryResonanceSession, 'activeWorldKey' | 'noticeDef' | 'formatChance' | 'offerChance'> {}

/** Over the board's upper part; lower when no picture stands above the text. */
const HEIGHT = 4.2;
const HEIGHT_WITHOUT_PICTURE = 1.8;

/** The picture grows in place, without the sound of something won. */
const still = (src: string) => ({ src, stationary: true, playSound: false });

export function createLegendaryNoticeView(deps: LegendaryNoticeDeps): LegendaryNotices {
  const { translate } = deps;

  /** The guide of the world; for who hasn't found it, the outline of a creature that lives there. */
  function secretPicture(): string | undefined {
    const guide = deps.ownedGuide();
    if (guide) return guide.asset;
    const worldKey = deps.activeWorldKey();
    // The list is passed in because noticeDef would otherwise take only the missing creatures.
    // Here owned ones count too, so a world whose creatures are all found still has a picture.
    const creature = deps.noticeDef(
      deps.definitions().filter((card) => card.collectible && card.worldKey === worldKey),
    );
    return creature ? deps.mysteryAsset(creature) : undefined;
  }

  return Object.freeze({
    secretFound() {
      const picture = secretPicture();
      const height = picture ? HEIGHT : HEIGHT_WITHOUT_PICTURE;
      const details = picture ? { pickup: still(picture) } : {};
      deps.showFloatingText(translate('secret.found'), 0, height, 'secret-found', 0, 2200, details);
    },
    resonance(card: CardDefinition | null | undefined) {
      // noticeDef gives null when there is no creature to name; nothing is shown then, and the
      // caller gets false.
      if (!card) return false;
      const creature = deps.trophyName(card).toLocaleUpperCase(deps.locale());
      // Asks for the raised chance. recordEarthquake counts before it notifies, so the number
      // already includes the earthquake being announced.
      const chance = deps.formatChance(deps.offerChance(card, true));
      deps.showFloatingText(
        fillText(translate('legendary.nearby'), { creature }),
        0,
        HEIGHT,
        'legendary-resonance',
        260,
        1700,
        {
          reward: fillText(translate('legendary.nearbyChance'), { chance }),
          pickup: still(deps.mysteryAsset(card)),
        },
      );
      return true;
    },
  });
}
