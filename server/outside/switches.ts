import type { Db } from '../database/database';
import { readStoredSetting, writeStoredSetting } from '../database/stored-settings';
import { type Settings, SettingsError } from '../settings';

/**
 * Each code also makes a switch value: `reject:nudity` is later split at the colon into the
 * verdict and its reason. A plain `reject` gets `other_unsafe`.
 */
export const IMAGE_REASON_CODES = [
  'sexual_content',
  'nudity',
  'minor_safety',
  'graphic_violence',
  'hate_extremism',
  'illegal_content',
  'personal_data',
  'offensive_text',
  'other_unsafe',
] as const;

/** What each stand-in can be told to answer; the first is what it does untold. */
const SWITCHES = {
  identity: ['good', 'expired', 'wrong-signature'],
  tickets: ['valid', 'refused', 'unreachable'],
  'image-review': [
    'allow',
    'warn',
    'unavailable',
    'reject',
    ...IMAGE_REASON_CODES.map((code) => `reject:${code}`),
  ],
  'text-review': ['allow', 'reject', 'unavailable'],
  translation: ['typed', 'unavailable'],
  country: ['unknown', 'unavailable'],
} satisfies Record<string, string[]>;

export type SwitchName = keyof typeof SWITCHES;

/**
 * `hasOwn` keeps out inherited names such as `toString`, which `in` would accept.
 */
const isSwitchName = (name: string): name is SwitchName => Object.hasOwn(SWITCHES, name);

/** Read at every use, so that a running service follows at once. A public service follows no switch. */
export async function readSwitch(db: Db, settings: Settings, name: SwitchName): Promise<string> {
  // A public service doesn't even query the database here and gets the first value.
  const stored = settings.isLocal ? await readStoredSetting(db, `switch:${name}`) : undefined;
  return stored ?? SWITCHES[name][0];
}

export async function setSwitch(db: Db, settings: Settings, name: string, value: string): Promise<void> {
  if (!settings.isLocal) throw new SettingsError('The stand-ins serve on a loopback address only.');
  if (!isSwitchName(name)) throw new SettingsError(`The switches are: ${Object.keys(SWITCHES).join(', ')}.`);
  const isCountry = name === 'country';
  // A country needn't be listed: `ES` passes by its form, while `es` and `ESP` are refused. The
  // other switches take listed values only.
  if (!SWITCHES[name].includes(value) && !(isCountry && /^[A-Z]{2}$/.test(value))) {
    throw new SettingsError(
      `${name} can be: ${SWITCHES[name].join(', ')}${isCountry ? ', or a code such as ES' : ''}.`,
    );
  }
  await writeStoredSetting(db, `switch:${name}`, value);
}
