// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { WEB_ORIGIN } from '../runtime/service-origins';
import { snapshot } from '../versus/match/session/match.fixture';
import {
  communityContentSelection,
  createCommunityContentSummary,
  mountCommunityMultiplayerActions,
} from './match-content';
import {
  type CommunityMatchContentLoaderDeps,
  createCommunityMatchContentLoader,
} from './match-content-loader';

const worldOf = (worldId: string, contentRevision = 1) => ({
  worldId,
  userId: 'cy',
  name: worldId,
  contentRevision,
  levels: [{ id: 1 }],
  cells: { 1: {} },
});
const campaign = { campaignId: 'c', name: { es: '<b>Islas</b>' }, worlds: [worldOf('a'), worldOf('b')] };
/**
 * Built by the code that the lobby uses too, so the loader is tested against a record of the real
 * shape.
 */
const selection = communityContentSelection('campaign', campaign);
/**
 * Adds the three fields that the selection lacks and that the loader compares with the published
 * worlds.
 */
const agreed = selection.worlds.map((world) => ({ ...world, userId: 'cy', revision: 1, levelCount: 1 }));
const challenge = snapshot({
  content: { ...selection, imageKey: '', worlds: agreed },
  world: { communityWorldId: 'b' },
});

const loaderWith = (fetch: CommunityMatchContentLoaderDeps['fetch']) =>
  createCommunityMatchContentLoader({
    ...{ fetch, apiUrl: '', localizedText: () => '' },
    ...{ startTimeout: setTimeout, cancelTimeout: clearTimeout },
  });

it('loads the chosen world only while the content is unchanged, and remembers only a success', async () => {
  let worlds = campaign.worlds;
  // The default of true makes the fetch fail as well when the loader leaves the option out.
  const { load } = loaderWith(async (_, { authInteractive = true }) => {
    if (authInteractive) throw new Error('The sign-in covers the match');
    return Response.json({ ok: true, campaign: { ...campaign, worlds } });
  });
  // The loop assigns the outer variable, which the fetch reads at each call. First the agreed
  // worlds come swapped, then b comes with revision 2 where 1 was agreed.
  for (worlds of [
    [worldOf('b'), worldOf('a')],
    [worldOf('a'), worldOf('b', 2)],
  ]) {
    // Both rounds use the same challenge and so the same key: a failure that was kept would also
    // spoil the successful load below.
    await expect(load(challenge)).rejects.toThrow('Cooperative content changed or is unavailable');
  }
  worlds = campaign.worlds;
  const run = await load(challenge);
  expect(run.data).toEqual({ worlds: [{ ...worldOf('b'), isCommunity: true }], cells: { 'b:1': {} } });
  // The very same object, since the second load gets the kept promise.
  expect(await load(challenge)).toBe(run);
});

it('asks again for what a busy, unreachable or silent service held back, but not for what is gone', async () => {
  // Has to come before loaderWith, which picks up the global setTimeout and clearTimeout at its
  // call.
  vi.useFakeTimers();
  // The first load uses up four answers. The third never settles, so only the time limit gets past
  // it. The 404 is for the second load, and nothing is left after it for a retry.
  const answers: (() => Promise<Response>)[] = [
    async () => new Response('', { status: 503 }),
    async () => Promise.reject(new TypeError('Failed to fetch')),
    () => new Promise<never>(() => {}),
    async () => Response.json({ ok: true, campaign }),
    async () => new Response('', { status: 404 }),
  ];
  const { load } = loaderWith(() => answers.shift()!());
  const run = load(challenge);
  await vi.runAllTimersAsync();
  expect((await run).data?.worlds).toHaveLength(1);
  // Another id makes another key; with the old one the kept run would be returned without a
  // request.
  await expect(load({ ...challenge, id: 'next' })).rejects.toThrow('unavailable');
  vi.useRealTimers();
});

it('sums content up as text, with its map', () => {
  // The tags show up as text, so the name wasn't parsed as HTML. It is Spanish although English is
  // the default, because the campaign has no other name.
  expect(createCommunityContentSummary(document, selection).textContent).toBe(
    '<b>Islas</b>2 worlds · 2 levels',
  );
  // Without a mapKey the path is built from the world's id, and mapTs ends up as the t parameter.
  const world = communityContentSelection('world', { ...worldOf('a'), mapCustom: true, mapTs: 7 });
  const picture = createCommunityContentSummary(document, world).querySelector('img');
  expect(picture?.src).toBe(`${WEB_ORIGIN}/assets/levels/community/maps/a.png?t=7`);
});

it("regroups a detail page's actions", () => {
  const container = document.createElement('div');
  container.innerHTML =
    '<div class="online-detail-actions"><i>a</i><b class="online-detail-play">p</b><i>z</i></div>';
  mountCommunityMultiplayerActions({ document, container, translate: () => '+', openCooperative() {} });
  // Each "+" is the translated label of a match button, next to the play button's "p". The other
  // two actions keep their order in the second group.
  expect([...container.firstElementChild!.children].map((group) => group.textContent)).toEqual(['p++', 'az']);
});
