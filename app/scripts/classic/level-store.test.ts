/*
 * Runs the level store against a fake service and a fake sign-in fetch, without any network.
 * Loading is tested for the choice between the published and the shipped campaign, and saving for
 * its conflicts, its refusals and its repeated tries. The two campaigns differ in speed, which
 * gives them different signatures.
 */
import { expect, test, vi } from 'vitest';
import { smallClassicCampaign } from '../rules/classic/campaign.fixture';
import {
  classicCampaignSignature,
  encodeClassicLevels,
  unifyClassicBoards,
} from '../rules/classic/campaign-file';
import { createClassicLevelStore } from './level-store';

const SHIPPED = unifyClassicBoards(smallClassicCampaign({ speed: 10 }));
const PUBLISHED = unifyClassicBoards(smallClassicCampaign({ speed: 90 }));
const FOUND = { ok: true, found: true, revision: 4, data: PUBLISHED };

function storeWith(answer: object, saved = Response.json({ ok: true, revision: 5 })) {
  const put = vi.fn(async (_: string, __: { authInteractive?: boolean }) => saved);
  // The shipped file is told by its ending; any other address gets the service's answer.
  const fetch = async (address: unknown) =>
    String(address).endsWith('.dat') ? new Response(encodeClassicLevels(SHIPPED)) : Response.json(answer);
  const window = { fetch, setTimeout, clearTimeout, location: { hostname: 'game.example' } };
  return { put, ...createClassicLevelStore({ window, fetchAuthenticated: put }) };
}

// A null revision means the answer was unusable, while 0 means that nothing is published yet.
test.each([
  ['a published campaign', FOUND, PUBLISHED, 4],
  ['nothing published', { ok: true, found: false, revision: 0 }, SHIPPED, 0],
  ['a revision of nothing', { ok: true, found: false, revision: 3 }, SHIPPED, null],
  ['a damaged campaign', { ...FOUND, data: {} }, SHIPPED, null],
])('loads with %s', async (_, answer, data, revision) => {
  expect(await storeWith(answer).load()).toEqual({ data, revision });
});

test('an edit that began offline replaces only the campaign that it began from', async () => {
  const { save, put } = storeWith(FOUND);
  // Without a revision the store loads the campaign first. The service holds the published one, so
  // a baseline of the shipped one is a conflict, found before anything is sent.
  await expect(save(SHIPPED, null, classicCampaignSignature(SHIPPED))).rejects.toMatchObject({
    code: 'CONFLICT',
  });
  expect(put).not.toHaveBeenCalled();
  expect(await save(SHIPPED, null, classicCampaignSignature(PUBLISHED))).toBe(5);
});

test.each([
  [409, 'CONFLICT'],
  [200, 'SAVE_FAILED'],
])('status %i without a new revision is %s', async (status, code) => {
  // Revision 4 is not above the 4 that the edit started from, so even a status of 200 is no
  // success.
  const { save } = storeWith(FOUND, Response.json({ ok: true, revision: 4 }, { status }));
  await expect(save(SHIPPED, 4, '')).rejects.toMatchObject({ code });
});

test.each([
  ['run out', [401], [false, true]],
  ['run out, and been renewed by somebody else', [401, 403], [false, true, true]],
])('a save whose sign-in has %s asks for another', async (_, refusals, mayAsk) => {
  const { save, put } = storeWith(FOUND);
  // Once these refusals are used up, the mock falls back to its successful answer with revision 5.
  for (const status of refusals) put.mockResolvedValueOnce(Response.json({ ok: false }, { status }));
  expect(await save(SHIPPED, 4, '')).toBe(5);
  // The first try never asks for a sign-in; each one after a refusal may.
  expect(put.mock.calls.map(([, { authInteractive }]) => authInteractive)).toEqual(mayAsk);
});
