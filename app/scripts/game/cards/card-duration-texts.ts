/*
 * Turns seconds into text for the player: both formats split the value with minutesAndSeconds, and
 * only the longer one depends on the language.
 */
import type { LanguageCode } from './card-presentation';

/** Whole seconds, rounded up, as minutes and seconds. */
function minutesAndSeconds(value: number): [minutes: number, seconds: number] {
  // NaN counts as 0 and a negative value is raised to 0; 89.2 rounds up to 90, which splits into 1
  // and 30.
  const total = Math.max(0, Math.ceil(Number(value) || 0));
  return [Math.floor(total / 60), total % 60];
}

const counted = (count: number, one: string, many: string): string => `${count} ${count === 1 ? one : many}`;

const WORDS: Record<LanguageCode, { minutes(count: number): string; seconds(count: number): string }> = {
  en: {
    minutes: (count) => counted(count, 'minute', 'minutes'),
    seconds: (count) => counted(count, 'second', 'seconds'),
  },
  es: {
    minutes: (count) => counted(count, 'minuto', 'minutos'),
    seconds: (count) => counted(count, 'segundo', 'segundos'),
  },
  'zh-CN': { minutes: (count) => `${count}分钟`, seconds: (count) => `${count}秒` },
};

/** "1m 30s", "2 minutes", "45 seconds": as a card's face says it. */
export function readableSeconds(value: number, language: LanguageCode): string {
  const [minutes, seconds] = minutesAndSeconds(value);
  // With both parts present the short form serves every language.
  if (minutes && seconds) return `${minutes}m ${seconds}s`;
  // A language without an entry at run time gets the English words; 0 reaches the last branch as
  // "0 seconds".
  const words = WORDS[language] ?? WORDS.en;
  return minutes ? words.minutes(minutes) : words.seconds(seconds);
}

/** "1m 30s", "2m", "45s": where there is little room. */
export function compactSeconds(value: number): string {
  const [minutes, seconds] = minutesAndSeconds(value);
  if (!minutes) return `${seconds}s`;
  return seconds ? `${minutes}m ${seconds}s` : `${minutes}m`;
}
