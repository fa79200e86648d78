import type { CardDefinition } from '../game/cards/types';

export interface LegendaryCollectionDeps {
  /** In the order of the collection. */
  collectionIds: readonly string[];
  cardDefs(): readonly CardDefinition[];
  /** Absent for a guest. */
  playerId(): string | undefined;
  isAdminModeActive(): boolean;
  ownedProfileCards(): readonly string[];
  language(): string;
  /** A text of a card in the player's language. */
  cardText(text: CardDefinition['label']): string;
  t(key: string): string;
}

/** The creatures that a player has captured, and those still to be found. */
export interface LegendaryCollectionSession {
  collectibleDefs(): CardDefinition[];
  /** Only a signed-in player can collect. */
  collectionAvailable(): boolean;
  /** Shows an administrator the whole collection. */
  activateAllAdminPreview(): void;
  clearAdminPreview(): void;
  ownedCards(): ReadonlySet<string>;
  trophyName(card: CardDefinition): string;
  /** The picture of a trophy that isn't found yet. */
  mysteryAsset(card: CardDefinition): string;
  /** Where a missing trophy is to be found. */
  findInWorldHint(card: CardDefinition): string;
}

/** In English, Spanish and Chinese. The cards themselves have longer names. */
const TROPHY_NAMES: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  legendary_minotaur: { en: 'Minotaur', es: 'Minotauro', 'zh-CN': '牛头怪' },
  legendary_ent: { en: 'Ent', es: 'Ent', 'zh-CN': '树人' },
  legendary_anubis: { en: 'Anubis', es: 'Anubis', 'zh-CN': '阿努比斯' },
  legendary_kraken: { en: 'Kraken', es: 'Kraken', 'zh-CN': '海妖' },
  legendary_yeti: { en: 'Yeti', es: 'Yeti', 'zh-CN': '雪人' },
  legendary_phoenix: { en: 'Phoenix', es: 'Fénix', 'zh-CN': '凤凰' },
  legendary_medusa: { en: 'Medusa', es: 'Medusa', 'zh-CN': '美杜莎' },
  legendary_golem: { en: 'Golem', es: 'Gólem', 'zh-CN': '魔像' },
  legendary_leviathan: { en: 'Leviathan', es: 'Leviatán', 'zh-CN': '利维坦' },
  legendary_ziraroz: { en: 'Ziraroz', es: 'Ziraroz', 'zh-CN': '齐拉罗兹' },
};

const FILE_EXTENSION = /(?=\.[a-z0-9]+$)/i;

export function createLegendaryCollectionSession(deps: LegendaryCollectionDeps): LegendaryCollectionSession {
  const { collectionIds, t } = deps;
  let adminPreview: ReadonlySet<string> | null = null;

  return {
    collectibleDefs: () =>
      collectionIds.flatMap((id) => deps.cardDefs().find((card) => card.id === id && card.collectible) ?? []),
    collectionAvailable: () => Boolean(deps.playerId()),
    activateAllAdminPreview() {
      adminPreview = new Set(collectionIds);
    },
    clearAdminPreview() {
      adminPreview = null;
    },
    ownedCards: () => (deps.isAdminModeActive() && adminPreview) || new Set(deps.ownedProfileCards()),

    trophyName(card) {
      const names = TROPHY_NAMES[card.id];
      return names?.[deps.language()] ?? names?.en ?? deps.cardText(card.label);
    },

    mysteryAsset: ({ asset = '', collectible }) =>
      collectible ? asset.replace(FILE_EXTENSION, '_mystery') : asset,

    findInWorldHint({ victoryOnly, worldKey = '' }) {
      if (victoryOnly) return t('legendary.zirarozHint');
      const nameKey = `world.${worldKey}.name`;
      const name = t(nameKey);
      const world = name === nameKey ? worldKey : name;
      return t('legendary.findInWorld').replace('{world}', () => world);
    },
  };
}
