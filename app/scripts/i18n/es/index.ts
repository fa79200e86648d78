/*
 * Joins the text files of this folder into the one Spanish table that `loadTexts` imports on
 * demand.
 */
import { joinTexts, type TextModule } from '../join-texts';

/**
 * `eager` gives the modules themselves instead of loader functions, which `joinTexts` needs to
 * read their exports at once. The index is left out so that it doesn't import itself. A key that
 * occurs in two files keeps the text of the later one, hence the file-name prefix on the keys.
 */
export const es = joinTexts(import.meta.glob<TextModule>(['./*.ts', '!./index.ts'], { eager: true }));
