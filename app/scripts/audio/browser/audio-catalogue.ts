/*
 * Lists the sounds of the game as plain data that a dialog can show, search and start. Tracks come
 * from the music engine and effects from the names of the `play…` methods on the sound objects;
 * fanfares, odd cases and variants come from the tables here. An entry holds an operation's name
 * and arguments but never the function, so it stays usable after the objects it was read from are
 * released.
 */
import type { UiSounds } from '../cues/ui-sounds';
import type { MusicEngine } from '../music-engine';
import type { RuntimeAudioDomain } from '../runtime-audio-domain';

export type AudioKind = 'music' | 'effect' | 'file';

/** Where the operation of an effect lives. */
export type EffectOwner = 'runtime' | 'ui' | 'jackpot' | 'skull' | 'contextual';

/** A sound that can be listened to. */
export interface AudioEntry {
  /**
   * Has to be unique in the whole catalogue: the dialog finds the entry to play, and the row to
   * focus, by it.
   */
  id: string;
  kind: AudioKind;
  /** Effects only. */
  owner?: EffectOwner;
  name: string;
  /** How the game plays it, or the file's path. */
  source: string;
  /** The track, the operation, or the file's path. */
  key: string;
  /**
   * What the operation is called with; empty for music, files and the fixed effects.
   */
  args: readonly unknown[];
}

export interface AudioCatalogueDeps {
  music: Pick<MusicEngine, 'listTracks'>;
  runtimeAudio: RuntimeAudioDomain;
  uiSounds: UiSounds;
  filePaths?: readonly string[];
}

/**
 * A track without a label here is listed under its key, as 'ending' is.
 */
const TRACK_LABELS: ReadonlyMap<string, string> = new Map([
  ['main', 'Menú principal'],
  ['forest', 'Bosque'],
  ['desert', 'Desierto'],
  ['ice', 'Hielo'],
  ['volcano', 'Volcán'],
  ['ocean', 'Océano'],
  ['ruins', 'Ruinas'],
  ['steampunk', 'Steampunk'],
  ['space', 'Espacio'],
  ['hero', 'Heroico'],
  ['deathmatch', 'A muerte'],
  ['inferno', 'Inferno'],
]);

/**
 * Listed beside the tracks because their source is a method of their own, `victory()` or
 * `defeat()`, instead of `play(track)`.
 */
export const FANFARES = ['victory', 'defeat'] as const;

/**
 * The label comes first and the rest are the arguments: ['x2', 2] is named "x2" and calls the
 * operation with 2.
 */
type Variant = readonly [label: string, ...args: unknown[]];

/** What an operation sounds like depends on what it is given. */
const VARIANTS: ReadonlyMap<string, readonly Variant[]> = new Map<string, readonly Variant[]>([
  [
    'playComboSequenceSound',
    [
      ['x2', 2],
      ['x3', 3],
      ['x4', 4],
    ],
  ],
  [
    'playLinkMultSound',
    [
      ['triple', 2],
      ['cuádruple', 3],
    ],
  ],
  [
    'playJackpotResultSound',
    [
      ['premio', 'win'],
      ['exacto', 'exact'],
      ['sin premio', 'none'],
      ['calavera', 'skull'],
    ],
  ],
  [
    'playVersusXPStealSound',
    [
      ['perder XP', 'lost'],
      ['ganar XP', 'gained'],
    ],
  ],
  [
    'playVersusMagicMirrorSound',
    [
      ['activar', 'activated'],
      ['reflejar', 'reflected'],
    ],
  ],
  [
    'playVersusParasiteReleaseSound',
    [
      ['guardia', 'guard'],
      ['liberación', 'released'],
    ],
  ],
  [
    'playXPRerollCardsSound',
    [
      ['salida', 'out'],
      ['entrada', 'in'],
    ],
  ],
  [
    'playPracticeUpgradeChangeSound',
    [
      ['añadir', true],
      ['quitar', false],
    ],
  ],
  [
    'playTimeWarningSound',
    [
      ['10 s', 10],
      ['5 s', 5],
    ],
  ],
  [
    'playCoopAirImpactSound',
    [
      ['normal', {}],
      ['yunque', { anvil: true }],
    ],
  ],
  [
    'playReelStop',
    [
      ['rodillo 1', 0],
      ['rodillo 2', 1],
      ['rodillo 3', 2],
    ],
  ],
]);
/**
 * For operations without variants: one entry with no arguments. The empty label is left out of the
 * name, but the id still ends in a colon, as in "runtime:playLandSound:".
 */
const ONE_SOUND: readonly Variant[] = [['']];

/**
 * Makes an entry by hand for a sound that the search for `play…` methods doesn't list this way;
 * the id, the key and the shown source may all differ.
 */
const fixedEffect = (
  owner: EffectOwner,
  id: string,
  key: string,
  name: string,
  source: string,
): AudioEntry => ({
  id: `${owner}:${id}`,
  kind: 'effect',
  owner,
  name,
  source,
  key,
  args: [],
});

/**
 * `startReels` is here because its name doesn't begin with "play", which `effectEntries` asks for.
 */
const FIXED_EFFECTS: readonly AudioEntry[] = [
  fixedEffect('jackpot', 'startReels', 'startReels', 'Jackpot · rodillos', 'startReels()'),
  fixedEffect('skull', 'death', 'death', 'Muerte por calavera', 'playSkullDeathSound()'),
  fixedEffect(
    'contextual',
    'intro-ready',
    'ready',
    'Inicio de nivel · Preparados / Listos',
    'playLevelIntroCue(ready)',
  ),
  fixedEffect('contextual', 'intro-go', 'go', 'Inicio de nivel · Ya', 'playLevelIntroCue(go)'),
  fixedEffect(
    'contextual',
    'inferno-letter',
    'inferno-letter',
    'Inferno · voz del diálogo',
    'playInfernoLetterTick()',
  ),
];

/** The name of an operation as words: playVersusXPStealSound is "Versus XP Steal". */
export const operationLabel = (operation: string): string =>
  operation
    .replace(/^(?:play|start)/, '')
    .replace(/Sound$/, '')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1 $2')
    .trim();

const musicEntry = (key: string, source: string): AudioEntry => ({
  id: `music:${key}`,
  kind: 'music',
  name: TRACK_LABELS.get(key) ?? key,
  source,
  key,
  args: [],
});

/**
 * Reads the operations off the object itself, so only its own enumerable methods are found, not
 * inherited ones. Each gives one entry per variant: `playReelStop` becomes three, the first with
 * the label "rodillo 1", the arguments [0] and the source "playReelStop(0)".
 */
function effectEntries(owner: EffectOwner, sounds: object): AudioEntry[] {
  const operations = Object.entries(sounds)
    .filter(([name, member]) => /^play[A-Z]/.test(name) && typeof member === 'function')
    .map(([name]) => name);
  return operations.flatMap((operation) =>
    (VARIANTS.get(operation) ?? ONE_SOUND).map(
      ([label, ...args]): AudioEntry => ({
        id: `${owner}:${operation}:${label}`,
        kind: 'effect',
        owner,
        name: [operationLabel(operation), label].filter(Boolean).join(' · '),
        source: `${operation}(${args.map((value) => JSON.stringify(value)).join(', ')})`,
        key: operation,
        args,
      }),
    ),
  );
}

/**
 * Without a slash `lastIndexOf` gives -1, the slice starts at 0, and the whole path is the name.
 */
const fileEntry = (path: string): AudioEntry => ({
  id: `file:${path}`,
  kind: 'file',
  name: path.slice(path.lastIndexOf('/') + 1),
  source: path,
  key: path,
  args: [],
});

/** Every sound that the game can make. */
export function buildAudioDebugCatalog({
  music,
  runtimeAudio,
  uiSounds,
  filePaths = [],
}: AudioCatalogueDeps): AudioEntry[] {
  // This is also the order on screen, since the dialog filters the entries but doesn't sort them.
  return [
    ...music.listTracks().map((track) => musicEntry(track, `ZUZeziz.play('${track}')`)),
    ...FANFARES.map((fanfare) => musicEntry(fanfare, `ZUZeziz.${fanfare}()`)),
    ...effectEntries('runtime', runtimeAudio),
    ...effectEntries('ui', uiSounds),
    ...effectEntries('jackpot', runtimeAudio.jackpotSounds),
    ...FIXED_EFFECTS,
    ...filePaths.map(fileEntry),
  ];
}
