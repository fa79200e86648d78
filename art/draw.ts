/**
 * Draws the game's pictures into app/assets.
 *
 *   node --import tsx art/draw.ts                    what is missing or has changed
 *   node --import tsx art/draw.ts --first            what the first level needs
 *   node --import tsx art/draw.ts --only blocks/     what starts so
 *   node --import tsx art/draw.ts --sheet /tmp/a.png --only blocks/standard --size 92    a contact sheet to look at
 *
 * A picture module is a file in art/pictures/ that exports `pictures`, a table from the path under app/assets
 * to its description:
 *
 *   export const pictures = {
 *     'levels/campaign/ice/map.png': { width: 600, height: 600, svg: () => drawing().toString() },
 *   };
 *
 * The backdrops have `paint` in place of `svg`: see kit/painter/scene.ts.
 *
 * Finished pictures are kept by content in .cache/art, so that a fresh app/assets fills in a moment.
 */

import { type ChildProcess, fork } from 'node:child_process';
import { createHash } from 'node:crypto';
import { copyFile, link, mkdir, readdir, rename, rm, stat, writeFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { drawnPicturesOf } from './kit/drawn.ts';

/** Pixels that a program works out itself, where SVG would be too slow or too flat. */
export interface Painting {
  width: number;
  height: number;
  /** All that decides the pixels: the same recipe is not painted twice. */
  recipe: string;
  /** Red, green and blue of each. */
  pixels: () => Uint8ClampedArray;
}

export type Picture = PictureFile & ({ svg: () => string } | { paint: () => Painting });

interface PictureFile {
  width: number;
  height: number;
  /** Draw this many times larger and scale down (default 1). */
  oversample?: number;
  /** Of a JPEG, or of the palette of a PNG, 1 to 100. */
  quality?: number;
  /** A PNG of at most 256 colours, where nobody sees it. */
  palette?: boolean;
  /** The first level needs it. */
  first?: boolean;
}

/** What a painter sends back. */
type Answer = { drawn: boolean } | { error: string };

const here = dirname(fileURLToPath(import.meta.url));
const assets = join(here, '..', 'app', 'assets');
const cache = join(here, '..', '.cache', 'art');

let table: Promise<Map<string, Picture>> | undefined;

/** Every picture by its path under app/assets. */
export function listPictures(): Promise<Map<string, Picture>> {
  table ??= (async () => {
    const folder = join(here, 'pictures');
    const files = (await readdir(folder)).filter((file) => file.endsWith('.ts')).sort();
    const modules = await Promise.all(files.map((file) => import(pathToFileURL(join(folder, file)).href)));
    return new Map(modules.flatMap((module) => Object.entries(module.pictures ?? {})));
  })();
  return table;
}

/** The pixels of a picture, at its full size. */
async function render(content: string | Painting, { width, height, oversample = 1 }: Picture) {
  const [{ Resvg }, { default: sharp }] = await Promise.all([import('@resvg/resvg-js'), import('sharp')]);
  if (typeof content !== 'string') {
    const raw = { width: content.width, height: content.height, channels: 3 as const };
    return sharp(content.pixels(), { raw }).resize(width, height, { kernel: 'mitchell' });
  }
  const image = new Resvg(content, {
    fitTo: { mode: 'width', value: width * oversample },
    font: { loadSystemFonts: false },
  }).render();
  const raw = { width: image.width, height: image.height, channels: 4 as const, premultiplied: true };
  const out = sharp(image.pixels, { raw });
  return oversample === 1 ? out : out.resize(width, height, { kernel: 'lanczos3' });
}

/**
 * Puts one picture into app/assets, from the cache or drawn anew.
 * @param path under app/assets
 * @returns whether it had to be drawn
 */
async function make(path: string): Promise<boolean> {
  const picture = (await listPictures()).get(path);
  if (!picture) throw new Error('no such picture');
  const { width, height, oversample = 1, quality, palette = false } = picture;
  const type = path.endsWith('.png') ? 'png' : 'jpg';
  const content = 'svg' in picture ? picture.svg() : picture.paint();
  const settings = JSON.stringify([width, height, oversample, quality, palette, type]);
  const recipe = typeof content === 'string' ? content : content.recipe;
  const hash = createHash('sha256').update(settings).update(recipe).digest('hex').slice(0, 24);
  const kept = join(cache, `${hash}.${type}`);
  const file = join(assets, path);
  const [source, target] = await Promise.all([kept, file].map((name) => stat(name).catch(() => undefined)));
  if (source && target && source.ino === target.ino) return false;

  // Both files are finished aside and renamed: someone may be reading or drawing the same picture.
  const aside = `.${process.pid}.part`;
  if (!source) {
    let out = await render(content, picture);
    out =
      type === 'png'
        ? out.png(palette ? { palette, quality: quality ?? 90, effort: 4 } : { compressionLevel: 7 })
        : out.flatten({ background: '#000' }).jpeg({ quality: quality ?? 86, mozjpeg: true });
    await mkdir(cache, { recursive: true });
    await writeFile(kept + aside, await out.toBuffer());
    await rename(kept + aside, kept);
  }
  await mkdir(dirname(file), { recursive: true });
  await rm(file + aside, { force: true });
  await link(kept, file + aside).catch(() => copyFile(kept, file + aside));
  await rename(file + aside, file);
  return !source;
}

/**
 * Processes that draw, one picture at a time each. They start when there is work and don't keep this process
 * alive; one that dies over a picture costs only that picture.
 */
function createPainters(limit = availableParallelism()) {
  const queue: { path: string; resolve: (drawn: boolean) => void; reject: (error: Error) => void }[] = [];
  const idle: ChildProcess[] = [];
  const staff = new Set<ChildProcess>();
  // One that paints wouldn't notice for seconds that its work is no longer wanted.
  process.on('exit', () => {
    for (const painter of staff) painter.kill();
  });

  const hire = () => {
    const painter = fork(fileURLToPath(import.meta.url), ['--painter'], {
      execArgv: ['--import', 'tsx'],
      cwd: here,
    });
    staff.add(painter);
    painter.once('exit', () => {
      staff.delete(painter);
      if (idle.includes(painter)) idle.splice(idle.indexOf(painter), 1);
    });
    return painter;
  };

  const work = () => {
    while (queue.length > 0 && (idle.length > 0 || staff.size < limit)) {
      const job = queue.shift() as (typeof queue)[number];
      const painter = idle.pop() ?? hire();
      painter.ref();
      painter.channel?.ref();
      const settle = (answer: Answer) => {
        painter.off('message', onMessage);
        painter.off('exit', onExit);
        if ('error' in answer) job.reject(new Error(answer.error));
        else job.resolve(answer.drawn);
        work();
      };
      const onExit = () => settle({ error: 'the painter died over it' });
      const onMessage = (answer: Answer) => {
        idle.push(painter);
        painter.unref();
        painter.channel?.unref();
        settle(answer);
      };
      painter.once('message', onMessage);
      painter.once('exit', onExit);
      painter.send(job.path);
    }
  };

  return {
    draw: (path: string): Promise<boolean> =>
      new Promise((resolve, reject) => {
        queue.push({ path, resolve, reject });
        work();
      }),
  };
}

const painters = createPainters();

/**
 * Sees to it that a picture stands in app/assets, for a server that was asked for it.
 * @param path under app/assets
 * @returns the file; nothing for a path that no module describes
 */
export async function drawPicture(path: string): Promise<string | undefined> {
  if (!(await listPictures()).has(path)) return undefined;
  await painters.draw(path);
  return join(assets, path);
}

/** Draws many pictures over all cores. */
export async function drawPictures(
  paths: string[],
  onProgress: (done: number, total: number, path: string) => void = () => {},
): Promise<{ drawn: number; failed: string[] }> {
  const failed: string[] = [];
  let done = 0;
  let drawn = 0;
  const all = await listPictures();
  const begun = new Map<unknown, Promise<boolean>>();
  // One picture under two names is drawn once: the second name waits, and then finds it in the cache.
  const draw = (path: string) => {
    const picture = all.get(path);
    const source = picture && 'svg' in picture ? picture.svg : path;
    const drawing = begun.get(source)?.then(() => painters.draw(path)) ?? painters.draw(path);
    begun.set(source, drawing);
    return drawing;
  };
  await Promise.all(
    paths.map(async (path) => {
      try {
        if (await draw(path)) drawn++;
      } catch (error) {
        failed.push(`${path}: ${error instanceof Error ? error.message : error}`);
      }
      onProgress(++done, paths.length, path);
    }),
  );
  return { drawn, failed };
}

/** All pictures side by side on a ground, to judge them by eye. */
async function contactSheet(paths: string[], target: string, size: number, ground: string) {
  const { default: sharp } = await import('sharp');
  const columns = Math.max(1, Math.min(paths.length, Math.floor(1600 / (size + 8))));
  const pieces = await Promise.all(
    paths.map(async (path, i) => ({
      input: await sharp(join(assets, path))
        .resize(size, size, { fit: 'contain', background: '#0000' })
        .png()
        .toBuffer(),
      left: 8 + (i % columns) * (size + 8),
      top: 8 + Math.floor(i / columns) * (size + 8),
    })),
  );
  const rows = Math.ceil(paths.length / columns);
  await sharp({
    create: {
      width: columns * (size + 8) + 8,
      height: rows * (size + 8) + 8,
      channels: 4,
      background: ground,
    },
  })
    .composite(pieces)
    .png()
    .toFile(target);
}

async function main() {
  const args = process.argv.slice(2);
  const option = (name: string) => (args.includes(name) ? args[args.indexOf(name) + 1] : undefined);
  const isChosen = args.includes('--only') || args.includes('--sheet');
  const isFirst = args.includes('--first');
  const known = drawnPicturesOf(join(here, '..'));
  if (!isChosen && known.isComplete(isFirst)) {
    console.log('All pictures are there.');
    return;
  }
  const sources = known.sources();
  const all = await listPictures();
  const only = option('--only') ?? '';
  const paths = [...all]
    .filter(([path, picture]) => path.startsWith(only) && (!isFirst || picture.first))
    .map(([path]) => path);
  const start = Date.now();
  const show = (done: number, total: number, path = '') => {
    if (process.stdout.isTTY) process.stdout.write(`\r\x1b[KPictures ${done}/${total}  ${path}`);
    else if (done % 10 === 0) console.log(`Pictures ${done}/${total}`);
  };
  show(0, paths.length);
  const { drawn, failed } = await drawPictures(paths, show);
  if (process.stdout.isTTY) process.stdout.write('\r\x1b[K');
  console.log(
    `${paths.length} pictures, ${drawn} drawn anew, in ${((Date.now() - start) / 1000).toFixed(1)} s`,
  );
  for (const line of failed) console.error(line);
  const sheet = option('--sheet');
  if (sheet)
    await contactSheet(paths, sheet, Number(option('--size') ?? 128), option('--ground') ?? '#59616e');
  if (failed.length > 0) process.exitCode = 1;
  else if (!isChosen) known.complete(sources, paths, isFirst);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  if (process.argv.includes('--painter')) {
    process.on('message', async (path) => {
      const answer = await make(String(path)).then(
        (drawn) => ({ drawn }),
        (error) => ({ error: String(error) }),
      );
      process.send?.(answer);
    });
  } else {
    process.once('SIGTERM', () => process.exit(1));
    await main();
  }
}
