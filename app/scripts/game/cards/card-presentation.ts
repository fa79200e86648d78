/*
 * Turns card definitions and active entries into the texts, style classes and HTML that the player
 * sees. It keeps no state of its own: language, running mode and turn rules are asked through the
 * ports at each call, so one instance follows a change of either. A face is built from the inside
 * out: the duration label comes first, goes into the description, and the result is escaped and
 * marked up. Active entries take the other path, from their id to the definition and then to the
 * counters they carry. Labels are plain text, to be escaped by whoever puts them into markup.
 */
import { isConsumableActiveCard } from './card-catalog';
import { compactSeconds, readableSeconds } from './card-duration-texts';
import { normalizedCardDuration, SECONDS_PER_LEVEL } from './card-durations';
import { cardFamilyId } from './card-families';
import { inventoryCanonicalCardMode } from './card-mode-policy';
import type { AnyCardMode } from './card-modes';
import { cardRarity } from './card-rarities';
import type { CardRunModes } from './card-run-modes';
import type { ActiveCard, CardDefinition, LocalizedText } from './types';

/**
 * Also handed to the locale-aware case functions, so a new code must be a well-formed language
 * tag; a malformed one makes them throw.
 */
export type LanguageCode = 'en' | 'es' | 'zh-CN';

export interface CardPresentationPorts {
  modes: CardRunModes['faces'];
  language(): LanguageCode;
  translate(key: string): string;
  escapeHtml(value: unknown): string;
  isTurnModeInstantCard(card: CardDefinition, mode?: AnyCardMode): boolean;
  /**
   * Zero means that the card has no length in turns; the callers then fall back to levels.
   */
  deathmatchEquivalentTurns(card: CardDefinition): number;
  findCard(id: string): CardDefinition | undefined;
}

type Card = CardDefinition | null | undefined;
type Entry = ActiveCard | null | undefined;
export type DurationTier = 'tier-bronze' | 'tier-silver' | 'tier-gold';

/** What the player reads of a card. Without a mode, the running game decides. */
export interface CardPresentation {
  cardText(field: LocalizedText | null | undefined): string;
  cardDescriptionText(card: CardDefinition, mode?: AnyCardMode): string;
  /** Escaped; a creature's clue to its world's secret stands out. */
  cardDescriptionMarkup(card: CardDefinition, description: string): string;
  levelDurationLabel(card: CardDefinition): string;
  /** How long the card lasts, as on its face. */
  xpDurationLabel(card: Card, mode?: AnyCardMode): string;
  xpDurationTierClass(card: Card, mode?: AnyCardMode): DurationTier;
  /** How long it lasts, as in the inventory's catalogue. */
  inventoryVariantDurationLabel(
    card: CardDefinition,
    category?: 'cards' | 'versus-cards' | (string & {}),
  ): string;
  cardFrameAsset(card: Card): string;
  cardRarityLabel(card: Card): string;
  /** A card's face: to be put into an `xp-card-inner` inside an `xp-card` with the card's rarity as class. */
  cardInnerMarkup(card: Card, options?: { mode?: AnyCardMode }): string;
  /** What an active card has left. */
  activeCardDurationLabel(entry: Entry, count?: number): string;
  /** The same for a badge; may be markup. */
  activeCardDurationBadge(entry: Entry, count?: number): string;
}

export function createCardPresentation(ports: CardPresentationPorts): CardPresentation {
  const { modes, translate, escapeHtml } = ports;

  function cardText(field: LocalizedText | null | undefined): string {
    if (!field) return '';
    // Just a missing translation falls back to English. An empty one counts as present, so
    // `'zh-CN': ''` gives an empty text.
    return typeof field === 'string' ? field : (field[ports.language()] ?? field.en ?? '');
  }

  function cardDescriptionText(card: CardDefinition, mode?: AnyCardMode): string {
    // The boss text wins over a requested mode, so this has to stay ahead of the mode checks.
    if (modes.isInferno() && card.infernoDesc) return cardText(card.infernoDesc);
    // Asking for the campaign during a survival run still means survival; asking for a duel does
    // not.
    const inSurvival = mode === 'survival' || (modes.survivalMode() && (!mode || mode === 'campaign'));
    if (inSurvival) return cardText(card.survivalDesc || card.desc);
    const shown = inventoryCanonicalCardMode(mode) ?? (modes.isDeathmatchMode() ? 'deathmatch' : undefined);
    const own = {
      deathmatch: card.deathmatchDesc,
      duel: card.duelDesc,
      campaign: card.campaignDesc,
    };
    // An empty or missing text for the mode gives way to the shared description.
    return cardText((shown && own[shown]) || card.desc);
  }

  function cardDescriptionMarkup(card: CardDefinition, description: string): string {
    const keyword = card.collectible ? cardText(card.secretHint) : '';
    // Without a keyword the search must be skipped: an empty string is found at 0 and would put an
    // empty highlight at the front.
    const start = keyword ? description.toLowerCase().indexOf(keyword.toLowerCase()) : -1;
    if (start < 0) return escapeHtml(description);
    const end = start + keyword.length;
    const found = escapeHtml(description.slice(start, end));
    // The three pieces are escaped after cutting, since escaping first would shift the positions.
    // For "Look at the Circles & wait" and the clue "CIRCLES" the cut runs from 12 to 19, and the
    // ampersand is escaped in the tail.
    return `${escapeHtml(description.slice(0, start))}<strong class="xp-card-secret-keyword">${found}</strong>${escapeHtml(description.slice(end))}`;
  }

  const counted = (count: number, one: string, many: string): string =>
    `${count} ${translate(count === 1 ? one : many)}`;

  const levelDurationLabel = (card: CardDefinition): string =>
    counted(normalizedCardDuration(card), 'xp.level', 'xp.levels');

  /** "3 Levels", as a title has it. */
  function inventoryLevelLabel(card: CardDefinition): string {
    const levels = normalizedCardDuration(card);
    // The whole word is lowered before its first letter is raised, so the result doesn't depend on
    // how the translation is capitalised.
    const word = translate(levels === 1 ? 'xp.level' : 'xp.levels').toLocaleLowerCase(ports.language());
    return `${levels} ${word.charAt(0).toLocaleUpperCase(ports.language())}${word.slice(1)}`;
  }

  /** Whether the card's face tells its length in seconds. */
  function isTimed(card: CardDefinition, mode?: AnyCardMode): boolean {
    if (card.instant || card.collectible || isConsumableActiveCard(card)) return false;
    if (card.inventory) return Number(card.durationSeconds) > 0;
    if (normalizedCardDuration(card) === 0 || ports.isTurnModeInstantCard(card, mode)) return false;
    // The boss encounter takes the campaign's cards and runs against the clock.
    if (modes.isInferno() && (!mode || mode === 'campaign')) return true;
    // A requested mode decides alone: a card asked for as campaign during a duel is told in
    // levels.
    if (mode) return mode === 'deathmatch' || mode === 'duel';
    return !modes.survivalMode() && (modes.isDeathmatchMode() || modes.isVersusMode());
  }

  const secondsOf = (card: CardDefinition): number => {
    // Missing, zero and negative values are passed over, and the versus length comes before the
    // general one. With neither, levels are converted: 2 levels make 60 seconds.
    const own = [card.versusDurationSeconds, card.durationSeconds].find((seconds) => Number(seconds) > 0);
    return own ?? normalizedCardDuration(card) * SECONDS_PER_LEVEL;
  };

  function xpDurationLabel(card: Card, mode?: AnyCardMode): string {
    if (!card) return '';
    if (card.collectible) return translate('inventory.collectible');
    if (card.instant || ports.isTurnModeInstantCard(card, mode)) return translate('xp.instant');
    if (card.inventory) {
      // A missing length becomes NaN, which fails the comparison below and leads to the plain
      // inventory label.
      const seconds = Number(card.durationSeconds);
      return seconds > 0 ? readableSeconds(seconds, ports.language()) : translate('xp.inventory');
    }
    // Has to come before the check for permanent cards, because cards with charges may carry a
    // duration of 0.
    if (isConsumableActiveCard(card)) return counted(1, 'xp.use', 'xp.uses');
    if (normalizedCardDuration(card) === 0) return translate('xp.permanent');
    return isTimed(card, mode)
      ? readableSeconds(secondsOf(card), ports.language())
      : levelDurationLabel(card);
  }

  function xpDurationTierClass(card: Card, mode?: AnyCardMode): DurationTier {
    // Charges are sorted out first; their duration of 0 would otherwise earn them gold on the next
    // line.
    if (!card || isConsumableActiveCard(card)) return 'tier-bronze';
    if (card.collectible || card.duration === 0) return 'tier-gold';
    if (card.instant || card.inventory || ports.isTurnModeInstantCard(card, mode)) return 'tier-bronze';
    const countsTurns = mode ? mode === 'deathmatch' : !modes.survivalMode() && modes.isDeathmatchMode();
    // Turns count in deathmatch if there are any, then levels, then 1 for a card without a
    // duration. Two levels are silver in a duel, but gold in deathmatch once they equal more than
    // three turns.
    const visible = (countsTurns && ports.deathmatchEquivalentTurns(card)) || card.duration || 1;
    if (visible <= 1) return 'tier-bronze';
    return visible <= 3 ? 'tier-silver' : 'tier-gold';
  }

  function durationKind(card: CardDefinition, mode?: AnyCardMode): string {
    if (card.instant || card.inventory || ports.isTurnModeInstantCard(card, mode)) return 'inventory';
    return !isConsumableActiveCard(card) && card.duration === 0 ? 'permanent' : 'limited';
  }

  const cardFrameAsset = (card: Card): string => cardRarity(card).frame;
  const cardRarityLabel = (card: Card): string => translate(cardRarity(card).labelKey);

  /** Both pictures are there when the face starts to move. */
  const picture = (className: string, source: string): string =>
    `<img class="${className}" src="${escapeHtml(source)}" alt="" draggable="false" loading="eager" decoding="sync" fetchpriority="high">`;

  function cardInnerMarkup(card: Card, { mode }: { mode?: AnyCardMode } = {}): string {
    if (!card) return '';
    const duration = xpDurationLabel(card, mode);
    // The replacement is a function so that a `$` in the label is taken literally. It fills the
    // first placeholder and runs before escaping, so the label is escaped along with the
    // description.
    const description = cardDescriptionText(card, mode).replace('{duration}', () => duration);
    const badge = [
      'xp-card-duration',
      durationKind(card, mode),
      xpDurationTierClass(card, mode),
      ...(isTimed(card, mode) ? ['is-timed'] : []),
    ];
    // `cardDescriptionMarkup` returns finished HTML, so its result goes in as it is; escaping it
    // again would show the highlight's tags as text.
    return [
      picture('xp-card-art', card.asset ?? ''),
      picture('xp-card-frame-img', cardFrameAsset(card)),
      `<div class="xp-card-fname">${escapeHtml(cardText(card.label))}</div>`,
      `<div class="xp-card-fdesc">${cardDescriptionMarkup(card, description)}</div>`,
      '<div class="xp-card-meta">',
      `<span class="xp-card-rarity-chip ${escapeHtml(card.rarity ?? '')}">${escapeHtml(cardRarityLabel(card))}</span>`,
      `<span class="${badge.join(' ')}">${escapeHtml(duration)}</span>`,
      '</div>',
    ].join('');
  }

  // The members work on closures and not on `this`, so callers may take them out of the object one
  // by one.
  return Object.freeze({
    cardText,
    cardDescriptionText,
    cardDescriptionMarkup,
    levelDurationLabel,
    xpDurationLabel,
    xpDurationTierClass,
    inventoryVariantDurationLabel(card: CardDefinition, category = 'cards') {
      if (card.instant || card.inventory || card.collectible || isConsumableActiveCard(card)) {
        // No mode is passed on, so for these kinds the running game decides even in the catalogue.
        return xpDurationLabel(card);
      }
      if (normalizedCardDuration(card) === 0) return translate('xp.permanent');
      // Chests count levels even in the versus list: `chest_gold_1` reads "1 Level" where another
      // card of one level shows seconds.
      const isTimedCategory = category === 'versus-cards' && !cardFamilyId(card).startsWith('chest_');
      return isTimedCategory ? compactSeconds(secondsOf(card)) : inventoryLevelLabel(card);
    },
    cardFrameAsset,
    cardRarityLabel,
    cardInnerMarkup,
    activeCardDurationLabel(entry: Entry, count = 1) {
      if (!entry) return '';
      const card = ports.findCard(entry.id);
      if (isConsumableActiveCard(card)) {
        // Fractions are cut off, and zero, negative or non-numeric counts become 1.
        return counted(Math.max(1, Math.floor(Number(count)) || 1), 'xp.use', 'xp.uses');
      }
      if (entry.levelsRemaining === 0) return translate('xp.permanent');
      const inSurvival = modes.survivalMode();
      // Survival ignores the seconds an entry may carry. The finite check lets entries without a
      // clock fall through to levels or turns.
      if (!inSurvival && Number.isFinite(entry.secondsRemaining))
        return compactSeconds(entry.secondsRemaining!);
      const left = Math.max(1, entry.levelsRemaining);
      const countsTurns =
        !inSurvival && modes.isDeathmatchMode() && card && ports.deathmatchEquivalentTurns(card) > 0;
      return countsTurns ? counted(left, 'xp.turn', 'xp.turns') : counted(left, 'xp.level', 'xp.levels');
    },
    activeCardDurationBadge(entry: Entry) {
      if (!entry) return '';
      if (isConsumableActiveCard(ports.findCard(entry.id))) return '1';
      if (entry.levelsRemaining === 0) return '&infin;';
      if (!modes.survivalMode() && Number.isFinite(entry.secondsRemaining)) {
        // Rounded up, so 12.2 shows "13s" and a card with a fraction of a second left doesn't yet
        // show zero.
        return `${Math.ceil(entry.secondsRemaining!)}s`;
      }
      return String(Math.max(1, entry.levelsRemaining));
    },
  });
}
