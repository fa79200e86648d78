/*
 * Builds the attack cards that a player throws at a rival. Each exported factory takes ports and
 * returns one definition or a list of variants, all of them with the STORED fields, and each
 * effect forwards to a matching send method on ports. Four timed attacks go through a common
 * helper that pairs a length with a rarity and a probability. Rising Wall also carries data: its
 * wall is prepared with the offer, copied for the inventory and handed to the effect when thrown.
 */
import type { CardTablePorts } from '../card-table-ports';
import type { CardDefinition, CardOfferDetails, CardRarity } from '../types';
import { cardVariants, STORED } from './card-variants';

/**
 * Upper bound for the wall height in wallOf, where the lower bound is 1. A height of 7 becomes 3
 * and -2 becomes 1, while a missing value, 0 or text that is no number falls back to 1.
 */
const MAX_WALL_ROWS = 3;

/**
 * A single card without variants or payload: the effect sends no arguments, so how many blocks
 * fall is not settled in this definition.
 */
export const blockRain = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_piece_rain',
  label: { en: 'Block Rain', es: 'Lluvia de bloques', 'zh-CN': '方块雨' },
  desc: {
    en: "Drops blocks onto the opponent's board.",
    es: 'Deja caer bloques sobre el tablero del rival.',
    'zh-CN': '向对手的棋盘投下方块。',
  },
  rarity: 'comun',
  probability: 20,
  asset: 'assets/cards/card_vs_piece_rain.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'piece_rain',
  attackTitle: 'BLOCK RAIN',
  // The method's result is returned, so the caller of the effect receives it.
  effect: () => ports._sendVersusPieceRainCard(),
});

/** The wall is drawn for the hand and stays the same until it is thrown. */
const wallOf = ({
  versusWallHeight,
  versusWallMaterials,
  versusWallRows,
}: CardOfferDetails): CardOfferDetails => ({
  versusWallHeight: Math.min(MAX_WALL_ROWS, Math.max(1, Number(versusWallHeight) || 1)),
  versusWallMaterials: Array.isArray(versusWallMaterials) ? [...versusWallMaterials] : [],
  versusWallRows: Array.isArray(versusWallRows) ? versusWallRows.map((row) => [...row]) : [],
});

/**
 * The wall passes through three steps: prepareOffer draws it, inventoryPayload keeps a cleaned
 * copy, and effect sends it. The details have to travel with the card, because drawing again at
 * the throw could give a different wall from the one shown.
 */
export const risingWall = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_wallup',
  label: { en: 'Rising Wall', es: 'Muro ascendente', 'zh-CN': '升起的墙' },
  desc: {
    en: "Raises the opponent's board by one or more rows.",
    es: 'Sube el tablero del rival una o más filas.',
    'zh-CN': '把对手的棋盘抬高一行或多行。',
  },
  rarity: 'comun',
  probability: 20,
  asset: 'assets/cards/card_vs_wallup.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'wallup',
  attackTitle: 'WALL UP',
  // The random source comes from the caller, so the draw depends on what is passed in and not on a
  // generator chosen here.
  prepareOffer: (random) => ports._prepareVersusWallCardOffer(random),
  inventoryPayload: wallOf,
  // The only effect in these attack cards that reads the offer it is given. The copies made by
  // wallOf, down to the single rows, keep later changes to the source arrays from altering a
  // stored wall.
  effect: (offer) => ports._sendVersusWallCard(offer),
});

/**
 * Makes one card per entry of VERSUS_INVASION_VARIANTS, in that order, and an empty list if there
 * are none. Id, rarity and probability come from the entry; the rest is common to them all.
 */
export const invaders = (ports: CardTablePorts): CardDefinition[] =>
  ports.VERSUS_INVASION_VARIANTS.map(({ id, rarity, probability, maxPieces }) => ({
    id,
    label: { en: 'Invader', es: 'Invasor', 'zh-CN': '入侵者' },
    desc: {
      en: "Temporarily opens a portal to enter and invade the opponent's board.",
      es: 'Abre durante un momento un portal para entrar e invadir el tablero del rival.',
      'zh-CN': '短暂开启一道传送门，进入并入侵对手的棋盘。',
    },
    rarity,
    probability,
    asset: 'assets/cards/card_vs_invasion.jpg',
    modes: ports.CARD_MODE_PRESETS.VERSUS,
    ...STORED,
    attackKind: 'invasion_open',
    attackTitle: 'INVASOR',
    // maxPieces is not put on the card but is captured here, together with the id, so the send
    // method knows which variant was thrown.
    effect: () => ports._sendVersusInvasionCard(maxPieces, id),
  }));

/**
 * What a timed attack must supply. Rarity, probability and modes are absent because
 * timedAttackVariants fills them in.
 */
type TimedAttack = Pick<CardDefinition, 'id' | 'label' | 'desc' | 'asset' | 'attackKind' | 'attackTitle'> & {
  /**
   * Receives the same number that the card shows as its durationSeconds. The boolean it returns
   * becomes the result of the card's effect.
   */
  send(seconds: number): boolean;
  /** Seconds; the first card has no number in its id. */
  durations?: readonly [number, number, number];
  /**
   * Passed on unchanged to the three variants. Time Rush sets it, since speeding up a timer needs
   * a timer that runs out.
   */
  requiresFiniteTime?: boolean;
};

/**
 * Matched by position with the durations: the first entry goes with the shortest time. The two
 * must have equal length, so a fourth entry here would also need a longer durations tuple.
 */
const TIMED_ATTACK_TERMS: readonly { rarity: CardRarity; probability: number }[] = [
  { rarity: 'comun', probability: 25 },
  { rarity: 'rara', probability: 15 },
  { rarity: 'epica', probability: 5 },
];

/**
 * Turns one attack into three cards. For vs_fallspeed with 30, 60 and 180 seconds the ids are
 * vs_fallspeed, vs_fallspeed_60 and vs_fallspeed_180, with probabilities 25, 15 and 5. Changing a
 * duration after the first therefore changes that card's id as well.
 */
function timedAttackVariants(
  ports: CardTablePorts,
  { id, send, durations = [30, 60, 90], ...shared }: TimedAttack,
): CardDefinition[] {
  // id, send and durations were taken out of shared beforehand, so they do not end up on the
  // cards. modes comes last and so wins over the spreads.
  return cardVariants(
    { ...shared, ...STORED, modes: ports.CARD_MODE_PRESETS.VERSUS },
    TIMED_ATTACK_TERMS.map((terms, index) => {
      // The exclamation mark tells the compiler that the entry exists. That holds because both
      // lists have three items; a longer list of terms would give undefined here without a compile
      // error.
      const seconds = durations[index]!;
      return {
        id: index === 0 ? id : `${id}_${seconds}`,
        ...terms,
        durationSeconds: seconds,
        // Each card captures its own seconds, so the time sent agrees with the time in its
        // definition.
        effect: () => send(seconds),
      };
    }),
  );
}

/**
 * Replaces the default lengths, so its rarest card lasts 180 seconds and not 90. Only the seconds
 * are sent; the +50% in the title is plain text and does not set the speed.
 */
export const accelerateFall = (ports: CardTablePorts): CardDefinition[] =>
  timedAttackVariants(ports, {
    id: 'vs_fallspeed',
    label: { en: 'Accelerated Fall', es: 'Caída acelerada', 'zh-CN': '加速下落' },
    desc: {
      en: "Increases the rival's falling speed for {duration}.",
      es: 'Aumenta la velocidad de caída del rival durante {duration}.',
      'zh-CN': '{duration}内对手的方块下落更快。',
    },
    asset: 'assets/cards/card_vs_fallspeed.jpg',
    attackKind: 'fall_speed',
    attackTitle: 'FALL SPEED +50%',
    durations: [30, 60, 180],
    send: (seconds) => ports._sendVersusFallSpeedCard(seconds),
  });

/**
 * Uses the default lengths of 30, 60 and 90 seconds, which gives the ids vs_reverse, vs_reverse_60
 * and vs_reverse_90.
 */
export const reverseControls = (ports: CardTablePorts): CardDefinition[] =>
  timedAttackVariants(ports, {
    id: 'vs_reverse',
    label: { en: 'Reverse Controls', es: 'Controles invertidos', 'zh-CN': '反转操作' },
    desc: {
      en: "Swaps the rival's left and right controls for {duration}.",
      es: 'Intercambia la izquierda y la derecha del rival durante {duration}.',
      'zh-CN': '{duration}内对手的左右操作对调。',
    },
    asset: 'assets/cards/card_vs_reverse.jpg',
    attackKind: 'reverse',
    attackTitle: 'REVERSE',
    send: (seconds) => ports._sendVersusReverseCard(seconds),
  });

/**
 * As with the falling speed, the +20% is only part of the title. Changing that text would not
 * change how fast the timer runs.
 */
export const timeRush = (ports: CardTablePorts): CardDefinition[] =>
  timedAttackVariants(ports, {
    id: 'vs_timespeed',
    label: { en: 'Time Rush', es: 'Contrarreloj', 'zh-CN': '时间飞逝' },
    desc: {
      en: "The rival's timer runs faster for {duration}.",
      es: 'El reloj del rival corre más rápido durante {duration}.',
      'zh-CN': '{duration}内对手的时间走得更快。',
    },
    asset: 'assets/cards/card_vs_timespeed.jpg',
    attackKind: 'time_speed',
    attackTitle: 'TIME RUSH +20%',
    requiresFiniteTime: true,
    send: (seconds) => ports._sendVersusTimeSpeedCard(seconds),
  });

export const hideNext = (ports: CardTablePorts): CardDefinition[] =>
  timedAttackVariants(ports, {
    id: 'vs_hidenext',
    label: { en: 'Hidden Block', es: 'Bloque oculto', 'zh-CN': '隐藏方块' },
    desc: {
      en: "Hides the rival's next-piece preview for {duration}.",
      es: 'Oculta la siguiente pieza del rival durante {duration}.',
      'zh-CN': '{duration}内隐藏对手的下一个方块预览。',
    },
    asset: 'assets/cards/card_vs_hidenext.jpg',
    attackKind: 'hide_next',
    attackTitle: 'HIDDEN NEXT',
    send: (seconds) => ports._sendVersusHideNextCard(seconds),
  });

/**
 * Sends no column or side, so the random pick that the text promises is not made in this
 * definition.
 */
export const wallsIn = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_shrinkzone',
  label: { en: 'Walls In', es: 'Muros adentro', 'zh-CN': '围墙收缩' },
  desc: {
    en: 'Removes a random enemy edge column.',
    es: 'Quita al azar una columna del borde del tablero rival.',
    'zh-CN': '随机移除对手棋盘边缘的一列。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_shrinkzone.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'shrink_zone',
  attackTitle: 'WALLS IN',
  effect: () => ports._sendVersusShrinkZoneCard(),
});

export const boardScramble = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_mess',
  label: { en: 'Board Scramble', es: 'Tablero revuelto', 'zh-CN': '打乱棋盘' },
  desc: {
    en: 'Replaces all rival blocks with random ones without creating matches.',
    es: 'Cambia todos los bloques del rival por otros al azar, sin crear enlaces.',
    'zh-CN': '把对手的所有方块换成随机方块，且不会形成连接。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_mess.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'mess',
  attackTitle: 'BOARD MESS',
  effect: () => ports._sendVersusMessCard(),
});

export const cataclysmTurn = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_board_flip',
  label: { en: 'Cataclysm Turn', es: 'Giro del Cataclismo', 'zh-CN': '灾变翻转' },
  desc: {
    en: "Turns the selected opponent's board 180° and sends its pieces falling.",
    es: 'Gira 180° el tablero del rival elegido y hace caer todas sus piezas.',
    'zh-CN': '把所选对手的棋盘翻转 180°，让上面的方块纷纷落下。',
  },
  rarity: 'epica',
  probability: 5,
  asset: 'assets/cards/card_vs_board_flip.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'board_flip',
  attackTitle: 'CATACLYSM TURN',
  effect: () => ports._sendVersusBoardFlipCard(),
});

/**
 * Limited to the DUEL preset, unlike the attacks on the board. It also asks for a versus campaign
 * and a previous level, since on a first level there would be nothing to go back to.
 */
export const levelBack = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_level_back',
  label: { en: 'One Level Back', es: 'Un nivel atrás', 'zh-CN': '退回一关' },
  desc: {
    en: 'Forces the rival to replay the previous level before returning to the current one.',
    es: 'Obliga al rival a repetir el nivel anterior antes de volver al actual.',
    'zh-CN': '迫使对手重玩上一关，然后才能回到当前关卡。',
  },
  rarity: 'epica',
  probability: 5,
  asset: 'assets/cards/card_vs_level_back.jpg',
  modes: ports.CARD_MODE_PRESETS.DUEL,
  requiresVersusCampaign: true,
  requiresPreviousLevel: true,
  ...STORED,
  attackKind: 'level_back',
  attackTitle: 'LEVEL BACK',
  effect: () => ports._sendVersusLevelBackCard(),
});

/**
 * Has the same mode limits as One Level Back but no need of a previous level, because the
 * destination is a random one.
 */
export const randomTeleport = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_random_teleport',
  label: { en: 'Random Teleport', es: 'Teletransporte', 'zh-CN': '随机传送' },
  desc: {
    en: 'Sends the rival to a random level for one round, then returns to the original route.',
    es: 'Envía al rival a un nivel al azar durante una ronda y luego lo devuelve a su ruta.',
    'zh-CN': '把对手送到随机关卡玩一轮，之后再回到原来的路线。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_random_teleport.jpg',
  modes: ports.CARD_MODE_PRESETS.DUEL,
  requiresVersusCampaign: true,
  ...STORED,
  attackKind: 'random_teleport',
  attackTitle: 'RANDOM TELEPORT',
  effect: () => ports._sendVersusRandomTeleportCard(),
});

/**
 * Written out instead of using timedAttackVariants, because its probabilities are 20, 10 and 5
 * where the helper's terms give 25, 15 and 5.
 */
export const hallucinations = (ports: CardTablePorts): CardDefinition[] => {
  // Calling send(15) sends nothing yet; it returns the function that will do so when the card is
  // played. The number is written twice in each row, so durationSeconds and the argument must be
  // changed together.
  const send = (seconds: number) => () => ports._sendVersusHallucinationsCard(seconds);
  return cardVariants(
    {
      label: { en: 'Hallucinations', es: 'Alucinaciones', 'zh-CN': '幻觉' },
      desc: {
        en: 'Creates confusion and chaos for {duration}.',
        es: 'Siembra la confusión y el caos durante {duration}.',
        'zh-CN': '{duration}内制造混乱与迷惑。',
      },
      asset: 'assets/cards/card_vs_hallucinations.jpg',
      modes: ports.CARD_MODE_PRESETS.VERSUS,
      ...STORED,
      attackKind: 'hallucinations',
      attackTitle: 'HALLUCINATIONS',
    },
    [
      { id: 'vs_hallucinations', rarity: 'comun', probability: 20, durationSeconds: 15, effect: send(15) },
      { id: 'vs_hallucinations_30', rarity: 'rara', probability: 10, durationSeconds: 30, effect: send(30) },
      { id: 'vs_hallucinations_45', rarity: 'epica', probability: 5, durationSeconds: 45, effect: send(45) },
    ],
  );
};
