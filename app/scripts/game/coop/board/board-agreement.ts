import { type CoopPacket, type CoopSend, countField } from '../wire/packets';

export interface CoopBoardAgreementDeps {
  isHost(): boolean;
  level(): number;
  /** Nothing falls, links or changes, and the level is still being played. */
  isResting(): boolean;
  /** An earthquake is at work on this board, of which the partner hears nothing. */
  isQuaking(): boolean;
  describeBoard(): object[];
  adoptBoard(cells: readonly unknown[]): void;
  send: CoopSend;
}

/**
 * Landings and waves cross on the wire, and curses, portals, ice and quakes never travel at all: the two copies of
 * the board can part. So whoever changed it last describes it once it rests, and the other takes that over, provided
 * both have heard of the same changes. Where two changes crossed, the host's board holds.
 */
export interface CoopBoardAgreement {
  /** Sends as `deps.send` does, and numbers what changes the board. */
  send: CoopSend;
  /** For every packet of the partner's. True when it described a board, and was nothing else. */
  hear(packet: CoopPacket): boolean;
  /** Once a frame. */
  update(): void;
  reset(): void;
}

const CHANGING_KINDS: ReadonlySet<string> = new Set(['coop_land', 'coop_match_wave']);
/** A board that rests is looked over only so often. */
const LOOK_EVERY_FRAMES = 4;

export function createCoopBoardAgreement(deps: CoopBoardAgreementDeps): CoopBoardAgreement {
  let ownChanges = 0;
  let heardChanges = 0;
  /** The last change was made here, after all that the partner has told. */
  let leads = false;
  /** The board at its last rest; null once a change has been told since, by either. */
  let rested: string | null = null;
  let offer: CoopPacket | null = null;
  /** Since the last rest. Whatever the partner has told meanwhile, this board has changed after it. */
  let hasQuaked = false;
  let restingFrames = 0;

  function noteOwnChange(): number {
    leads = true;
    rested = null;
    return ++ownChanges;
  }

  function takeOffer(): void {
    if (!offer || offer.level !== deps.level()) return;
    const { board, change, heard } = offer;
    offer = null;
    if (leads || change !== heardChanges || heard !== ownChanges || !Array.isArray(board)) return;
    deps.adoptBoard(board);
    rested = JSON.stringify(deps.describeBoard());
  }

  function lookOver(): void {
    if (hasQuaked) noteOwnChange();
    hasQuaked = false;
    const board = deps.describeBoard();
    const looks = JSON.stringify(board);
    if (looks === rested) return;
    // It has changed without a word: by a curse, a push or an item.
    if (rested !== null) noteOwnChange();
    rested = looks;
    if (!leads && !deps.isHost()) return;
    deps.send('coop_match_wave', {
      cells: [],
      board,
      level: deps.level(),
      change: ownChanges,
      heard: heardChanges,
    });
  }

  return {
    send: (kind, payload) =>
      deps.send(kind, CHANGING_KINDS.has(kind) ? { ...payload, change: noteOwnChange() } : payload),
    hear(packet) {
      const change = countField(packet.change);
      if (change > heardChanges) {
        heardChanges = change;
        leads = false;
        rested = null;
        restingFrames = 0;
      }
      if (packet.kind !== 'coop_match_wave' || !packet.board) return false;
      offer = packet;
      return true;
    },
    update() {
      hasQuaked ||= deps.isQuaking();
      restingFrames = deps.isResting() ? restingFrames + 1 : 0;
      if (restingFrames < 2 || (!offer && restingFrames % LOOK_EVERY_FRAMES !== 2)) return;
      lookOver();
      takeOffer();
    },
    reset() {
      ownChanges = 0;
      heardChanges = 0;
      leads = false;
      rested = null;
      offer = null;
      hasQuaked = false;
    },
  };
}
