import { readFile } from 'node:fs/promises';

/** A file of the app folder, or nothing: pictures are drawn only when first needed, and may not be there yet. */
export const readShippedFile = (path: string): Promise<Buffer | undefined> =>
  readFile(new URL(`../../app/${path}`, import.meta.url)).catch((error) => {
    if (error.code === 'ENOENT') return undefined;
    throw error;
  });
