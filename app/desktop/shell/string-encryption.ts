import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { APP_NAME } from '../settings';

const NONCE_BYTES = 12;
const TAG_BYTES = 16;

export interface StringEncryption {
  encrypt(text: string): Buffer;
  /** Throws for what was changed, or encrypted with another key. */
  decrypt(sealed: Buffer): string;
}

export function createStringEncryption(key: Buffer): StringEncryption {
  return {
    encrypt(text) {
      const nonce = randomBytes(NONCE_BYTES);
      const cipher = createCipheriv('aes-256-gcm', key, nonce);
      return Buffer.concat([nonce, cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()]);
    },
    decrypt(sealed) {
      const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(0, NONCE_BYTES));
      decipher.setAuthTag(sealed.subarray(-TAG_BYTES));
      return Buffer.concat([
        decipher.update(sealed.subarray(NONCE_BYTES, -TAG_BYTES)),
        decipher.final(),
      ]).toString();
    },
  };
}

/** Encryption with a key that the system's keyring holds; null where there is no keyring. */
export async function loadSystemEncryption(): Promise<StringEncryption | null> {
  try {
    const { AsyncEntry } = await import('@napi-rs/keyring');
    // The kernel's keyring, to which Linux would fall back, forgets the key at the next boot.
    const entry = new AsyncEntry(APP_NAME, 'session-key', { linux: { store: 'secret-service' } });
    let key = await entry.getPassword();
    if (!key) {
      key = randomBytes(32).toString('base64');
      await entry.setPassword(key);
    }
    return createStringEncryption(Buffer.from(key, 'base64'));
  } catch {
    return null;
  }
}
