import type { SceneObject } from '../../../game/board/types';
import type { ExchangeRole } from '../exchange-types';
import type { VersusBoardExchangeBoard } from './board-exchange-board';
import type { BoardExchangeSnapshot } from './board-exchange-model';

export const EXIT_MS = 650;
export const ENTRY_MS = 820;
export const TILT = Math.PI / 18;
/** How much further than its width a board flies, in cells. */
const CLEARANCE = 5;

interface FlownObject {
  object: SceneObject;
  homeX: number;
  homeRotation: number;
}

export interface BoardExchangeState {
  role: ExchangeRole;
  attackId: string;
  outgoing: BoardExchangeSnapshot;
  /** Null while the sender waits for the reply. */
  incoming: BoardExchangeSnapshot | null;
  resumeRunning: boolean;
  /** The side to which this board leaves, and from which the other enters. */
  direction: 1 | -1;
  phase: 'waiting' | 'exit' | 'entry';
  elapsedMs: number;
  /** The old width over the new one. */
  resizeRatio: number;
  objects: FlownObject[];
}

export interface VersusBoardExchangeSessionDeps extends VersusBoardExchangeBoard {
  canStart(): boolean;
  /** Answers whether the game was running. */
  freeze(): boolean;
  resume(): void;
  applyPosTilt(object: SceneObject): void;
  beginResize(oldCols: number, newCols: number): void;
  updateResize(progress: number, ratio: number): void;
  endResize(): void;
  onComplete(): void;
}

export interface VersusBoardExchangeSession {
  /** The exchange under way, or null. */
  state(): Readonly<BoardExchangeState> | null;
  /** Freezes play and answers the player's own board; null when no exchange can start. */
  startSender(attackId: string): BoardExchangeSnapshot | null;
  /** The same for the victim, whose board leaves at once. */
  startReceiver(attackId: string, board: unknown): BoardExchangeSnapshot | null;
  /** Hands over the rival's board. False when nobody waits for it. */
  completeSender(attackId: string, board: unknown): boolean;
  cancelSender(attackId: string): boolean;
  /** Once per frame. True while the boards fly. */
  update(deltaSeconds: number): boolean;
  clear(options?: { resume?: boolean }): void;
}

const withHomes = (objects: SceneObject[]): FlownObject[] =>
  objects.map((object) => ({ object, homeX: object.position.x, homeRotation: object.rotation.z }));

export function createVersusBoardExchangeSession(
  api: VersusBoardExchangeSessionDeps,
): VersusBoardExchangeSession {
  let active: BoardExchangeState | null = null;

  const senderOf = (attackId: string) =>
    active?.role === 'sender' && active.attackId === attackId ? active : null;

  function begin(role: ExchangeRole, attackId: string, incoming: BoardExchangeSnapshot | null) {
    if (active || !api.canStart()) return null;
    const outgoing = api.capture();
    if (!outgoing) return null;
    active = {
      role,
      attackId,
      outgoing,
      incoming,
      resumeRunning: api.freeze(),
      direction: role === 'sender' ? 1 : -1,
      phase: incoming ? 'exit' : 'waiting',
      elapsedMs: 0,
      resizeRatio: 1,
      objects: withHomes(api.objects()),
    };
    return outgoing;
  }

  /** `away` is a share of the whole flight, `lean` of the whole tilt. */
  function displace(
    { objects, direction, outgoing, incoming }: BoardExchangeState,
    away = 0,
    lean = 0,
  ): void {
    const distance = Math.max(outgoing.cols, incoming?.cols ?? 0) + CLEARANCE;
    for (const { object, homeX, homeRotation } of objects) {
      if (!object.parent) continue;
      object.position.x = homeX + direction * distance * away;
      object.rotation.z = homeRotation + direction * TILT * lean;
      api.applyPosTilt(object);
    }
  }

  function clear({ resume = false } = {}): void {
    const ended = active;
    if (!ended) return;
    displace(ended);
    api.endResize();
    active = null;
    if (resume && ended.resumeRunning) api.resume();
  }

  function swapBoards(state: BoardExchangeState, incoming: BoardExchangeSnapshot): void {
    state.resizeRatio = state.outgoing.cols / incoming.cols;
    api.beginResize(state.outgoing.cols, incoming.cols);
    state.objects = withHomes(api.replace(incoming));
    api.updateResize(0, state.resizeRatio);
    state.phase = 'entry';
    state.elapsedMs = 0;
    displace(state, 1, 1);
  }

  function flyOut(state: BoardExchangeState, incoming: BoardExchangeSnapshot): void {
    const progress = state.elapsedMs / EXIT_MS;
    displace(state, progress ** 3, -progress);
    if (progress === 1) swapBoards(state, incoming);
  }

  function flyIn(state: BoardExchangeState): void {
    const left = (1 - state.elapsedMs / ENTRY_MS) ** 3;
    api.updateResize(1 - left, state.resizeRatio);
    displace(state, left, left);
    if (state.elapsedMs < ENTRY_MS) return;
    clear({ resume: true });
    api.onComplete();
  }

  return Object.freeze<VersusBoardExchangeSession>({
    state: () => active,
    clear,
    startSender: (attackId) => begin('sender', attackId, null),

    startReceiver(attackId, board) {
      const incoming = api.normalize(board);
      return incoming && begin('receiver', attackId, incoming);
    },

    completeSender(attackId, board) {
      const state = senderOf(attackId);
      const incoming = api.normalize(board);
      if (state?.phase !== 'waiting' || !incoming) return false;
      state.incoming = incoming;
      state.phase = 'exit';
      return true;
    },

    cancelSender(attackId) {
      if (!senderOf(attackId)) return false;
      clear({ resume: true });
      return true;
    },

    update(deltaSeconds) {
      if (!active?.incoming) return false;
      const leaving = active.phase === 'exit';
      const stepMs = Math.max(0, deltaSeconds || 0) * 1000;
      active.elapsedMs = Math.min(leaving ? EXIT_MS : ENTRY_MS, active.elapsedMs + stepMs);
      if (leaving) flyOut(active, active.incoming);
      else flyIn(active);
      return true;
    },
  });
}
