/*
 * Shows on a rival's portrait who attacked them and with which card. `show` checks a packet
 * against the current challenge, remembers it in `accepted` so that a repeat is refused, and hands
 * it to the bubble queue under the target's id. The queue calls `start` when the turn comes, and
 * `start` reports back through `done` once the bubble is gone. The queue may be shared with other
 * bubbles, so everything here is filed under `attack`, and `clear` empties that kind alone.
 */
import type { Challenge } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { AttackCardPresentation } from '../../attacks/attack-card-presentation';
import type { StreamAttackNotice } from '../../stream/stream-types';
import { createOpponentAvatarBubbleQueue, type OpponentAvatarBubbleQueue } from './bubble-queue';
import { ATTACK_BUBBLE_CLASS, allPortraits, HIT_CLASS, shownPortrait } from './portrait';

export interface OpponentAttackNoticesDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  getChallenge(): Challenge | null | undefined;
  isVersusMode(): boolean;
  getSelfId(): string | null | undefined;
  attackCardPresentation(kind: string): AttackCardPresentation | null | undefined;
  playerDisplayName(id: string): string;
  /** "You", in the player's language. */
  selfLabel(): string;
  playSound(): void;
  /** Shared with the quick messages. */
  bubbleQueue?: OpponentAvatarBubbleQueue;
}

/** Who attacked a rival with which card, shown for a moment on that rival's portrait. */
export interface OpponentAttackNotices {
  /** False for a notice that is repeated, foreign to this round, or about an attack on the player. */
  show(packet?: Partial<StreamAttackNotice>): boolean;
  clear(): void;
}

/**
 * `local` is a strict boolean here, whatever the packet held, and sets the bubble's `is-local`
 * class.
 */
type Notice = Pick<StreamAttackNotice, 'from' | 'targetId' | 'attackKind'> & { local: boolean };

const NOTICE_MS = 1350;
const MAX_WAITING = 3;
const MAX_REMEMBERED = 256;

export function createOpponentAttackNotices(deps: OpponentAttackNoticesDeps): OpponentAttackNotices {
  const { document, bubbleQueue = createOpponentAvatarBubbleQueue() } = deps;
  const accepted = new Set<string>();

  function buildBubble({ from, local }: Notice, card: AttackCardPresentation, portrait: HTMLElement) {
    // `||` and not `??`, so an empty name also becomes a question mark.
    const attacker = (from === deps.getSelfId() ? deps.selfLabel() : deps.playerDisplayName(from)) || '?';
    const target = (portrait.dataset.name || portrait.title).trim() || '?';
    const bubble = document.createElement('span');
    bubble.className = ATTACK_BUBBLE_CLASS;
    bubble.classList.toggle('is-local', local);
    bubble.setAttribute('role', 'status');
    bubble.setAttribute('aria-label', `${attacker}: ${card.title} → ${target}`);
    bubble.title = `${attacker} · ${card.title}`;
    bubble.append(
      Object.assign(document.createElement('img'), { src: card.asset, alt: '', draggable: false }),
      Object.assign(document.createElement('b'), { textContent: attacker }),
    );
    return bubble;
  }

  function start(notice: Notice, done: () => void) {
    // Looked up now and not in `show`, because the notice may have waited and the portrait may
    // have changed or gone since.
    const portrait = shownPortrait(document, notice.targetId);
    const card = deps.attackCardPresentation(notice.attackKind);
    if (!portrait || !card) {
      // With nothing to show, `done` must still be called, as this notice's turn has no timer to
      // end it.
      done();
      return undefined;
    }
    const bubble = portrait.appendChild(buildBubble(notice, card, portrait));
    portrait.classList.remove(HIT_CLASS);
    // Reading the layout lets the hit's animation start again.
    void portrait.offsetWidth;
    portrait.classList.add(HIT_CLASS);
    deps.playSound();

    const takeDown = () => {
      bubble.remove();
      portrait.classList.remove(HIT_CLASS);
    };
    // The normal end: take the bubble down first, then report the turn as over.
    const timer = deps.startTimeout(() => {
      takeDown();
      done();
    }, NOTICE_MS);
    // For ending the notice early. It cancels the timer, so `done` isn't called on this path.
    return () => {
      deps.cancelTimeout(timer);
      takeDown();
    };
  }

  function show(packet: Partial<StreamAttackNotice> = {}): boolean {
    const { id, from, targetId, attackKind = '' } = packet;
    const challenge = deps.getChallenge();
    if (!deps.isVersusMode() || !challenge || !id || !from || !targetId) return false;
    if (from === targetId || targetId === deps.getSelfId()) return false;
    // Notices from another challenge or from an earlier round of this one are refused.
    if (packet.challengeId !== challenge.id || packet.round !== challenge.match?.world.round) return false;
    if (!challenge.roster.includes(from) || !challenge.roster.includes(targetId)) return false;
    // The sender is part of the key, so two players may use the same notice id.
    const key = `${from}:${id}`;
    if (accepted.has(key) || !deps.attackCardPresentation(attackKind)) return false;

    // Remembered before the queue answers, so a notice that the queue turns down is refused as a
    // repeat if it comes again.
    accepted.add(key);
    // A Set iterates in the order of insertion, so its first entry is the oldest. The 257th key
    // pushes that one out and 256 remain.
    const [oldest = ''] = accepted;
    if (accepted.size > MAX_REMEMBERED) accepted.delete(oldest);
    const notice = { from, targetId, attackKind, local: packet.local === true };
    return bubbleQueue.enqueue(targetId, 'attack', (done) => start(notice, done), {
      maxPending: MAX_WAITING,
    });
  }

  function clear(): void {
    bubbleQueue.clear('attack');
    // Notice ids seen before are accepted again from here on.
    accepted.clear();
    // Sweeps the page as well, so bubbles and hit marks go even where the queue no longer tracks
    // them.
    for (const bubble of document.querySelectorAll(`.${ATTACK_BUBBLE_CLASS}`)) bubble.remove();
    for (const portrait of allPortraits(document)) portrait.classList.remove(HIT_CLASS);
  }

  return { show, clear };
}
