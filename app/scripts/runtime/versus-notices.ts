/** What comes up over any screen: the card of a challenge, and the result of a match. */
const NOTICES = '#versus-challenge-notice, #versus-match-result';

/** Whether a press or a key is meant for one of them, and so not for whoever takes every input meanwhile. */
export const isForVersusNotice = ({ target }: Pick<Event, 'target'>): boolean =>
  Boolean((target as Partial<Element> | null)?.closest?.(NOTICES));
