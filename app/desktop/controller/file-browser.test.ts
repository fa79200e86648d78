/*
 * Runs the file browser on a real temporary folder with links in it, checking what is listed, what
 * is refused and how a map is judged. `setUp` makes `home` the one usable root and puts the traps
 * around it.
 */
import { symlinkSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { folderWith } from '../desktop.fixture';
import { createFileBrowser } from './file-browser';

function setUp(map: Uint8Array | string = 'no picture') {
  // `home-other` shares its first letters with the root, so comparing bare prefixes would admit
  // it. The SVG has 40 KiB, over the limit for SVG but far below that for other pictures.
  const disk = folderWith({
    'home/map10.PNG': '',
    'home/map2.png': map,
    'home/.hidden.png': '',
    'home/notes.txt': '',
    'home/z/large.svg': 'x'.repeat(40 * 1024),
    'home-other/secret.png': '',
  });
  const home = join(disk, 'home');
  // One link leaves the root, the other stays inside but hides a text file behind a picture's
  // name.
  symlinkSync(join(disk, 'home-other/secret.png'), join(home, 'escape.png'));
  symlinkSync(join(home, 'notes.txt'), join(home, 'posing.png'));
  // The second candidate is `home` again and the third doesn't exist, so one root must remain.
  const candidates = ['home', 'home/z/..', 'missing'].map((id) => ({ id, label: id, path: join(disk, id) }));
  return { home, files: createFileBrowser(async () => candidates) };
}

it('lists folders first, in natural order, and stops at the root', async () => {
  const { home, files } = setUp();
  expect((await files.getRoots('map')).map(({ id }) => id)).toEqual(['home']);
  const { entries, parent } = await files.list(home, 'map');
  // Numbers sort by value, so 2 comes before 10. `posing.png` is listed by its own name, though
  // reading it is refused; `escape.png` doesn't show at all.
  expect(entries.map(({ name }) => name)).toEqual(['z', 'map2.png', 'map10.PNG', 'posing.png']);
  expect([parent, (await files.list(join(home, 'z'), 'map')).parent]).toEqual([null, home]);
});

// `constructor` would be found on a plain object of file kinds, but not in a `Map`.
it.each([
  ['escape.png', 'map', 'Path outside allowed locations'],
  ['posing.png', 'map', 'File type not allowed'],
  ['z/large.svg', 'background', 'File is too large'],
  ['z', 'map', 'Not a file'],
  ['gone.png', 'map', 'Path not found'],
  ['map2.png', 'constructor', 'Unsupported file type'],
])('refuses to read %s as %s', async (name, kind, message) => {
  const { home, files } = setUp();
  await expect(files.read(join(home, name), kind)).rejects.toThrow(message);
});

it.each([
  [700, 0.4, { square: false, transparency: true, valid: false }],
  [600, 0.049, { square: true, minSize: true, transparency: false, valid: false }],
  [600, 0.05, { valid: true }],
])('judges a map %i wide with a clear share of %f', async (width, share, mapValidation) => {
  // The first pixels get 249 in all channels, alpha included, and the rest 250. At 600 by 600, a
  // share of 0.05 is 18,000 pixels and just enough, while 0.049 is 17,640 and too few.
  const pixels = Buffer.alloc(width * 600 * 4, 250).fill(249, 0, Math.round(width * 600 * share) * 4);
  const { home, files } = setUp(
    await sharp(pixels, { raw: { width, height: 600, channels: 4 } })
      .png()
      .toBuffer(),
  );
  const preview = await files.preview(join(home, 'map2.png'), 'map');
  expect(preview).toMatchObject({ width, height: 600, mapValidation });
  // The preview is scaled down to a height of 260, while `width` and `height` above are those of
  // the original.
  expect((await sharp(Buffer.from(preview.dataUrl.split(',')[1], 'base64')).metadata()).height).toBe(260);
});

it("previews a picture that doesn't decode as empty", async () => {
  const { home, files } = setUp();
  // The 10 is the length of the text `no picture`, which stands in the file.
  const empty = { kind: 'image', name: 'map2.png', size: 10, width: 0, height: 0, dataUrl: '' };
  expect(await files.preview(join(home, 'map2.png'), 'map')).toEqual(empty);
});
