/*
 * Wraps a bot runner and holds back its "ready" packet until the runner's status has left
 * 'starting'. Other packets pass straight through, so they can overtake a held "ready". Closing
 * the runner or ending the tour silences both paths.
 */
import { type BotPacket, isRunnerPacket } from '../../versus/bots/runner-packets';
import type { CreateBotRunner } from '../../versus/bots/runtime/bot-runtime-host';
import type { BotRunner } from '../../versus/bots/runtime/memory-runner';
import type { TourContext } from '../trailer-types';

const BOOT_LOOK_MS = 25;

/** A bot that says "ready" only when its game has booted: the film must not show a rival who is still loading. */
export function createTrailerBotRunner(
  createRunner: CreateBotRunner,
  id: string,
  emit: (packet: unknown) => void,
  { wait, isCurrent }: Pick<TourContext, 'wait' | 'isCurrent'>,
): BotRunner | null {
  // Still null while createRunner runs; a packet sent during that call therefore reads the state
  // as 'starting' and waits.
  let runner: BotRunner | null = null;
  let closed = false;
  const isHeard = () => !closed && isCurrent();
  const state = () => runner?.status().state ?? 'starting';

  async function emitOnceBooted(packet: unknown): Promise<void> {
    while (isHeard() && state() === 'starting') await wait(BOOT_LOOK_MS);
    // The loop also ends on failure or closing, so both conditions are asked again before the
    // packet goes out.
    if (isHeard() && state() === 'ready') emit(packet);
  }

  const made = createRunner(id, (packet) => {
    if (isRunnerPacket<BotPacket>(packet) && packet.type === 'ready') void emitOnceBooted(packet);
    else if (isHeard()) emit(packet);
  });
  if (!made) return null;
  runner = made;

  return {
    ...made,
    close() {
      // Raised before the inner close, so that packets sent while closing are dropped too.
      closed = true;
      made.close();
    },
  };
}
