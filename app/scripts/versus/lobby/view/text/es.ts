/*
 * Holds the Spanish wording of the lobby for versus matches and co-op games, as plain constants
 * without logic. The import is type-only, so the English module serves the compiler alone and this
 * one doesn't load it at run time. Two of the objects are declared with the type of their English
 * counterparts, which ties their keys to the English ones, while the last two exports carry no
 * such tie. Words in braces, such as {number} or {min}, are placeholders: they stay untranslated
 * and keep their braces, while the text around them may change freely.
 */
import type * as en from './en';

/**
 * The annotation makes a key that the English object doesn't have a type error, and likewise a
 * required key left out here, so new texts have to arrive in both languages. Some texts are pieces
 * of a sentence: quickMessagesHintStart ends in a space and quickMessagesHintEnd begins with a
 * comma, because something stands between them. playersOne is the singular of players. The number
 * in roomFull is written out as text and doesn't follow a change of the room's size. emailSent
 * keeps its "si la cuenta existe", so the sender isn't told whether there is an account.
 */
export const versus: typeof en.versus = {
  // Screen, search and tabs
  title: 'VERSUS',
  back: 'Volver',
  search: 'Buscar jugadores',
  searchFriends: 'Buscar amigos',
  searchRequests: 'Buscar solicitudes enviadas y recibidas',
  public: 'Explorar',
  friends: 'Amigos',
  requests: 'Solicitudes',

  // Adding by email
  email: 'Añadir',
  emailTooltip: 'Añadir con un correo conocido',
  emailTitle: 'Añadir por correo',
  emailLabel: 'Correo del jugador',
  emailFriend: 'Añadir amigo',
  emailMatch: 'Añadir a la partida',
  emailHint:
    'Si este correo es de un jugador, recibirá una solicitud de amistad en el juego. Los correos nunca son públicos.',
  emailMatchHint:
    'Busca a un jugador por su correo exacto y añádelo a esta partida. Los correos nunca son públicos.',
  send: 'Enviar solicitud',
  emailMatchSend: 'Añadir jugador',
  cancel: 'Cancelar',
  emailSent: 'Si la cuenta existe, la solicitud ya está en su juego.',
  emailMatchAdded: 'Jugador añadido a la partida.',
  emailAlreadyAdded: 'Este jugador ya está en la partida.',
  emailSelf: 'No puedes añadirte.',
  emailNotFound: 'No se ha encontrado a ningún jugador con ese correo.',

  // Signing in, loading and failures
  connect: 'Conectar',
  login: 'Conecta tu cuenta para buscar jugadores y añadir amigos.',
  loading: 'Buscando jugadores…',
  empty: 'No se han encontrado jugadores.',
  emptyFriends: 'Tus amigos aparecerán aquí cuando acepten tu solicitud.',
  emptyRequests: 'No hay solicitudes pendientes.',
  retry: 'Reintentar',
  error: 'No se han podido cargar los jugadores. Inténtalo de nuevo.',
  more: 'Cargar más',
  limit: 'La lista de amigos está llena.',
  rate: 'Espera un momento antes de volver a intentarlo.',
  changed: 'Esta solicitud ha cambiado. Actualiza la lista.',

  // Friendship
  add: 'Enviar solicitud de amistad',
  accept: 'Aceptar solicitud',
  decline: 'Rechazar solicitud',
  cancelRequest: 'Cancelar solicitud',
  remove: 'Eliminar amigo',
  outgoing: 'Solicitud enviada',
  received: 'Solicitud recibida',
  sent: 'Solicitud enviada.',
  alreadyFriend: 'Ya sois amigos',
  pendingFriend: 'Solicitud de amistad pendiente',

  // Presence
  available: 'En línea',
  playing: 'Jugando',
  offline: 'Sin conexión',
  private: 'Estado privado',

  // Bots
  bot: 'BOT',
  botBeginner: 'Principiante',
  botIntermediate: 'Intermedio',
  botExpert: 'Experto',
  botAddedFriend: 'Bot añadido a tus amigos.',

  // The room
  room: 'Tu partida',
  guests: 'Invitados',
  rules: 'Reglas',
  quickMessages: 'Mensajes rápidos',
  host: 'Anfitrión',
  playerSlot: 'Jugador',
  playersOne: 'jugador',
  players: 'jugadores',
  matchAdd: 'Añadir a la partida',
  matchSelected: 'Seleccionado',
  matchOnline: 'En línea',
  matchRemove: 'Quitar de la partida',
  matchOffline: 'Debe estar en línea para unirse a la partida',
  invitesBlocked: 'No acepta invitaciones mientras juega',
  invitesNever: 'No acepta invitaciones',
  roomFull: 'Las 4 plazas están ocupadas.',
  challengeNeedsOnline: 'Al menos uno de los rivales elegidos debe estar en línea.',
  quickMessagesHintStart: 'Mantén ',
  quickMessagesHintEnd: ', elige una dirección y suelta para enviar.',
  quickPlaceholder: 'Mensaje {number}',

  // The rules
  competitiveLevel: 'Nivel competitivo',
  competitiveLevelTooltip: 'Ajusta con qué frecuencia los jugadores pueden afectarse entre sí',
  xpRuleTooltip: 'XP necesaria para cada mejora',
  cards: 'Cartas',
  cardsVersus: 'Versus',
  cardsMixed: 'Mixtas',
  cardsRuleTooltip: 'Versus excluye las cartas estándar',
  sequence: 'Azar',
  sequenceSynchronized: 'Sincronizado',
  sequenceIndependent: 'Independiente',
  sequenceRuleTooltip:
    'Sincronizado da a todos los mismos bloques base, ofertas de cartas y recompensas aleatorias; la Suerte sigue siendo individual',
  missions: 'Modo',
  missionsCampaign: 'Campaña',
  missionsDuel: 'Duelo',
  missionsDeathmatch: 'A muerte',
  missionsRuleTooltip:
    'Campaña es una carrera por un mundo o por toda la campaña; A muerte es una lucha hasta agotar la vida',
  duelObjective: 'Objetivo',
  duelPoints: 'Puntos',
  duelCombos: 'Combos',
  duelMixed: 'Mixto',
  duelObjectiveRuleTooltip: 'Elige los objetivos competitivos de las misiones de Duelo',
  campaignRace: 'Carrera de campaña',
  campaignRaceFull: 'Campaña completa',
  campaignRaceWorld: 'Un mundo',
  campaignRaceTooltip:
    'Corre por toda la campaña o por un mundo. Gana quien termine primero; si no, deciden los niveles completados y luego los puntos. Si pierdes conservas tu marca; si abandonas, renuncias a ella.',

  // The rules' popover
  duelRangeTitle: 'Rango de las misiones',
  deathmatchSettings: 'Ajustes del modo A muerte',
  closeRange: 'Listo',
  minimum: 'Mínimo',
  maximum: 'Máximo',
  rangeValue: '{min} a {max}',
  comboMeter: 'Medidor de combo',
  time: 'Tiempo',
  timeAuto: 'Auto',
  timeMinutes: '{minutes} min',
  timeInfinite: 'Infinito',
  life: 'Vida',
  speedRange: 'Rango de velocidad',
  initialSpeed: 'Velocidad inicial',
  maxSpeed: 'Velocidad máxima',
  blockVariety: 'Variedad máxima de bloques',
  specialChance: 'Bloques especiales',
  percentValue: '{value}%',

  // Preparing and leaving
  preparingLobby: 'Preparando la sala…',
  prepareLobbyError: 'No se ha podido preparar la sala.',
  prepareLobbySteamError:
    'Steam no pudo verificar tu sesión. Inténtalo de nuevo; si continúa, reinicia Steam y el juego.',
  exitChallengeTitle: '¿Cancelar el desafío?',
  exitChallengeBody: 'Si sales de la sala, se cancelará el desafío actual.',
  exitAnyway: 'Salir igualmente',
  exitChallengeError: 'No se ha podido cancelar el desafío. Inténtalo de nuevo.',
};

/**
 * Every key here also occurs in versus, reworded for one partner instead of several rivals:
 * roomFull speaks of two places rather than 4, and challengeNeedsOnline asks for the chosen
 * partner rather than at least one of the rivals. The type comes from the English co-op texts, so
 * a text can be given its own co-op wording only once English has that key too. Whatever reads the
 * same in both modes needs no entry.
 */
export const coop: typeof en.coop = {
  title: 'COOPERATIVO',
  room: 'Tu partida cooperativa',
  roomFull: 'Las dos plazas están ocupadas.',
  matchAdd: 'Añadir como compañero',
  matchRemove: 'Quitar compañero',
  challengeNeedsOnline: 'El compañero elegido debe estar en línea.',
  emailMatch: 'Añadir compañero',
  emailMatchHint: 'Busca a un jugador por su correo exacto y añádelo como tu compañero.',
  emailMatchAdded: 'Compañero añadido a la partida.',
  emailAlreadyAdded: 'Este jugador ya es tu compañero.',
  quickMessages: 'Mensajes cooperativos',
};

/**
 * Explains three modes in one sentence, where missionsRuleTooltip in versus describes only Campaña
 * and A muerte. The names repeat missionsCampaign, missionsDuel and missionsDeathmatch word for
 * word, so renaming a mode means changing it here as well. Being a bare string without annotation,
 * it isn't compared with English by the compiler in this place.
 */
export const modesWithDuel =
  'Campaña conserva las misiones del nivel; Duelo usa objetivos competitivos; A muerte es una lucha hasta agotar la vida';

/**
 * Names the two kinds without an article, unlike campaignRaceWorld, which reads "Un mundo" as a
 * choice. The type is inferred from the literal, so a misspelt key would not be reported on this
 * line.
 */
export const contentKinds = { campaign: 'Campaña', world: 'Mundo' };
