/** How long a rival's answer to an attack is waited for. */
export const VERSUS_ATTACK_RESULT_TIMEOUT_MS = 12000;
export const VERSUS_INVENTORY_EXCHANGE_ITEM_MS = 300;
export const VERSUS_CARD_EXCHANGE_MAX_CARDS = 64;
export const VERSUS_CARD_EXCHANGE_STAGGER_MS = 105;
export const VERSUS_MISSION_COMBO_STEAL_AMOUNT = 5;
export const VERSUS_MISSION_SCORE_STEAL_AMOUNT = 5000;
/** What each accelerated fall and each time rush adds, as shares of the speed. */
export const VERSUS_FALL_SPEED_ATTACK_BONUS = 0.5;
export const VERSUS_TIME_SPEED_ATTACK_BONUS = 0.2;

/** The most that one exchange of items moves, in items and in characters of its message. */
export const VERSUS_INVENTORY_EXCHANGE_MAX_ITEMS = 64;
export const VERSUS_INVENTORY_EXCHANGE_MAX_PAYLOAD_CHARS = 48000;

/** How many attacks are remembered, so that none counts twice. */
export const VERSUS_ATTACK_DEDUP_LIMIT = 128;

export const VERSUS_WALL_RISE_DURATION_MS = 520;
export const VERSUS_SHRINK_ZONE_DURATION_MS = 620;
export const VERSUS_MESS_DURATION_MS = 900;
/** How far into the scramble the faces change. */
export const VERSUS_MESS_SWAP_PROGRESS = 0.5;

export const VERSUS_PARASITE_MIN_COUNT = 3;
export const VERSUS_PARASITE_MAX_COUNT = 8;
export const VERSUS_PARASITE_DRAIN_INTERVAL_MS = 15000;
/** Of what a pair of the host's symbol is worth. */
export const VERSUS_PARASITE_DRAIN_SHARE = 0.2;
export const VERSUS_PARASITE_BOOST_MULTIPLIER = 2;
export const VERSUS_PARASITE_FADE_MS = 150;
export const VERSUS_PARASITE_DRAIN_HOLD_MS = 500;
export const VERSUS_PARASITE_FALL_MS = 1000;
export const VERSUS_PARASITE_SCALE = 1.08;

/** The steps in which an incoming attack is shown. */
export const VERSUS_ATTACK_POPOVER_OPEN_MS = 320;
export const VERSUS_ATTACK_POPOVER_HOLD_MS = 500;
export const VERSUS_ATTACK_CARD_TRAVEL_MS = 500;
export const VERSUS_ATTACK_POPOVER_CONSUME_MS = 420;
/** The card of a theft turns over and shows what it took. */
export const VERSUS_ITEM_STEAL_FLIP_OUT_MS = 260;
export const VERSUS_ITEM_STEAL_FLIP_IN_MS = 340;
export const VERSUS_ITEM_STEAL_REVEAL_HOLD_MS = 460;
/** Life of the notice that names the attacker. */
export const VERSUS_ATTACK_NOTICE_MS = 1500;

/** What a magic mirror cancels instead of sending it back. */
export const VERSUS_MAGIC_MIRROR_NEUTRALIZED_KINDS: ReadonlySet<string> = new Set([
  'steal_item',
  'steal_card',
  'object_exchange',
  'card_exchange',
]);

/** The cards of an exchange fly to their stack, rest there and fade. */
export const VERSUS_CARD_EXCHANGE_MOVE_MS = 520;
export const VERSUS_CARD_EXCHANGE_STACK_HOLD_MS = 1000;
export const VERSUS_CARD_EXCHANGE_FADE_MS = 460;

/** A stolen card rises from the rival's board, floats and leaves. */
export const VERSUS_STOLEN_CARD_ARRIVAL_MS = 720;
export const VERSUS_STOLEN_CARD_HOLD_MS = 3000;
export const VERSUS_STOLEN_CARD_FADE_MS = 500;

export const VERSUS_MISSION_STEAL_FX_MS = 980;
/** From the start of a parasite's transfer to its impact on the mission's bar. */
export const VERSUS_PARASITE_TRANSFER_MS = 840;
