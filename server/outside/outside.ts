import type { Db } from '../database/database';
import type { Clock } from '../services';
import type { Settings } from '../settings';
import { createGoogleVerifier } from './id-tokens';
import type { Verifier } from './identity';
import { createLocalIdentity, type LocalIdentity } from './local-identity';
import { rememberVerdicts } from './remembered-verdicts';
import { createSteamVerifier } from './steam';
import { readSwitch } from './switches';

/** The client sends one ticket for 50 s, and Steam confirms it only once. */
const TICKET_VERDICT_MS = 120_000;

export type ImageVerdict =
  { verdict: 'allow' | 'warn' | 'unavailable' } | { verdict: 'reject'; reasonCode: string };
export type TextVerdict = 'allow' | 'reject' | 'unavailable';

/** The services of other people. The stand-ins read their switch from the database: ask before a transaction. */
export interface Outside {
  verifyIdToken: Verifier;
  verifySteamTicket: Verifier;
  /** Absent on a public service. */
  localIdentity?: LocalIdentity;
  reviewImage(image: Uint8Array): Promise<ImageVerdict>;
  reviewText(texts: string[]): Promise<TextVerdict>;
  /** The text by language, or nothing while translation is unavailable. */
  translate(text: string, language: string): Promise<Record<string, string> | undefined>;
  /** The caller's country code; empty when it can't be told, and nothing while the lookup is unavailable. */
  findCountry(): Promise<string | undefined>;
}

const refuseAll: Verifier = async () => undefined;

export async function createOutside(db: Db, settings: Settings, clock: Clock): Promise<Outside> {
  const localIdentity = settings.isLocal ? await createLocalIdentity(db, settings, clock) : undefined;
  return {
    localIdentity,
    verifyIdToken: settings.googleClientId
      ? createGoogleVerifier(settings.googleClientId, settings.googleKeysUrl, clock)
      : (localIdentity?.verifyToken ?? refuseAll),
    verifySteamTicket: settings.steamApiKey
      ? rememberVerdicts(createSteamVerifier(settings), TICKET_VERDICT_MS, clock)
      : (localIdentity?.verifyTicket ?? refuseAll),

    async reviewImage() {
      const [verdict, reasonCode = 'other_unsafe'] = (await readSwitch(db, settings, 'image-review')).split(
        ':',
      );
      if (verdict === 'reject') return { verdict, reasonCode };
      return { verdict: verdict === 'warn' || verdict === 'unavailable' ? verdict : 'allow' };
    },
    async reviewText() {
      const verdict = await readSwitch(db, settings, 'text-review');
      return verdict === 'reject' || verdict === 'unavailable' ? verdict : 'allow';
    },
    async translate(text, language) {
      return (await readSwitch(db, settings, 'translation')) === 'typed' ? { [language]: text } : undefined;
    },
    async findCountry() {
      const country = await readSwitch(db, settings, 'country');
      if (country === 'unavailable') return undefined;
      return country === 'unknown' ? '' : country;
    },
  };
}
