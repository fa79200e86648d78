/*
 * Shows received quick messages as speech bubbles that take turns for each sender. `show` checks a
 * packet and queues it; when its turn comes, `speak` records the speech, starts its two timers and
 * has `attach` draw it. The record in `speaking` counts, not the element, so `restore` can draw
 * the bubble again in another portrait at the right point of its life. `end` undoes all of it,
 * whether the time is up or the queue is cleared.
 */
import { localizeVersusQuickMessage } from '../../../rules/versus/quick-messages';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { ReceivedQuickMessage } from '../../lobby/lobby-types';
import { createOpponentAvatarBubbleQueue, type OpponentAvatarBubbleQueue } from './bubble-queue';
import type { PartnerPlace } from './partner-place';
import { QUICK_BUBBLE_CLASS, shownPortrait } from './portrait';

export interface VersusQuickMessageBubblesDeps
  extends Pick<RuntimeEnvironment, 'document' | 'performance' | 'startTimeout' | 'cancelTimeout'> {
  getSelfId(): string | null | undefined;
  getChallengeId(): string | undefined;
  getLang(): string;
  isInMatch(): boolean;
  isCoop(): boolean;
  /** A co-op partner has no portrait. */
  openPartnerPlace(): PartnerPlace;
  /** Shared with the attack notices. */
  bubbleQueue?: OpponentAvatarBubbleQueue;
}

export type QuickBubblePacket = Partial<Pick<ReceivedQuickMessage, 'id' | 'from' | 'text' | 'challengeId'>>;

/** What the others say, in speech bubbles: on the rivals' portraits, over a partner's piece. */
export interface VersusQuickMessageBubbles {
  /** The portrait that shows this rival now. */
  anchor(playerId: string): HTMLElement | null;
  /** After the portraits have changed places: each bubble goes to its sender, in the phase of its age. */
  restore(): void;
  show(packet: QuickBubblePacket): void;
  clear(): void;
}

interface Speech {
  messageId: string;
  text: string;
  startedAt: number;
  hideAt: number;
  expiresAt: number;
  partnerPlace: PartnerPlace | null;
}

// The two animations have these lengths in the style sheet too.
const ENTRY_MS = 380;
const HIDING_MS = 340;
/**
 * Counted from the start of the entry animation. With the hiding time, a speech takes 3340 ms
 * before the next one of this sender can begin.
 */
const SHOWN_MS = 3000;
const SEEN_MS = 10_000;
const MAX_SEEN = 128;

function startHiding(bubble: HTMLElement | null | undefined): void {
  // A negative delay left over from the entry would make the hiding animation start partway
  // through.
  bubble?.style.removeProperty('animation-delay');
  bubble?.classList.add('is-hiding');
}

export function createVersusQuickMessageBubbles(
  deps: VersusQuickMessageBubblesDeps,
): VersusQuickMessageBubbles {
  const { document, performance, bubbleQueue = createOpponentAvatarBubbleQueue() } = deps;
  const speaking = new Map<string, Speech>();
  // The ids stand in order of arrival and all have the same lifetime, so the first key is the
  // oldest.
  const seenUntil = new Map<string, number>();

  const anchor = (playerId: string) =>
    playerId === deps.getSelfId() ? null : shownPortrait(document, playerId);
  // A partner's place is found through `speaking`, so the speech must be recorded before `attach`
  // runs and may be deleted only after its bubble is removed.
  const placeOf = (sender: string) => speaking.get(sender)?.partnerPlace?.element ?? anchor(sender);
  const bubbleOf = (sender: string) => placeOf(sender)?.querySelector<HTMLElement>(`.${QUICK_BUBBLE_CLASS}`);

  function attach(sender: string, speech: Speech, now: number): void {
    const place = placeOf(sender);
    // Without a portrait nothing is drawn, but the timers go on, and a later `restore` can still
    // show the rest of the speech.
    if (!place || now >= speech.expiresAt) return;
    const present = bubbleOf(sender);
    // The right bubble is left alone so that its animation doesn't begin again; it is only sent
    // into hiding if that is due.
    if (present?.dataset.messageId === speech.messageId) {
      if (now >= speech.hideAt) startHiding(present);
      return;
    }
    present?.remove();

    const bubble = document.createElement('span');
    bubble.className = QUICK_BUBBLE_CLASS;
    bubble.setAttribute('role', 'status');
    bubble.dataset.messageId = speech.messageId;
    bubble.textContent = speech.text;
    const age = now - speech.startedAt;
    if (now >= speech.hideAt) startHiding(bubble);
    else if (age >= ENTRY_MS) bubble.classList.add('is-restored');
    else if (age > 0) bubble.style.setProperty('animation-delay', `-${Math.min(age, ENTRY_MS - 1)}ms`);
    place.append(bubble);
  }

  function speak(sender: string, messageId: string, text: string, done: () => void) {
    // Taken when the turn comes, not on arrival, so waiting in the queue doesn't shorten a speech.
    const startedAt = performance.now();
    const hideAt = startedAt + SHOWN_MS;
    const partnerPlace = deps.isCoop() ? deps.openPartnerPlace() : null;
    const speech = { messageId, text, startedAt, hideAt, expiresAt: hideAt + HIDING_MS, partnerPlace };
    // Looks the bubble up when the time comes, because `restore` may have made a new one in
    // another portrait by then.
    const hideTimer = deps.startTimeout(() => startHiding(bubbleOf(sender)), SHOWN_MS);
    const removeTimer = deps.startTimeout(() => {
      // Must come before `done`, which can start this sender's next speech at once; ending
      // afterwards would wipe out the new record and its bubble.
      end();
      done();
    }, SHOWN_MS + HIDING_MS);

    function end(): void {
      deps.cancelTimeout(hideTimer);
      deps.cancelTimeout(removeTimer);
      bubbleOf(sender)?.remove();
      speaking.delete(sender);
      partnerPlace?.release();
    }

    speaking.set(sender, speech);
    attach(sender, speech, startedAt);
    return end;
  }

  /** False for a message that came a moment ago already. */
  function markSeen(id: string, now: number): boolean {
    for (const [known, until] of seenUntil) if (until <= now) seenUntil.delete(known);
    // A repeat doesn't renew the time: the id is free again ten seconds after it was first
    // accepted.
    if (seenUntil.has(id)) return false;
    seenUntil.set(id, now + SEEN_MS);
    const [oldest = ''] = seenUntil.keys();
    if (seenUntil.size > MAX_SEEN) seenUntil.delete(oldest);
    return true;
  }

  return {
    anchor,

    restore() {
      for (const [sender, speech] of speaking) attach(sender, speech, performance.now());
    },

    show({ id, from, text: message, challengeId }) {
      const text = localizeVersusQuickMessage(message, deps.getLang()).trim();
      if (!deps.isInMatch() || !from || from === deps.getSelfId() || !text) return;
      if (challengeId !== deps.getChallengeId()) return;
      const now = performance.now();
      // Last of the checks because it records the id: a packet refused for another reason doesn't
      // use its id up. Without an id there is no check for repeats.
      if (id && !markSeen(id, now)) return;
      bubbleQueue.enqueue(from, 'quick', (done) => speak(from, id || `${from}:${now}`, text, done));
    },

    clear() {
      // Ends the current speeches with their timers and drops the waiting ones; attack notices in
      // a shared queue stay. The loop below then removes bubbles that no speech owns.
      bubbleQueue.clear('quick');
      seenUntil.clear();
      for (const bubble of document.querySelectorAll(`.${QUICK_BUBBLE_CLASS}`)) bubble.remove();
    },
  };
}
