interface CreditsTexts {
  /** The first is set in bold. */
  slides: readonly [string, string, string];
  idea: string;
}

const ENGLISH: CreditsTexts = {
  slides: [
    'More than 30 years ago, two friends created a simple but addictive game called Quorravel.',
    'Today, that same idea is reborn completely rebuilt, adapted for today and expanded with new mechanics, game modes, and challenges, while keeping the spirit of the original intact.',
    'We hope you enjoy playing it as much as we do.',
  ],
  idea: 'ORIGINAL IDEA',
};

const SPANISH: CreditsTexts = {
  slides: [
    'Hace más de 30 años, dos amigos crearon un sencillo pero adictivo juego llamado Quorravel.',
    'Hoy, aquella misma idea renace completamente reconstruida, adaptada a los tiempos actuales y ampliada con nuevas mecánicas, modos de juego y desafíos, manteniendo intacta la esencia del original.',
    'Esperamos que disfrutes tanto jugándolo como nosotros.',
  ],
  idea: 'IDEA ORIGINAL',
};

const CHINESE: CreditsTexts = {
  slides: [
    '30 多年前，两位朋友创造了一款简单却令人上瘾的游戏，名叫 Quorravel。',
    '今天，这个想法以全新的形式重生：完全重制，适应当下，并加入新的机制、游戏模式和挑战，同时保留原作的精神。',
    '希望你享受游玩的过程，就像我们享受创造它一样。',
  ],
  idea: '原创构想',
};

const AUTHORS = ['Mirovel', 'Tazzin'];

const textsFor = (language: string): CreditsTexts => {
  if (language === 'en') return ENGLISH;
  return language === 'zh-CN' ? CHINESE : SPANISH;
};

/** The slides' markup in their order; after the last one the first comes again. */
export function creditsSlides(language: string): string[] {
  const { slides, idea } = textsFor(language);
  const [first, ...others] = slides;
  return [
    `<strong>${first}</strong>`,
    ...others,
    `<div class="credits-final">
  <div class="credits-final-label">${idea}</div>
  <div class="credits-final-names">${AUTHORS.join(' &amp; ')}</div>
  <div class="credits-final-year">Quorravel (1993) &rarr; Quorravel Remake (2026)</div>
</div>`,
  ];
}

/** What stands when a slide can't be built. */
export const creditsFallbackText = (language: string): string => textsFor(language).slides[0];

/** The shortest time that a slide stays. */
const STAY = 3800;
const LONGEST_STAY_MS = 10_000;
const WORD_MS = 300;
const ADDED_MS = 1200;

/** How long a slide takes to read. Text without blanks counts as one word. */
export function creditsReadingMs(markup: string): number {
  const words = markup
    .replace(/<[^>]*>|&[#\w]+;/g, ' ')
    .split(/\s+/)
    .filter(Boolean).length;
  return Math.min(LONGEST_STAY_MS, Math.max(STAY, words * WORD_MS + ADDED_MS));
}
