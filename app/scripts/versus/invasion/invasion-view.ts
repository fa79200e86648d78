import type { GamePorts } from '../../app/ports/game-ports';
import { avatarInitials } from '../../rankings/hall-of-fame/ranking-avatars';
import {
  type Invader,
  type InvasionSession,
  type VersusInvasionRuntimeState,
  versusInvasionRemainingMs,
  versusInvasionUsesWarningGlow,
} from './invasion-session';

export type InvasionDirection = 'outbound' | 'inbound';

export interface InvaderCard {
  name?: string | null;
  avatar?: string | null;
  picture?: string | null;
}

export interface InvasionViewDeps
  extends Pick<GamePorts, 'document' | 'startTimeout' | 'cancelTimeout' | 'stagePointFromWorld' | 't'> {
  state: Pick<VersusInvasionRuntimeState, InvasionDirection>;
  wallTime(): number;
  playerCard(playerId: string): InvaderCard | null | undefined;
  stage(): HTMLElement | null;
}

type BadgeBearer = Pick<Invader, 'obj' | 'bubble'>;

/** What the page shows of an invasion outside the scene: the glow, the counters, the attacker's badge. */
export interface InvasionView {
  /** Runs in every frame of a match, so it writes only what has changed. */
  sync(now?: number): void;
  animateClose(direction: InvasionDirection): void;
  createBubble(invader: BadgeBearer, attackerId: string): void;
  positionBubble(invader: BadgeBearer): void;
  removeBubble(invader: BadgeBearer): void;
  clear(): void;
}

const CLOSING_MS = 420;
const BUBBLE_RISE = 0.48;
const COUNTER = 'versus-invasion-counter';
const BUBBLE = 'versus-invasion-avatar-bubble';
const COUNTER_FRAMES = '#game-frame, .versus-opponent-frame';
const CLOSING_CLASSES = [
  'versus-invasion-closing',
  'versus-invasion-closing-outbound',
  'versus-invasion-closing-inbound',
];
const STATE_CLASSES = [
  'versus-invasion-outbound',
  'versus-invasion-inbound',
  'versus-invasion-warning',
  'versus-invasion-view-locked',
  'versus-invasion-remote-control',
] as const;

export function createVersusInvasionView(deps: InvasionViewDeps): InvasionView {
  const { document, state } = deps;
  let closingTimer: number | null = null;
  let countersMounted = false;

  function mark(name: (typeof STATE_CLASSES)[number], present: boolean): void {
    document.body.classList.toggle(name, present);
  }

  function removeAll(className: string): void {
    for (const element of document.querySelectorAll(`.${className}`)) element.remove();
  }

  /** The attacker stays with the rival on whose board the piece falls. */
  function lockRivalSwitch(locked: boolean): void {
    const panel = document.querySelector('.versus-opponent-stats');
    if (!panel) return;
    panel.classList.toggle('is-invasion-view-locked', locked);
    const disabled = locked || !panel.classList.contains('has-multiple-targets');
    for (const button of panel.querySelectorAll<HTMLButtonElement>('.versus-opponent-switch')) {
      if (button.disabled !== disabled) button.disabled = disabled;
      if (button.getAttribute('aria-disabled') !== String(disabled)) {
        button.setAttribute('aria-disabled', String(disabled));
      }
    }
  }

  function counterIn(frame: Element): Element {
    const mounted = [...frame.children].find((child) => child.classList.contains(COUNTER));
    if (mounted) return mounted;
    const counter = document.createElement('span');
    counter.className = COUNTER;
    counter.setAttribute('role', 'status');
    return frame.appendChild(counter);
  }

  function showCounters(session: InvasionSession, now: number, warning: boolean): void {
    const label = deps.t(
      session === state.outbound ? 'versus.invasionCounterOut' : 'versus.invasionCounterIn',
    );
    const seconds = Math.ceil(versusInvasionRemainingMs(session, now) / 1000);
    const text = `${label} ${session.piecesUsed}/${session.maxPieces} · ${seconds}s`;
    for (const frame of document.querySelectorAll(COUNTER_FRAMES)) {
      const counter = counterIn(frame);
      if (counter.textContent !== text) counter.textContent = text;
      counter.classList.toggle('is-warning', warning);
    }
  }

  function sync(now = deps.wallTime()): void {
    const { outbound, inbound } = state;
    const shown = outbound?.portalOpen ? outbound : inbound?.portalOpen ? inbound : null;
    const warning = versusInvasionUsesWarningGlow(shown, now);
    mark('versus-invasion-outbound', Boolean(outbound?.portalOpen));
    mark('versus-invasion-inbound', Boolean(inbound?.portalOpen));
    mark('versus-invasion-warning', warning);
    mark('versus-invasion-view-locked', outbound !== null);
    mark('versus-invasion-remote-control', Boolean(outbound?.portalOpen || outbound?.activePieceId));
    lockRivalSwitch(outbound !== null);
    if (shown) showCounters(shown, now, warning);
    else if (countersMounted) removeAll(COUNTER);
    countersMounted = shown !== null;
  }

  function endClosing(): void {
    if (closingTimer !== null) deps.cancelTimeout(closingTimer);
    closingTimer = null;
    document.body.classList.remove(...CLOSING_CLASSES);
  }

  function positionBubble({ bubble, obj }: BadgeBearer): void {
    if (!bubble) return;
    const { x, y } = deps.stagePointFromWorld(obj.position.x, obj.position.y + BUBBLE_RISE);
    bubble.style.left = `${x}px`;
    bubble.style.top = `${y}px`;
  }

  return {
    sync,
    positionBubble,

    animateClose(direction) {
      endClosing();
      document.body.classList.add('versus-invasion-closing', `versus-invasion-closing-${direction}`);
      closingTimer = deps.startTimeout(() => {
        endClosing();
        sync();
      }, CLOSING_MS);
    },

    createBubble(invader, attackerId) {
      const card = deps.playerCard(attackerId);
      const portrait = card?.avatar || card?.picture;
      const bubble = document.createElement('span');
      bubble.className = BUBBLE;
      bubble.setAttribute('aria-label', card?.name || 'Invader');
      if (portrait) {
        const image = document.createElement('img');
        image.referrerPolicy = 'no-referrer';
        image.alt = '';
        image.src = portrait;
        bubble.appendChild(image);
      } else bubble.textContent = avatarInitials(card?.name);
      deps.stage()?.appendChild(bubble);
      invader.bubble = bubble;
      positionBubble(invader);
    },

    removeBubble(invader) {
      invader.bubble?.remove();
      invader.bubble = null;
    },

    clear() {
      endClosing();
      countersMounted = false;
      document.body.classList.remove(...STATE_CLASSES);
      lockRivalSwitch(false);
      removeAll(COUNTER);
      removeAll(BUBBLE);
    },
  };
}
