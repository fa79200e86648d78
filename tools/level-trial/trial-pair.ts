import type { GamePorts } from '../../app/scripts/app/ports/game-ports';
import type { CoopPacket } from '../../app/scripts/game/coop/wire/packets';
import type { RuntimeWindow } from '../../app/scripts/runtime/runtime-environment-types';
import { quiet } from './quiet';

export const PAIR_IDS = ['host', 'guest'];
const DELAY_MS = 60;

/** One game of a trial, in a window of its own. */
export interface TrialSeat {
  game: GamePorts;
  window: RuntimeWindow;
  seedChance(seed: number): void;
  frame(): void;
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

/** Lays a wire between two games, in place of the service. Answers what delivers the packets that are due. */
export function joinSeats(seats: TrialSeat[], now: () => number): () => void {
  const wire: { due: number; from: number; packet: CoopPacket }[] = [];
  for (const [from, { game, window }] of seats.entries()) {
    const sendAttackTo = (_to: string, packet: object) =>
      wire.push({ due: now() + DELAY_MS, from, packet: JSON.parse(JSON.stringify(packet)) }) > 0;
    game._identity.googleUser = { sub: PAIR_IDS[from] } as typeof game._identity.googleUser;
    window.QuorravelVersusLobby = { stream: quiet({ sendAttackTo }), challenges: quiet({ serverNow: now }) };
  }
  return () => {
    while (wire[0]?.due <= now()) {
      const { from, packet } = wire.shift()!;
      seats[1 - from].game._receiveCoopPacket(packet, { from: PAIR_IDS[from] });
    }
  };
}
