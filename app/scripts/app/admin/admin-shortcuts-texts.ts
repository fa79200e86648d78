/** The keys of the administrators' mode, in the order in which they are shown. */
export const ADMIN_KEYS = ['B', 'C', 'G', 'F', 'H', 'I', 'J', 'R', '0-7', 'V', 'X', 'L', 'S'] as const;

/**
 * The words of one language. Because keys is typed by ADMIN_KEYS, a key added to that list does
 * not compile until every language describes it, and a description for an unlisted key is refused.
 */
export interface AdminShortcutsTexts {
  title: string;
  subtitle: string;
  /**
   * The order of the entries here has no effect on the sheet, which follows ADMIN_KEYS. The entry
   * 0-7 is one row with one description, not eight.
   */
  keys: Readonly<Record<(typeof ADMIN_KEYS)[number], string>>;
}

/**
 * Also used for any language that TEXTS does not list.
 */
const en: AdminShortcutsTexts = {
  title: 'ADMIN MODE',
  subtitle: 'Testing shortcuts enabled · records and achievements are disabled',
  keys: {
    B: 'Toggle the mission-playing bot',
    C: 'Open the selector and apply upgrades to the current game',
    G: 'Unlock all legendary cards in memory only',
    F: 'Preview the game ending panels',
    H: 'Add score',
    I: 'Cycle between English, Spanish and Chinese',
    J: 'Launch a test Jackpot with a random standard block as its target',
    R: 'Trigger the 180° board flip',
    '0-7': 'Force test outcomes while the Jackpot is active',
    V: 'Video recording mode',
    X: 'Add 250 experience points',
    L: 'Complete the level; in Inferno, deal 1000 damage to the demon',
    S: 'Open audio tracks for listening',
  },
};

/**
 * These are words to be shown only: changing one changes no shortcut.
 */
const es: AdminShortcutsTexts = {
  title: 'MODO ADMIN',
  subtitle: 'Atajos activos · no se registran récords ni logros',
  keys: {
    B: 'Activar o desactivar el bot que juega las misiones',
    C: 'Abrir el selector y aplicar mejoras a la partida',
    G: 'Desbloquear todas las cartas legendarias solo en memoria',
    F: 'Previsualizar los paneles del final del juego',
    H: 'Sumar puntos',
    I: 'Cambiar entre inglés, español y chino',
    J: 'Lanzar un Jackpot de prueba con un bloque estándar aleatorio',
    R: 'Activar el giro de 180° del tablero',
    '0-7': 'Forzar resultados de prueba mientras el Jackpot está activo',
    V: 'Modo vídeo grabación',
    X: 'Sumar 250 de experiencia',
    L: 'Completar el nivel; en Inferno, quitar 1000 de vida al demonio',
    S: 'Abrir las pistas de audio para escucharlas',
  },
};

/**
 * Filed under zh-CN in TEXTS, so asking for plain zh does not find it.
 */
const zh: AdminShortcutsTexts = {
  title: '管理员模式',
  subtitle: '测试快捷键已启用；不会记录排行榜成绩或解锁成就',
  keys: {
    B: '开启或关闭任务游戏机器人',
    C: '打开升级选择器并应用所选升级',
    G: '仅在内存中解锁所有传奇卡牌',
    F: '预览通关结局面板',
    H: '增加分数',
    I: '依次切换英语、西班牙语和中文',
    J: '启动随机标准方块为目标的测试大奖',
    R: '触发棋盘翻转',
    '0-7': '大奖激活时强制测试结果',
    V: '视频录制模式',
    X: '增加 250 经验值',
    L: '完成当前关卡；在炼狱对恶魔造成 1000 点伤害',
    S: '打开音效和音乐试听清单',
  },
};

/**
 * Codes must match exactly, with no falling back from a region to its language.
 */
const TEXTS: ReadonlyMap<string, AdminShortcutsTexts> = new Map([
  ['en', en],
  ['es', es],
  ['zh-CN', zh],
]);

/**
 * Never empty: es gives the Spanish texts, while es-MX is not in the map and gives the English
 * ones.
 */
export const adminShortcutsTexts = (language: string): AdminShortcutsTexts => TEXTS.get(language) ?? en;
