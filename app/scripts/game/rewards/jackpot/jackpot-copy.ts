/*
 * Turns a language and a key into the words that the jackpot shows, in English, Spanish or
 * Chinese. The English table sets the keys and the other two are typed against it, so a text that
 * lacks a translation does not compile. Fixed texts and labels with an amount go through the same
 * language lookup, which falls back to English for a language without a table.
 */
import type { LanguageCode } from '../../cards/card-presentation';

const ENGLISH = {
  instructionKeyboard: 'PRESS SPACE TO STOP REEL',
  instructionGamepad: 'PRESS A BUTTON TO STOP REEL',
  instructionMouse: 'CLICK TO STOP REEL',
  spinning: 'LINE UP THREE SYMBOLS',
  exact: 'PERFECT JACKPOT',
  win: 'JACKPOT',
  noPrize: 'NO PRIZE',
  potion: 'POTION WON!',
  earthquake: 'EARTHQUAKE WON!',
  boardClear: 'BOARD CLEAR WON!',
  cardUpgrade: 'UPGRADE CARD WON!',
  hourglass: 'HOURGLASS WON!',
  chest: 'CHEST WON!',
  goldbag: 'GOLD BAG!',
  skull: 'SKULL JACKPOT',
  skullPenalty: 'CURSED JACKPOT',
  luckSave: 'LUCK: THEFT BLOCKED',
  full: 'INVENTORY FULL',
} as const;

export type JackpotTextKey = keyof typeof ENGLISH;

const SPANISH: Record<JackpotTextKey, string> = {
  instructionKeyboard: 'PULSA ESPACIO PARA PARAR EL RODILLO',
  instructionGamepad: 'PULSA A PARA PARAR EL RODILLO',
  instructionMouse: 'HAZ CLIC PARA PARAR EL RODILLO',
  spinning: 'ALINEA TRES SÍMBOLOS',
  exact: 'JACKPOT PERFECTO',
  win: 'JACKPOT',
  noPrize: 'SIN PREMIO',
  potion: '¡POCIÓN GANADA!',
  earthquake: '¡TERREMOTO GANADO!',
  boardClear: '¡DESPEJAR TABLERO GANADO!',
  cardUpgrade: '¡CARTA DE MEJORA GANADA!',
  hourglass: '¡RELOJ DE ARENA GANADO!',
  chest: '¡COFRE GANADO!',
  goldbag: '¡BOLSA DE ORO!',
  skull: 'JACKPOT DE CALAVERAS',
  skullPenalty: 'JACKPOT MALDITO',
  luckSave: 'SUERTE: ROBO EVITADO',
  full: 'INVENTARIO LLENO',
};

const CHINESE: Record<JackpotTextKey, string> = {
  instructionKeyboard: '按空格键停下转轮',
  instructionGamepad: '按 A 键停下转轮',
  instructionMouse: '点击停下转轮',
  spinning: '连成三个相同图案',
  exact: '完美大奖',
  win: '大奖',
  noPrize: '没有中奖',
  potion: '赢得药水！',
  earthquake: '赢得地震！',
  boardClear: '赢得清空棋盘！',
  cardUpgrade: '赢得升级卡！',
  hourglass: '赢得沙漏！',
  chest: '赢得宝箱！',
  goldbag: '赢得金币袋！',
  skull: '骷髅大奖',
  skullPenalty: '诅咒大奖',
  luckSave: '好运：偷窃已阻止',
  full: '库存已满',
};

/** The machine's own texts. */
export const JACKPOT_COPY: Readonly<Record<LanguageCode, Readonly<Record<JackpotTextKey, string>>>> = {
  en: ENGLISH,
  es: SPANISH,
  'zh-CN': CHINESE,
};

/**
 * The sign is part of each label, so amounts come in as positive numbers: speed(20) gives '-20%
 * SPEED', while speed(-20) would give '--20% SPEED'.
 */
interface EffectLabels {
  speed(percent: number): string;
  precision(percent: number): string;
  time(seconds: number): string;
}

const EFFECT_LABELS: Readonly<Record<LanguageCode, EffectLabels>> = {
  en: {
    speed: (percent) => `-${percent}% SPEED`,
    precision: (percent) => `+${percent}% PRECISION`,
    time: (seconds) => `+${seconds}s TIME`,
  },
  es: {
    speed: (percent) => `-${percent}% VELOCIDAD`,
    precision: (percent) => `+${percent}% PRECISIÓN`,
    time: (seconds) => `+${seconds}s TIEMPO`,
  },
  'zh-CN': {
    speed: (percent) => `速度 -${percent}%`,
    precision: (percent) => `精准 +${percent}%`,
    time: (seconds) => `时间 +${seconds}秒`,
  },
};

/**
 * Serves the label alone; nothing here lengthens a timer.
 */
const SECONDS_PER_TIME_CARD = 5;

/** Whatever language is asked for, there is a text. */
const inLanguage = <Table>(tables: Readonly<Record<LanguageCode, Table>>, language: string): Table =>
  Object.hasOwn(tables, language) ? tables[language as LanguageCode] : tables.en;

/**
 * A key without a text comes back unchanged, so the screen shows the key itself. The own-property
 * test also keeps inherited names out: 'toString' yields that word and not a function.
 */
export function jackpotText(language: string, key: string): string {
  const copy = inLanguage(JACKPOT_COPY, language);
  return Object.hasOwn(copy, key) ? copy[key as JackpotTextKey] : key;
}

/**
 * Whatever is not 'speed' counts as precision. The percentage is printed as given, so rounding is
 * up to the caller.
 */
export const jackpotEffectLabel = (language: string, kind: string, percent: number): string =>
  inLanguage(EFFECT_LABELS, language)[kind === 'speed' ? 'speed' : 'precision'](percent);

/**
 * Three stacks read '+15s TIME'. A negative count or one that is not a number becomes 0 and reads
 * '+0s TIME'.
 */
export const jackpotTimeEffectLabel = (language: string, stacks: number): string =>
  inLanguage(EFFECT_LABELS, language).time(Math.max(0, Number(stacks) || 0) * SECONDS_PER_TIME_CARD);
