/**
 * Holds the words of the sign-in page in English, Spanish and Simplified Chinese and picks one set
 * for a request. The language tag returned with the set becomes the page's lang attribute, from
 * which page.js also takes the locale of Google's button. markup.ts puts texts into the HTML
 * unescaped, whereas page.js shows its outcomes and problems as plain text, so markup in one of
 * those would appear literally.
 */
const en = {
  title: 'Sign in',
  localLead: 'Who is playing? These accounts live on this computer and need no password.',
  googleLead: 'Sign in with your Google account to save levels and access online features.',
  knownPlayers: 'Players on this computer',
  newPlayer: 'New player',
  namePlaceholder: 'Your name',
  enter: 'Enter',
  administrator: 'Administrator',
  administratorHint: 'To be the administrator, enter the name {name}.',
  cancel: 'Cancel',
  complete: 'Login complete. You can return to the game.',
  cancelled: 'Sign-in canceled. You can return to the game.',
  badName: 'A name needs at least one letter or digit.',
  failed: 'Sign-in could not be completed. Check your connection and try again.',
  gameGone: 'The game did not answer. Start the sign-in again from the game.',
  noWayBack: 'Start the sign-in from the game, so that it can take you back there.',
  notSetUp: 'Sign-in has not been set up on this server.',
};

/**
 * The English set fixes the keys: a translation that lacks one or adds one does not compile.
 */
export type SignInTexts = typeof en;

/**
 * A translation must keep {name} in administratorHint, wherever its grammar wants it, as markup.ts
 * puts the administrator's name in its place.
 */
const es: SignInTexts = {
  title: 'Iniciar sesión',
  localLead: '¿Quién juega? Estas cuentas se guardan en este equipo y no necesitan contraseña.',
  googleLead:
    'Inicia sesión con tu cuenta de Google para guardar niveles y acceder a las funciones en línea.',
  knownPlayers: 'Jugadores de este equipo',
  newPlayer: 'Nuevo jugador',
  namePlaceholder: 'Tu nombre',
  enter: 'Entrar',
  administrator: 'Administrador',
  administratorHint: 'Para ser el administrador, escribe el nombre {name}.',
  cancel: 'Cancelar',
  complete: 'Sesión iniciada. Ya puedes volver al juego.',
  cancelled: 'Inicio de sesión cancelado. Ya puedes volver al juego.',
  badName: 'El nombre necesita al menos una letra o una cifra.',
  failed: 'No se ha podido iniciar sesión. Comprueba tu conexión e inténtalo de nuevo.',
  gameGone: 'El juego no ha respondido. Vuelve a iniciar sesión desde el juego.',
  noWayBack: 'Inicia sesión desde el juego para poder volver a él.',
  notSetUp: 'El inicio de sesión no está configurado en este servidor.',
};

const zhCn: SignInTexts = {
  title: '登录',
  localLead: '谁来玩？这些账号保存在本机，无需密码。',
  googleLead: '使用 Google 账号登录，即可保存关卡并使用在线功能。',
  knownPlayers: '本机玩家',
  newPlayer: '新玩家',
  namePlaceholder: '你的名字',
  enter: '进入',
  administrator: '管理员',
  administratorHint: '要成为管理员，请输入名字 {name}。',
  cancel: '取消',
  complete: '登录成功，可以返回游戏了。',
  cancelled: '已取消登录，可以返回游戏了。',
  badName: '名字至少需要包含一个文字或数字。',
  failed: '无法完成登录。请检查网络连接后重试。',
  gameGone: '游戏没有响应。请在游戏中重新登录。',
  noWayBack: '请从游戏中发起登录，以便登录后返回游戏。',
  notSetUp: '此服务器尚未设置登录功能。',
};

/**
 * Takes the lang parameter or a whole Accept-Language header and reads only its start.
 * 'es-MX,en;q=0.8' gives Spanish, but 'fr,es;q=0.9' gives English, although Spanish is listed.
 */
export function signInTexts(asked: string): { language: string; texts: SignInTexts } {
  if (/^es/i.test(asked)) return { language: 'es', texts: es };
  // Any Chinese tag, zh-TW included, gets the Simplified set, and the page is labelled with what
  // it really contains.
  return /^zh/i.test(asked) ? { language: 'zh-CN', texts: zhCn } : { language: 'en', texts: en };
}
