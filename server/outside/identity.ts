/** Who a verified credential belongs to. */
export interface Identity {
  sub: string;
  provider: 'google' | 'steam';
  /** In lower case; empty unless the provider has verified it. */
  email: string;
  name: string;
  picture: string;
  /** When an ID token that is sound in every other way ran out. */
  expiredAt?: number;
}

/** Answers nothing for a bad credential, and throws a 503 when the provider can't be asked. */
export type Verifier = (credential: string) => Promise<Identity | undefined>;
