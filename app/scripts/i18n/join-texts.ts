export type Texts = Readonly<Record<string, string>>;

/** A file of texts, by the names that it exports. */
export type TextModule = Readonly<Record<string, Texts>>;

/** One table from all the files of a language's folder. */
export const joinTexts = (files: Readonly<Record<string, TextModule>>): Texts =>
  Object.assign({}, ...Object.values(files).flatMap((file) => Object.values(file)));
