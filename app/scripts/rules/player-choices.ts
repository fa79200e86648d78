/**
 * What a player may choose in the settings: for the page that offers it and the service that keeps it. The first of
 * each holds until then; the language follows the browser.
 */
export const PLAYER_CHOICES = {
  language: ['en', 'es', 'zh-CN'],
  displayMode: ['fullscreen', 'window'],
  /** Who sees that the player is online. */
  onlineVisibility: ['everyone', 'friends', 'invisible'],
  /** When others may invite the player to a game. */
  invitationPolicy: ['always', 'idle', 'never'],
} as const;

export type PlayerChoices = {
  -readonly [Name in keyof typeof PLAYER_CHOICES]: (typeof PLAYER_CHOICES)[Name][number];
};
export type DisplayMode = PlayerChoices['displayMode'];
export type OnlineVisibility = PlayerChoices['onlineVisibility'];
export type InvitationPolicy = PlayerChoices['invitationPolicy'];

/** The value when it is one of the choices. */
export const choiceOf = <Choice extends string>(
  choices: readonly Choice[],
  value: unknown,
): Choice | undefined => choices.find((choice) => choice === value);
