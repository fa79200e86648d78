/*
 * Settles whether this copy is a Steam or a direct build, and under which app id, from the
 * environment, the build file and steam_appid.txt. Missing or broken files count as empty, so
 * resolving always ends in an answer: Steam with the built-in id, if nothing else is given.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { readJsonRecord } from '../helpers';
import type { Environment } from '../settings';

/** Steam's id for games under development. A release names its own in build-info.json. */
const BUILT_IN_STEAM_APP_ID = 480;

export type BuildInfo = Readonly<
  | { distribution: 'steam'; appId: number; steam: true; selfUpdates: false }
  | { distribution: 'direct'; appId: null; steam: false; selfUpdates: true }
>;

const buildFile = (appFolder: string) => join(appFolder, 'desktop', 'build-info.json');

/** Only packaging writes the build file. */
export const isPackaged = (appFolder: string) => existsSync(buildFile(appFolder));

export const installedVersion = (appFolder: string) =>
  String(readJsonRecord(buildFile(appFolder)).version ?? '0.0.0');

/**
 * Takes whole numbers from 1 to 2 ** 32 - 1, with spaces around them allowed: ' 9\n' gives 9,
 * while 'x', '0', '1.5' and undefined give null.
 */
function normalizeAppId(candidate: unknown): number | null {
  const text = String(candidate).trim();
  return /^\d+$/.test(text) && Number(text) > 0 && Number(text) < 2 ** 32 ? Number(text) : null;
}

function readAppIdFile(appFolder: string): string {
  try {
    return readFileSync(join(appFolder, '..', 'steam_appid.txt'), 'utf8');
  } catch {
    return '';
  }
}

export function resolveBuildInfo(environment: Environment, appFolder: string): BuildInfo {
  const packaged = readJsonRecord(buildFile(appFolder));
  // With || an empty variable falls through to the build file, which ?? would not allow.
  const distribution = String(environment.QUORRAVEL_DISTRIBUTION || packaged.distribution || 'steam');
  if (distribution.trim().toLowerCase() === 'direct') {
    return Object.freeze({ distribution: 'direct', appId: null, steam: false, selfUpdates: true });
  }
  // In order of precedence. An unusable candidate is skipped and doesn't end the search: 'x'
  // followed by '7' gives 7.
  const candidates = [
    environment.QUORRAVEL_STEAM_APP_ID,
    environment.SteamAppId,
    packaged.appId,
    readAppIdFile(appFolder),
  ];
  const appId = candidates.map(normalizeAppId).find(Boolean) ?? BUILT_IN_STEAM_APP_ID;
  return Object.freeze({ distribution: 'steam', appId, steam: true, selfUpdates: false });
}
