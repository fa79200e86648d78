import { afterAll, beforeAll, expect, test } from 'vitest';
import { servePage } from './serve.mjs';

let server: Awaited<ReturnType<typeof servePage>>;
beforeAll(async () => {
  server = await servePage('dist');
});
afterAll(() => server.close());

test('a recording is made when the game first asks for it', async () => {
  const answer = await fetch(`${server.address}assets/levels/campaign/hurry_up.mp3?v=1`);
  expect(answer.status).toBe(200);
  expect(Buffer.from(await answer.arrayBuffer()).toString('latin1', 0, 4)).toBe('RIFF');
});

test.each(['assets/levels/campaign/none.mp3', 'assets/..%2f..%2fpackage.json'])(
  '%s is not there',
  async (path) => {
    expect((await fetch(server.address + path)).status).toBe(404);
  },
);
