/*
 * Makes the two deathmatch cards, a heart that heals and a flail that deals damage, in the same
 * four strengths. The plain builder knows only percentages and leaves healing and hitting to the
 * functions it is given. The runtime builder wraps it and adds the step from a percentage to the
 * boss's health points. Whether a flail goes to the boss or to the rival is settled when it is
 * used, not when the cards are built.
 */
import type { CardDefinition, CardMode, CardRarity } from '../types';
import { STORED } from './card-variants';

export interface RuntimeDeathmatchCardDeps {
  modes: readonly CardMode[];
  heal(percent: number, full: boolean): unknown;
  sendFlail(percent: number): boolean;
  isInferno(): boolean;
  /**
   * Asked for at each hit, so the cards may be built before there is a boss to hit.
   */
  inferno(): { readonly health: number; damage(amount: number): unknown };
}

/** A flail takes its share of this, however much the boss has left. */
const BOSS_MAX_HEALTH = 10000;

interface DeathmatchCardVariant {
  readonly suffix: string;
  readonly rarity: CardRarity;
  readonly probability: number;
  /** Of the maximum health. */
  readonly percent: number;
}

const variant = (
  suffix: string,
  rarity: CardRarity,
  probability: number,
  percent: number,
): DeathmatchCardVariant => Object.freeze({ suffix, rarity, probability, percent });

/**
 * These two have names because the card builders single them out by identity.
 */
const COMMON = variant('common', 'comun', 20, 10);
const STRONGEST = variant('very_rare_plus', 'legendaria', 1, 75);

/**
 * Gives the order of the cards as well: all hearts from weakest to strongest, then all flails
 * likewise.
 */
export const DEATHMATCH_CARD_VARIANTS: readonly DeathmatchCardVariant[] = Object.freeze([
  COMMON,
  variant('rare', 'rara', 10, 25),
  variant('very_rare', 'epica', 5, 50),
  STRONGEST,
]);

export interface DeathmatchCardDeps extends Omit<RuntimeDeathmatchCardDeps, 'isInferno' | 'inferno'> {
  isInferno?(): boolean;
  /** False when the boss took no damage. */
  damageInferno?(percent: number): boolean;
}

/**
 * Without the two optional functions every flail goes to the rival.
 */
export function createDeathmatchCardDefs({
  modes,
  heal,
  sendFlail,
  isInferno = () => false,
  damageInferno = () => false,
}: DeathmatchCardDeps): CardDefinition[] {
  const battleHeart = (variant: DeathmatchCardVariant): CardDefinition => {
    const { suffix, rarity, probability, percent } = variant;
    // Compares the object itself, so a copy with equal values would heal only its 75 percent. The
    // strongest heart still passes 75, along with the flag for a full life.
    const full = variant === STRONGEST;
    return {
      id: `card_dm_health_${suffix}`,
      label: { en: 'Battle Heart', es: 'Corazón de batalla', 'zh-CN': '战斗之心' },
      desc: full
        ? { en: 'Restores all your life.', es: 'Recuperas toda la vida.', 'zh-CN': '恢复全部生命。' }
        : {
            en: `Restores ${percent}% of your maximum life.`,
            es: `Recuperas el ${percent}% de tu vida máxima.`,
            'zh-CN': `恢复最大生命的 ${percent}%。`,
          },
      rarity,
      probability,
      asset: 'assets/cards/card_dm_health.jpg',
      modes,
      ...STORED,
      effect: () => heal(percent, full),
    };
  };

  const spikedFlail = (variant: DeathmatchCardVariant): CardDefinition => {
    const { suffix, rarity, probability, percent } = variant;
    return {
      id: `card_dm_spiked_flail_${suffix}`,
      label: { en: 'Spiked Flail', es: 'Mangual de púas', 'zh-CN': '尖刺连枷' },
      desc: {
        en: `Deals ${percent}% of the rival's maximum health as damage, finishing them if they have less left.`,
        es: `Inflige un daño del ${percent}% de la vida máxima del rival y lo remata si le queda menos.`,
        'zh-CN': `造成对手最大生命 ${percent}% 的伤害；若剩余生命更少，则直接击败对手。`,
      },
      // The only one that the boss encounter has.
      ...(variant === COMMON && {
        infernoDesc: {
          en: `Deals ${percent}% of the demon's maximum health as damage, finishing it if it has less left.`,
          es: `Inflige un daño del ${percent}% de la vida máxima del demonio y lo remata si le queda menos.`,
          'zh-CN': `造成恶魔最大生命 ${percent}% 的伤害；若剩余生命更少，则直接击败恶魔。`,
        },
      }),
      rarity,
      probability,
      asset: 'assets/cards/card_dm_spiked_flail.jpg',
      modes,
      ...STORED,
      attackKind: 'deathmatch_flail',
      attackTitle: 'SPIKED FLAIL',
      // Hands on whether the hit landed, from either side.
      effect: () => (isInferno() ? damageInferno(percent) : sendFlail(percent)),
    };
  };

  return [...DEATHMATCH_CARD_VARIANTS.map(battleHeart), ...DEATHMATCH_CARD_VARIANTS.map(spikedFlail)];
}

/** The cards that only a deathmatch has. In the boss encounter the flail hits the boss. */
export function createRuntimeDeathmatchCardDefs({
  inferno,
  ...deps
}: RuntimeDeathmatchCardDeps): CardDefinition[] {
  return createDeathmatchCardDefs({
    ...deps,
    // Comes after the spread dependencies and turns the percentage into points: 10 percent of
    // 10000 is 1000.
    damageInferno(percent) {
      const boss = inferno();
      // Must be read before the hit, which changes the same boss object.
      const before = boss.health;
      boss.damage(Math.round((BOSS_MAX_HEALTH * percent) / 100));
      // Judged by the health that was really lost, so a hit that the boss does not feel gives
      // false.
      return boss.health < before;
    },
  });
}
