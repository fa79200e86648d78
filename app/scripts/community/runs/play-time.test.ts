/*
 * Drives the play-time counter with hand-set frame times and checks what it stores and sends. The
 * interval never fires and no page events are dispatched, so saves come from frames, a change of
 * player or direct calls. Handing one bench's store to another stands for a restart or a second
 * window.
 */
import { expect, test } from 'vitest';
import { createPassingStore } from '../../runtime/page-store';
import { createCommunityPlayTime } from './play-time';
import type { PlayTimeChunk } from './play-time-ledger';

const KEY = 'qv_community_play_time_v1';

/**
 * The callbacks read `game` at each call, so a test can switch player, pause or go offline midway
 * by changing its fields.
 */
function bench(storage = createPassingStore()) {
  const game = { owner: 'ana', active: true, canSync: false, accepts: true, worldId: 'w', campaignId: '' };
  const sent: PlayTimeChunk[] = [];
  const time = createCommunityPlayTime({
    storage,
    window: new EventTarget(),
    document: new EventTarget(),
    startInterval: () => 0,
    cancelInterval() {},
    getOwner: () => game.owner,
    getContext: () => game,
    isActive: () => game.active,
    canSync: () => game.canSync,
    async sendUpdate(_owner, chunk) {
      // Recorded before the refusal, so `sent` also holds chunks that were never confirmed.
      sent.push(chunk);
      if (!game.accepts) throw new Error('offline');
      return { ok: true };
    },
  });
  const frames = (...times: number[]) => times.map(time.accumulate);
  return {
    game,
    sent,
    time,
    storage,
    frames,
    stored: (key: string) => JSON.parse(storage.getItem(key) ?? ''),
  };
}

test('counts a second at most for a frame, nothing for a pause, and a campaign with its world', () => {
  const { game, time, frames, stored } = bench();
  game.campaignId = 'community-campaign:c';
  // Adds 1.5 s: the first frame only starts the stretch, the 3 s gap is cut to 1, and the last
  // adds 0.5. After the pause, 9000 starts afresh and 10,000 adds 1, making 2.5.
  frames(1000, 4000, 4500);
  game.active = false;
  frames(5000);
  game.active = true;
  frames(9000, 10_000);
  game.owner = 'ben';
  // Asking for Ben's total is what saves Ana's time, since the change of player is noticed on the
  // next call.
  expect(time.totalSeconds('w')).toBe(0);
  expect(stored(`${KEY}:ana`)).toEqual({ w: 2.5, 'community-campaign:c': 2.5 });
  // Only whole seconds enter the draft; the remaining half stays in memory.
  expect(stored(`${KEY}:ana:sync`)).toEqual({ drafts: { '["w","community-campaign:c"]': 2 }, pending: null });
});

test('drains in chunks, and repeats an unconfirmed one unchanged after a restart', async () => {
  const first = bench();
  first.storage.setItem(`${KEY}:ana:sync`, JSON.stringify({ drafts: { broken: 5, '["w",""]': 750 } }));
  Object.assign(first.game, { canSync: true, accepts: false });
  // Loads the ledger; `flush` alone would find none and send nothing.
  first.time.totalSeconds('w');
  // The second call joins the send under way, so one chunk goes out.
  await Promise.all([first.time.flush(), first.time.flush()]);
  expect(first.sent).toHaveLength(1);

  const { game, time, sent } = bench(first.storage);
  game.canSync = true;
  time.totalSeconds('w');
  await time.flush();
  expect(sent[0]).toEqual(first.sent[0]);
  // The 750 s become the repeated 300, then 300 and 150. The draft named `broken` is no route and
  // is skipped.
  expect(sent.map((chunk) => chunk.playTimeSeconds)).toEqual([300, 300, 150]);
  expect(new Set(sent.map((chunk) => chunk.operationId)).size).toBe(3);
});

test("a guest's time is kept unsent, and an idle window leaves it alone", async () => {
  const playing = bench();
  const idle = bench(playing.storage);
  for (const { game } of [playing, idle]) Object.assign(game, { owner: '', canSync: true });
  // Loads its figures before the other window plays, so writing them later would wipe out the 5 s.
  idle.time.totalSeconds('w');
  // Five gaps of a second reach the threshold that saves without being asked.
  playing.frames(1000, 2000, 3000, 4000, 5000, 6000);
  idle.time.save();
  await playing.time.flush();
  expect([playing.stored(`${KEY}:guest`), playing.sent]).toEqual([{ w: 5 }, []]);
});
