/*
 * Builds the lookup that turns a text key into the picker's wording in one of three languages. One
 * table is complete for each language, and two partial ones hold just what reads differently in a
 * cooperative match or in a race over one world. The language and the tables are settled once per
 * call; the function handed back then searches them anew for each key, from the most special to
 * the complete one. Values for placeholders are put in last, whichever table the text came from.
 */
import type { Challenge } from '../../rules/wire/challenge';
import { fillText, type TextLanguage, textLanguage } from '../challenges/challenge-text';

/**
 * The last resort of the lookup, so each language has to carry each key. Marks such as {n} and
 * {name} must survive translation, as the values are matched to them: `random` with n = 19 reads
 * "Random · 19s" in English.
 */
const COPY = {
  en: {
    mode: 'VERSUS',
    choose: 'Choose a world',
    next: 'Choose the next world',
    hint: 'Your challenge can begin in any world.',
    rule: 'The highest total score chooses the next world. Completed worlds cannot be replayed.',
    play: 'Select world',
    random: 'Random · {n}s',
    previous: 'Previous world',
    following: 'Next world',
    completed: 'Completed',
    choosing: '{name} is choosing the next world',
    points: 'points',
    playing: 'Playing',
    done: 'Finished',
    levels: '{n} levels',
    countdown: 'Game starting',
    beginsIn: 'Battle begins in',
    error: 'Could not confirm. Please try again.',
    preparing: 'Preparing the world…',
    exitSelection: 'Leave and cancel match',
    exitError: 'Could not cancel the match. Please try again.',
    randomLevels: 'Random levels',
    randomLevelsHint: 'A random world and level every round',
  },
  es: {
    mode: 'VERSUS',
    choose: 'Elige un mundo',
    next: 'Elige el siguiente mundo',
    hint: 'Tu desafío puede comenzar en cualquier mundo.',
    rule: 'La mayor puntuación total elige el siguiente mundo. Los mundos completados no se repiten.',
    play: 'Seleccionar mundo',
    random: 'Aleatorio · {n}s',
    previous: 'Mundo anterior',
    following: 'Mundo siguiente',
    completed: 'Completado',
    choosing: '{name} está eligiendo el siguiente mundo',
    points: 'puntos',
    playing: 'Jugando',
    done: 'Terminado',
    levels: '{n} niveles',
    countdown: 'Comienza la partida',
    beginsIn: 'La batalla comienza en',
    error: 'No se ha podido confirmar. Inténtalo de nuevo.',
    preparing: 'Preparando el mundo…',
    exitSelection: 'Salir y cancelar partida',
    exitError: 'No se ha podido cancelar la partida. Inténtalo de nuevo.',
    randomLevels: 'Niveles aleatorios',
    randomLevelsHint: 'Un mundo y un nivel aleatorios en cada ronda',
  },
  zh: {
    mode: '对决',
    choose: '选择世界',
    next: '选择下一个世界',
    hint: '挑战可以从任意世界开始。',
    rule: '总分最高的玩家选择下一个世界。已完成的世界不能重选。',
    play: '选择世界',
    random: '随机 · {n}秒',
    previous: '上一个世界',
    following: '下一个世界',
    completed: '已完成',
    choosing: '{name} 正在选择下一个世界',
    points: '分',
    playing: '游戏中',
    done: '已完成',
    levels: '{n} 个关卡',
    countdown: '对局即将开始',
    beginsIn: '对局即将开始',
    error: '无法确认，请重试。',
    preparing: '正在准备世界…',
    exitSelection: '退出并取消对局',
    exitError: '无法取消对局，请重试。',
    randomLevels: '随机关卡',
    randomLevelsHint: '每轮随机选择世界和关卡',
  },
};

/**
 * Taken from the English table, so a key that is added to another language alone cannot be asked
 * for.
 */
export type PickerTextKey = keyof typeof COPY.en;
export type PickerTranslate = (key: PickerTextKey, values?: Record<string, string | number>) => string;
/**
 * A language may not be left out, but a key may: the lookup then moves on to the next table.
 */
type Differences = Record<TextLanguage, Partial<Record<PickerTextKey, string>>>;

const COOP_COPY: Differences = {
  en: {
    mode: 'COOPERATIVE',
    choose: 'Choose a campaign world',
    next: 'Choose the next campaign world',
    hint: 'Choose where your shared campaign begins.',
    rule: 'Continue your shared campaign in the selected world.',
    countdown: 'Adventure starting',
    beginsIn: 'Adventure begins in',
  },
  es: {
    mode: 'COOPERATIVO',
    choose: 'Elige un mundo de campaña',
    next: 'Elige el siguiente mundo de campaña',
    hint: 'Elige dónde comienza vuestra campaña compartida.',
    rule: 'Continuad vuestra campaña compartida en el mundo elegido.',
    countdown: 'Comienza la aventura',
    beginsIn: 'La aventura comienza en',
  },
  zh: {
    mode: '合作模式',
    choose: '选择战役世界',
    next: '选择下一个战役世界',
    hint: '选择合作战役的起点。',
    rule: '在所选世界继续共同战役。',
    countdown: '冒险即将开始',
    beginsIn: '冒险即将开始',
  },
};

/**
 * Without `mode` or `next` here, a cooperative race still takes those two from the cooperative
 * table.
 */
const WORLD_RACE_COPY: Differences = {
  en: {
    choose: 'Choose the race world',
    hint: 'A randomly chosen player selects the world. The race ends there.',
    rule: 'First to finish wins. Otherwise, completed levels decide, then points and entry time. Death preserves your mark; abandoning forfeits it.',
  },
  es: {
    choose: 'Elige el mundo de la carrera',
    hint: 'Un jugador elegido al azar selecciona el mundo. La carrera termina allí.',
    rule: 'Gana el primero en terminar. Si nadie termina, cuentan los niveles completados, los puntos y el orden de entrada. Perder conserva tu marca; abandonar supone perderla.',
  },
  zh: {
    choose: '选择竞速世界',
    hint: '随机选出一名玩家决定世界。竞速将在该世界结束。',
    rule: '最先完成者获胜。无人完成时，依次比较完成关卡数、分数和进入时间。死亡保留成绩，放弃则失去成绩。',
  },
};

/** The wording that fits the match. */
export function pickerTexts({ gameMode, rules }: Challenge, language: string): PickerTranslate {
  // Fixed for the returned function, so a change of language needs a new call.
  const code = textLanguage(language);
  const race = rules?.campaignRaceMode === 'world' ? WORLD_RACE_COPY[code] : undefined;
  const coop = gameMode === 'coop' ? COOP_COPY[code] : undefined;
  // For a cooperative world race in English, `choose` gives "Choose the race world", `next` gives
  // "Choose the next campaign world" and `play` falls through to "Select world". An empty string
  // in a partial table would count as wording, since ?? passes over null and undefined alone.
  return (key, values = {}) => fillText(race?.[key] ?? coop?.[key] ?? COPY[code][key], values);
}
