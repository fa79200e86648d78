/** A PC in Node, for tests and for looking at the game without a browser. */
import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import type { CommandInterface, Emulators } from 'emulators';
import { zipSync } from 'fflate';

export const KEYS = { d: 68, enter: 257, right: 262, left: 263, down: 264, up: 265 };

export interface Pc {
  instance: CommandInterface;
  /** All that was printed. */
  output(): string;
  /** The last frame, three bytes a pixel. */
  screen(): Uint8Array;
  /** Nothing for a file that isn't there. */
  read(name: string): Promise<Uint8Array | undefined>;
  press(key: number, milliseconds?: number): Promise<void>;
  /** In pixels of its screen. */
  click(x: number, y: number, milliseconds?: number): Promise<void>;
}

function loadEmulators(): Emulators {
  const require = createRequire(import.meta.url);
  // Loaded for its side effect: the package puts its object on globalThis, where the next line
  // picks it up. The path prefix then points at the package's own directory, and needs the closing
  // slash.
  require('emulators');
  const emulators: Emulators = Reflect.get(globalThis, 'emulators');
  emulators.pathPrefix = `${dirname(require.resolve('emulators'))}/`;
  return emulators;
}

const sleep = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));

export async function startPc(
  bundle: Uint8Array,
  { files = {}, skipIntro = false }: { files?: Record<string, Uint8Array>; skipIntro?: boolean } = {},
): Promise<Pc> {
  const emulators = loadEmulators();
  const config = skipIntro ? await emulators.bundleConfig(bundle) : null;
  // The m flag lets the pattern match a whole line within the configuration, and $& repeats what
  // was matched, so the line becomes QX3.EXE /SKIPINTRO. All other settings are carried over.
  const disk = config
    ? await emulators.bundleUpdateConfig(bundle, {
        ...config,
        dosboxConf: config.dosboxConf.replace(/^QX3\.EXE$/m, '$& /SKIPINTRO'),
      })
    : bundle;
  // Each file becomes an uncompressed archive of its own, handed over after the disk.
  const overlays = Object.entries(files).map(([name, bytes]) => zipSync({ [name]: bytes }, { level: 0 }));
  const instance = await emulators.dosboxNode([disk, ...overlays]);
  let output = '';
  let screen: Uint8Array = new Uint8Array();
  instance.events().onStdout((text) => {
    output += text;
  });
  instance.events().onFrame((rgb) => {
    // An event without a picture keeps the previous one. Before the first frame the screen is an
    // empty array.
    screen = rgb ?? screen;
  });
  return {
    instance,
    output: () => output,
    screen: () => screen,
    async read(name) {
      // Reading a missing file would never be answered.
      const { nodes } = await instance.fsTree();
      // An empty file counts as missing too, because its size is 0. The slice gives the caller a
      // copy of its own.
      return nodes?.some((node) => node.name === name && node.size)
        ? (await instance.fsReadFile(name)).slice()
        : undefined;
    },
    async press(key, milliseconds = 60) {
      instance.sendKeyEvent(key, true);
      await sleep(milliseconds);
      instance.sendKeyEvent(key, false);
      // The pause after the release keeps two presses apart, provided that the caller awaits each
      // one.
      await sleep(40);
    },
    async click(x, y, milliseconds = 60) {
      // The position is sent as a fraction of a 320 by 200 screen: 160, 100 becomes 0.5, 0.5. It
      // goes out before the button, with a pause for the program to notice it.
      instance.sendMouseMotion(x / 320, y / 200);
      await sleep(40);
      instance.sendMouseButton(0, true);
      await sleep(milliseconds);
      instance.sendMouseButton(0, false);
      await sleep(40);
    },
  };
}
