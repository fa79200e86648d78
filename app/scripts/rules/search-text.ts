/** Lower case, without accents. It keeps signs: among his own worlds a designer may well look for "#2". */
export const foldLetters = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/\p{Diacritic}/gu, '')
    .toLocaleLowerCase();

/** A text as searches compare it, in the page and in the service: no accents, lower case, other signs as blanks. */
export const foldForSearch = (text: string): string =>
  foldLetters(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

export { foldForSearch as normalizeWorldSearch };

/** The words that must all occur in a hit. */
export const searchTerms = (query: string): string[] => foldForSearch(query).split(' ').filter(Boolean);
