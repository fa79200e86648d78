export type ExchangeRole = 'sender' | 'receiver';

/** The answer of a rival who can't exchange now. Nothing has changed on their side. */
export interface ExchangeBusy {
  busy: true;
}

/** Both are true unless said otherwise. */
export interface RestoreOptions {
  /** The exchange card goes back into the inventory. */
  returnCard?: boolean;
  showFeedback?: boolean;
}

export type BlupDirection = 'out' | 'in';
