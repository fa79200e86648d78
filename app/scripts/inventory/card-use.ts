import type { CardDefinition } from '../game/cards/types';
import type { OutgoingAttack } from '../versus/stream/stream-types';
import type { GameplayItems } from './gameplay-items';
import type { ItemAwardOptions } from './item-award';
import type { CardItem, InventoryItem } from './types';

/** An attack on its way to a rival. */
export type AttackPayload = OutgoingAttack & Record<string, unknown>;

/** The part of the versus stream that carries a card's attack. */
export interface CardAttackStream {
  /** The selected rival's id. */
  selected(): string | null | undefined;
  /** To the selected rival. True when it was accepted. */
  sendAttack(payload: AttackPayload): unknown;
  sendAttackTo?(targetId: string, payload: AttackPayload): unknown;
}

export interface CardFlight {
  finished: PromiseLike<unknown>;
  cancel(): void;
}

/** What a card needs to reach a rival. */
export interface CardUseOptions {
  /** Absent outside the lobby. */
  stream(): CardAttackStream | null | undefined;
  /** Shows the card on its way to the rival's portrait; null when there is nothing to show. */
  launchFlight(
    source: Element,
    targetId: string,
    options: { item: InventoryItem; totalCount: number },
  ): CardFlight | null;
  /** Closes the books on an attack that the rival could have mirrored. */
  settleMirroredAttack(kind: unknown, attackId: unknown): void;
  isVersusRunning(): boolean;
  /** The card flew, and the rival could not be reached. */
  onDenied(item: InventoryItem): void;
}

export interface InventoryCardUseDeps
  extends CardUseOptions,
    Pick<GameplayItems, 'cardDefinition' | 'stackKey'> {
  visibleItems(): readonly InventoryItem[];
  queuedItems(): readonly InventoryItem[];
  restoreItem(item: InventoryItem, options: ItemAwardOptions): unknown;
}

/** A card that was just used on a rival. */
export interface CardUseContext {
  item: CardItem;
  /** The slot's picture, which flies. */
  sourceEl: Element;
  targetId: string;
  /** How many of its stack there are, itself included. */
  totalCount: number;
}

type Send = (payload: AttackPayload) => unknown;

export interface InventoryCardUseSession {
  /** True when the card did something. Taking it from its slot is the caller's part. */
  useCard(item: CardItem, options: { sourceEl: Element | null; totalCount?: number }): boolean;
  /** How many items of this stack the slots and the queue hold. */
  totalStackCount(item: InventoryItem): number;
  /** Holds an attack back until its card has reached the rival. True when it will be sent. */
  queueAttack(context: CardUseContext, payload: AttackPayload, send: Send, stream: CardAttackStream): boolean;
  /** Stops the card in flight; its attack is never sent, and the card stays spent. */
  cancelLaunch(): boolean;
  isLaunching(): boolean;
}

interface Launch {
  flight: CardFlight;
  cancelled: boolean;
}

export function createInventoryCardUseSession(deps: InventoryCardUseDeps): InventoryCardUseSession {
  let activeLaunch: Launch | null = null;

  function totalStackCount(item: InventoryItem): number {
    const key = deps.stackKey(item);
    const isSame = (other: InventoryItem) => deps.stackKey(other) === key;
    return deps.visibleItems().filter(isSame).length + deps.queuedItems().filter(isSame).length;
  }

  function sendToTarget(
    targetId: string,
    payload: AttackPayload,
    send: Send,
    stream: CardAttackStream,
  ): boolean {
    if (stream.sendAttackTo) return Boolean(stream.sendAttackTo(targetId, payload));
    return stream.selected() === targetId && Boolean(send(payload));
  }

  function giveBack(item: CardItem, payload: AttackPayload): void {
    deps.settleMirroredAttack(payload.kind, payload.id);
    if (deps.isVersusRunning()) deps.restoreItem(item, { silent: true });
    deps.onDenied(item);
  }

  function queueAttack(
    { item, sourceEl, targetId, totalCount }: CardUseContext,
    payload: AttackPayload,
    send: Send,
    stream: CardAttackStream,
  ): boolean {
    if (activeLaunch || !targetId) return false;
    const flight = deps.launchFlight(sourceEl, targetId, { item, totalCount });
    if (!flight) return Boolean(send(payload));

    const launch: Launch = { flight, cancelled: false };
    activeLaunch = launch;
    const arrive = () => {
      if (launch.cancelled || activeLaunch !== launch) return;
      activeLaunch = null;
      if (!sendToTarget(targetId, payload, send, stream)) giveBack(item, payload);
    };
    flight.finished.then(arrive, arrive);
    return true;
  }

  function runEffect(card: CardDefinition, item: CardItem): boolean {
    try {
      return card.effect?.({ ...card, ...item.payload } as never) !== false;
    } catch (error) {
      console.error('Inventory card use failed', item.cardId, error);
      return false;
    }
  }

  return {
    useCard(item, { sourceEl, totalCount = totalStackCount(item) }) {
      const card = deps.cardDefinition(item);
      if (!card?.consumable || !card.effect) return false;

      const stream = card.attackKind ? deps.stream() : null;
      const targetId = stream?.selected();
      const canFly = !card.skipAttackFlight && sourceEl && targetId && stream?.sendAttack;
      if (!canFly) return runEffect(card, item);

      // The effect sends as always; the card's flight comes in between.
      const { sendAttack } = stream;
      const send: Send = (payload) => sendAttack.call(stream, payload);
      const context = { item, sourceEl, targetId, totalCount: Math.max(1, totalCount) };
      stream.sendAttack = (payload) => queueAttack(context, payload, send, stream);
      try {
        return runEffect(card, item);
      } finally {
        stream.sendAttack = sendAttack;
      }
    },
    totalStackCount,
    queueAttack,
    cancelLaunch() {
      const launch = activeLaunch;
      if (!launch) return false;
      activeLaunch = null;
      launch.cancelled = true;
      launch.flight.cancel();
      return true;
    },
    isLaunching: () => activeLaunch !== null,
  };
}
