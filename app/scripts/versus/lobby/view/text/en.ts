/**
 * Holds the English words of the lobby as plain data, looked up by key. Some keys are also values
 * from elsewhere: a player's status 'available' is passed as the key of its own text, so renaming
 * such a key breaks the lookup without touching any call. Names in braces mark where a value goes,
 * so rangeValue with 2 and 8 should read '2 to 8'; a translation may move them but must keep their
 * names. The co-op table uses the same keys for the words that differ, and the separate mode text
 * covers the case where Duel is offered.
 */
export const versus = {
  // Screen, search and tabs
  title: 'VERSUS',
  back: 'Back',
  search: 'Search players',
  searchFriends: 'Search friends',
  searchRequests: 'Search sent and received requests',
  public: 'Explore',
  friends: 'Friends',
  requests: 'Requests',

  // Adding by email
  email: 'Add',
  emailTooltip: 'Add by a known email',
  emailTitle: 'Add by email',
  emailLabel: "Player's email",
  emailFriend: 'Add friend',
  emailMatch: 'Add to match',
  emailHint:
    'If this email belongs to a player, they will receive an in-game friend request. Email addresses are never public.',
  emailMatchHint:
    'Find a player by their exact email and add them to this match. Email addresses are never public.',
  send: 'Send request',
  emailMatchSend: 'Add player',
  cancel: 'Cancel',
  emailSent: 'If the account exists, the request is ready in their game.',
  emailMatchAdded: 'Player added to the match.',
  emailAlreadyAdded: 'This player is already in the match.',
  emailSelf: 'You cannot add yourself.',
  emailNotFound: 'No player was found with that email.',

  // Signing in, loading and failures
  connect: 'Connect',
  login: 'Connect your account to find players and add friends.',
  loading: 'Finding players…',
  empty: 'No players found.',
  emptyFriends: 'Your friends will appear here when they accept your request.',
  emptyRequests: 'No pending requests.',
  retry: 'Try again',
  error: 'Could not load the players. Please try again.',
  more: 'Load more',
  limit: 'The friends list is full.',
  rate: 'Please wait a moment before trying again.',
  changed: 'This request has changed. Refresh the list.',

  // Friendship
  add: 'Send friend request',
  accept: 'Accept request',
  decline: 'Decline request',
  cancelRequest: 'Cancel request',
  remove: 'Remove friend',
  outgoing: 'Request sent',
  received: 'Request received',
  sent: 'Request sent.',
  alreadyFriend: 'Already a friend',
  pendingFriend: 'Friend request pending',

  // Presence
  available: 'Online',
  playing: 'Playing',
  offline: 'Offline',
  private: 'Private status',

  // Bots
  bot: 'BOT',
  botBeginner: 'Beginner',
  botIntermediate: 'Intermediate',
  botExpert: 'Expert',
  botAddedFriend: 'Bot added to friends.',

  // The room
  room: 'Your match',
  guests: 'Guests',
  rules: 'Rules',
  quickMessages: 'Quick messages',
  host: 'Host',
  playerSlot: 'Player',
  playersOne: 'player',
  players: 'players',
  matchAdd: 'Add to match',
  matchSelected: 'Selected',
  matchOnline: 'Online',
  matchRemove: 'Remove from match',
  matchOffline: 'Must be online to join the match',
  invitesBlocked: 'Does not accept invitations while playing',
  invitesNever: 'Does not accept invitations',
  roomFull: 'All 4 places are filled.',
  challengeNeedsOnline: 'At least one selected opponent must be online.',
  quickMessagesHintStart: 'Hold ',
  quickMessagesHintEnd: ', choose a direction, then release to send.',
  quickPlaceholder: 'Message {number}',

  // The rules
  competitiveLevel: 'Competitive level',
  competitiveLevelTooltip: 'Adjusts how often players can affect each other',
  xpRuleTooltip: 'XP required for each upgrade',
  cards: 'Cards',
  cardsVersus: 'Versus',
  cardsMixed: 'Mixed',
  cardsRuleTooltip: 'Versus excludes standard cards',
  sequence: 'Random',
  sequenceSynchronized: 'Synchronized',
  sequenceIndependent: 'Independent',
  sequenceRuleTooltip:
    'Synchronized gives everyone the same base blocks, card offers and random rewards; Luck still applies individually',
  missions: 'Mode',
  missionsCampaign: 'Campaign',
  missionsDuel: 'Duel',
  missionsDeathmatch: 'Death match',
  missionsRuleTooltip:
    'Campaign is a race through one world or the full campaign; Death match is a fight to zero life',
  duelObjective: 'Objective',
  duelPoints: 'Points',
  duelCombos: 'Combos',
  duelMixed: 'Mixed',
  duelObjectiveRuleTooltip: 'Choose the competitive goals used in Duel missions',
  campaignRace: 'Campaign race',
  campaignRaceFull: 'Full campaign',
  campaignRaceWorld: 'World race',
  campaignRaceTooltip:
    'Race through the full campaign or one world. First to finish wins; otherwise, completed levels decide, then points. Losing preserves your mark; abandoning forfeits it.',

  // The rules' popover
  duelRangeTitle: 'Mission range',
  deathmatchSettings: 'Death match settings',
  closeRange: 'Done',
  minimum: 'Minimum',
  maximum: 'Maximum',
  rangeValue: '{min} to {max}',
  comboMeter: 'Combo meter',
  time: 'Time',
  timeAuto: 'Auto',
  timeMinutes: '{minutes} min',
  timeInfinite: 'Infinite',
  life: 'Life',
  speedRange: 'Speed range',
  initialSpeed: 'Initial speed',
  maxSpeed: 'Maximum speed',
  blockVariety: 'Maximum block variety',
  specialChance: 'Special blocks',
  percentValue: '{value}%',

  // Preparing and leaving
  preparingLobby: 'Preparing Lobby…',
  prepareLobbyError: 'Could not prepare the lobby.',
  prepareLobbySteamError:
    'Steam could not verify your session. Try again; if this persists, restart Steam and the game.',
  exitChallengeTitle: 'Cancel challenge?',
  exitChallengeBody: 'If you leave the lobby, the current challenge will be canceled.',
  exitAnyway: 'Leave anyway',
  exitChallengeError: 'The challenge could not be canceled. Try again.',
};

/** What co-op says differently. */
export const coop = {
  title: 'COOPERATIVE',
  room: 'Your cooperative game',
  roomFull: 'Both places are filled.',
  matchAdd: 'Add as partner',
  matchRemove: 'Remove partner',
  challengeNeedsOnline: 'Your selected partner must be online.',
  emailMatch: 'Add partner',
  emailMatchHint: 'Find a player by their exact email and add them as your cooperative partner.',
  emailMatchAdded: 'Partner added to the game.',
  emailAlreadyAdded: 'This player is already your partner.',
  quickMessages: 'Cooperative messages',
};

/** The tooltip of the mode, where Duel is offered. */
export const modesWithDuel =
  'Campaign keeps level missions; Duel uses competitive goals; Death match is a fight to zero life';

/**
 * Keyed by the type of community content, the same 'campaign' and 'world' that the rule rows test
 * for. In the mode row the kind takes the place of the label, with the content's own name after
 * it, so each word has to stand alone as a short heading. That sets them apart from
 * missionsCampaign and campaignRaceWorld, which are the words of buttons. A further type of
 * content would need a word here as well.
 */
export const contentKinds = { campaign: 'Campaign', world: 'World' };
