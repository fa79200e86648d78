/**
 * The one-time helps of the game, by the names that players' records keep. Raise a version to show its help
 * to everyone once more.
 */
export const CONTROLS_INTRO_HELPER_KEY = 'controlsIntro';
export const CONTROLS_TOUCH_INTRO_HELPER_KEY = 'controlsIntroTouch';
export const CONTROLS_INTRO_HELPER_VERSION = 2;

export const VERSUS_CONTROLS_INTRO_HELPER_KEY = 'controlsIntroVersus';
export const VERSUS_CONTROLS_INTRO_HELPER_VERSION = 1;

/** From version 2 on, the backend knows that this client waits for its partner before a co-op game. */
export const COOP_CONTROLS_INTRO_HELPER_KEY = 'controlsIntroCoop';
export const COOP_CONTROLS_INTRO_HELPER_VERSION = 2;

export const XP_INTRO_HELPER_KEY = 'xpIntro';
export const XP_INTRO_HELPER_VERSION = 1;

/** Followed by the kind of mission. */
export const MISSION_INTRO_HELPER_PREFIX = 'missionIntro:';
export const MISSION_INTRO_HELPER_VERSION = 2;

/** Followed by the id of a special block or a fixed obstacle. */
export const SPECIAL_INTRO_HELPER_PREFIX = 'specialIntro:';
export const SPECIAL_INTRO_HELPER_VERSION = 2;

export const GEAR_ROTATION_HELPER_KEY = 'mechanic:manualGearRotation';
export const GEAR_ROTATION_HELPER_VERSION = 2;

export const JACKPOT_HELPER_KEY = 'jackpot:rules';
export const JACKPOT_HELPER_VERSION = 2;

export const UPGRADE_CARDS_TIP_HELPER_KEY = 'cards:upgradeInventory';
export const UPGRADE_CARDS_TIP_HELPER_VERSION = 1;

/** Followed by a world key. */
export const LEGENDARY_SECRETS_HELPER_PREFIX = 'legendarySecrets:';
export const LEGENDARY_SECRETS_HELPER_VERSION = 1;

export const EDITOR_ADD_LEVEL_HELPER_KEY = 'editorTutorial:addLevel';
export const EDITOR_ADD_LEVEL_HELPER_VERSION = 8;

/** Where this machine keeps what its players have seen. */
export const SEEN_HELPERS_LOCAL_KEY = 'qv_seen_helpers_v1';
/** Where earlier releases kept, for each window, the special blocks that they had explained. */
export const SPECIAL_INTRO_SEEN_KEY = 'qv_special_intro_seen';
