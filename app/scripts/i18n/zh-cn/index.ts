import { joinTexts, type TextModule } from '../join-texts';

/**
 * Joins the sibling modules at once, not on demand, and leaves itself out of the search.
 */
export const zhCN = joinTexts(import.meta.glob<TextModule>(['./*.ts', '!./index.ts'], { eager: true }));
