import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import type { CoopPacket } from '../../app/scripts/game/coop/wire/packets';
import type { RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';
import { quiet } from './quiet';
import type { createTrialClock } from './trial-clock';

export const PAIR_IDS = ['host', 'guest'];

/** One game of a trial, in a window of its own. */
export interface TrialSeat {
  game: GamePorts;
  window: RuntimeWindow;
  seedChance(seed: number): void;
  clock: ReturnType<typeof createTrialClock>;
}

/** The same page once more, in a frame. */
export async function openPartner(): Promise<TrialSeat> {
  const frame = document.createElement('iframe');
  frame.src = location.href;
  await new Promise((resolve) => {
    frame.onload = resolve;
    document.body.append(frame);
  });
  return frame.contentWindow!.trialSeat;
}

export interface TrialWire {
  /** Hands over the packets that are due. */
  deliver(): void;
  /** Whether nothing is under way that could change a board. */
  isQuiet(): boolean;
}

/** Lays a wire between two games, in place of the service. It keeps the order, as the match's stream does. */
export function joinSeats(seats: TrialSeat[], now: () => number, delayMs: () => number): TrialWire {
  const wire: { due: number; from: number; packet: CoopPacket }[] = [];
  for (const [from, { game, window }] of seats.entries()) {
    const sendAttackTo = (_to: string, packet: object) => {
      const due = Math.max(wire.at(-1)?.due ?? 0, now() + delayMs());
      return wire.push({ due, from, packet: JSON.parse(JSON.stringify(packet)) }) > 0;
    };
    game._identity.googleUser = { sub: PAIR_IDS[from] } as typeof game._identity.googleUser;
    window.QuorravelVersusLobby = {
      stream: quiet({ sendAttackTo }),
      challenges: quiet({ serverNow: now, match: quiet({}) }),
    };
  }
  return {
    deliver() {
      while (wire[0]?.due <= now()) {
        const { from, packet } = wire.shift()!;
        seats[1 - from].game._receiveCoopPacket(packet, { from: PAIR_IDS[from] });
      }
    },
    isQuiet: () => wire.every(({ packet }) => packet.kind === 'coop_piece_state'),
  };
}
