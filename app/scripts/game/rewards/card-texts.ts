/*
 * Builds the functions that give a card its text, markup, frame and duration labels, and returns
 * them under port names. The current language, translations and card definitions are looked up
 * through callbacks.
 */
import { findCard } from '../cards/card-catalog';
import { createCardPresentation } from '../cards/card-presentation';
import { createCardRunModes } from '../cards/card-run-modes';
import type { RewardPorts } from './reward-ports';

/** What the player reads of a card, under the names by which the game asks for it. */
export function createCardTexts(api: RewardPorts) {
  // Ports wrapped in arrow functions are read when a text is asked for. Those passed directly are
  // read now, so they must already be on `api` when this runs.
  const texts = createCardPresentation({
    modes: createCardRunModes({
      runMode: api._runMode,
      isDeathmatchMode: () => api._isDeathmatchMode(),
    }).faces,
    language: () => api._languagePreferences.language,
    translate: (key) => api.t(key),
    // Converted first, so that numbers can be escaped as well.
    escapeHtml: (value) => api.escHtml(String(value)),
    isTurnModeInstantCard: api._isTurnModeInstantCard,
    deathmatchEquivalentTurns: api._deathmatchEquivalentTurns,
    findCard: (id) => findCard(api.CARD_DEFS, id),
  });
  return {
    _cardText: texts.cardText,
    _cardDescriptionText: texts.cardDescriptionText,
    _cardDescriptionMarkup: texts.cardDescriptionMarkup,
    _cardFrameAsset: texts.cardFrameAsset,
    _cardInnerMarkup: texts.cardInnerMarkup,
    _cardRarityLabel: texts.cardRarityLabel,
    _xpDurationLabel: texts.xpDurationLabel,
    _inventoryVariantDurationLabel: texts.inventoryVariantDurationLabel,
    _activeCardDurationLabel: texts.activeCardDurationLabel,
    _activeCardDurationBadge: texts.activeCardDurationBadge,
  } satisfies Partial<RewardPorts>;
}
