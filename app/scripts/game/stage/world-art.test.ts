/*
 * Tests how a world's frame, HUD pictures and background reach the page, how long the game waits
 * for them, and which campaign data a run uses. Nearly all cases build a fresh bench, which joins
 * the real views and controller to a fake page, fake pictures and a fake canvas. Pictures load or
 * fail only when a test calls their handlers, and time moves only when a test advances it, so each
 * order of events can be played out exactly.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import { createCommunityLevelAssetSession } from '../render/community-asset-packs';
import { createWorldAssetResolver, type WorldRef } from '../render/world-asset-resolver';
import { mountGameplayView } from './gameplay-stage-view';
import { createWorldHudView } from './hud/world-hud-view';
import { createStagePage } from './stage-page.fixture';
import { createWorldFrameView } from './world-frame-view';
import { createWorldRunContentState, type OnlineWorldRun } from './world-run-content';
import { createWorldUiController } from './world-ui-controller';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface PictureDouble {
  src: string;
  onload(): void;
  onerror(): void;
}

/**
 * Views and controller share one set of dependencies. Those that read `state` do so through
 * functions, so a test can change it after the bench is built.
 */
function bench() {
  const page = createStagePage(
    '<div class="missions-img-panel"><img id="missions-panel-img"></div>' +
      '<div id="versus-opponent"><img class="versus-opponent-stats-img"></div>',
  );
  mountGameplayView(page.document);
  // Taken before the method is replaced, since the replacement still needs it for every tag but
  // canvas.
  const createElement = page.document.createElement.bind(page.document);
  const cuts: unknown[][] = [];
  page.document.createElement = ((tag: string) =>
    tag === 'canvas'
      ? {
          // Notes the numbers of each cut and drops the picture itself.
          getContext: () => ({ drawImage: (_: unknown, ...cut: number[]) => void cuts.push(cut) }),
          // The address carries the number of cuts so far, which tells the slices apart: the first
          // one cut is "data:1".
          toDataURL: () => `data:${cuts.length}`,
        }
      : createElement(tag)) as typeof page.document.createElement;

  // In order of creation, so index 0 is the first picture asked for.
  const pictures: PictureDouble[] = [];
  const state = {
    online: null as OnlineWorldRun | null,
    editorWorld: null as WorldRef,
    bot: false,
    loads: () => Promise.resolve() as Promise<unknown>,
  };
  const loaded: string[] = [];
  const assets = createWorldAssetResolver({
    worldDefs: WORLD_DEFS,
    isDesktopRuntime: () => false,
    location: { protocol: 'https:', hostname: 'quorravel.example' },
  });
  const deps = {
    ...assets,
    document: page.document,
    PageImage: function PageImage(this: PictureDouble) {
      // Called with `new`, this keeps the very object whose handlers the view sets, ready for a
      // test to fire.
      pictures.push(this);
    } as never,
    cssAssetUrl: (address: string) => address,
    onResize() {},
    isBotRunner: () => state.bot,
    survivalAssetDir: 'assets/levels/survival',
    communityBaseAssetDir: 'assets/levels/community/base',
    // With no world for the rival, the frame view falls back to the local one.
    getOpponentWorldRef: () => null,
  };
  const frame = createWorldFrameView(deps);
  const hud = createWorldHudView(deps);
  const themes: WorldRef[] = [];
  const worldUi = createWorldUiController({
    ...deps,
    frame,
    hud,
    // Looked up at each call, so it reaches the fake clock. Number turns Node's timer object into
    // the numeric id.
    startTimeout: (run, delay) => Number(setTimeout(run, delay)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    // A hidden window: no frame ever comes.
    window: { requestAnimationFrame: () => 0 },
    applyWorldUiTheme: (world) => void themes.push(world),
    ensureStage() {},
    getOnlineWorld: () => state.online,
    getEditorPlayMode: () => Boolean(state.editorWorld),
    getEditorCurrentWorld: () => state.editorWorld,
    // Records the address at once, whatever becomes of the promise a test has chosen.
    preloadImage(address) {
      loaded.push(address);
      return state.loads();
    },
    texturesReady: Promise.resolve(),
    levelAssets: createCommunityLevelAssetSession(() => 0.5),
  });
  const element = page.find('#game-frame');
  return {
    ...page,
    state,
    pictures,
    cuts,
    loaded,
    themes,
    frame,
    hud,
    worldUi,
    element,
    slice: () => element.style.getPropertyValue('--game-frame-left-src'),
    biome: () => page.find('.biome-bg').style.backgroundImage,
    // Lets waiting promises finish without moving the clock on.
    settle: () => vi.advanceTimersByTimeAsync(0),
  };
}

describe("a world's frame", () => {
  it('is cut once, at its own size', async () => {
    const { frame, pictures, cuts, slice, settle, element, find } = bench();
    frame.apply('forest');
    // The frame is shown before its pictures exist.
    expect([element.style.display, slice()]).toEqual(['block', '']);
    pictures[0]!.onload();
    await settle();
    // Four numbers for the source and four for the target, with equal sizes, so nothing is scaled.
    // Neighbours overlap by 85: the left piece ends at 230 and the centre starts at 145; the
    // centre ends at 813 and the right starts at 728.
    expect(cuts).toEqual([
      [0, 0, 230, 1576, 0, 0, 230, 1576],
      [145, 0, 668, 1576, 0, 0, 668, 1576],
      [728, 0, 230, 1576, 0, 0, 230, 1576],
    ]);
    // The number stands for the same world, so the address is unchanged and no second picture is
    // asked for.
    frame.apply(1);
    expect(pictures).toHaveLength(1);
    expect(slice()).toBe('url("data:1")');
    expect(find('.game-frame-left').style.backgroundImage).toBe(slice());

    frame.release();
    expect([element.style.display, slice(), frame.cacheSize()]).toEqual(['none', '', 0]);
    expect(find('#game-canvas').style.getPropertyValue('--game-canvas-frame-offset')).toBe('');
  });

  it('is not painted by the world before', async () => {
    const { frame, pictures, slice, settle } = bench();
    frame.apply('forest');
    frame.apply('ice');
    pictures[1]!.onload();
    await settle();
    const ice = slice();
    // The older picture arrives last. By then the frame carries the address of ice, and the late
    // slices are dropped.
    pictures[0]!.onload();
    await settle();
    expect(slice()).toBe(ice);
  });

  it('is tried again after a failure, and forgotten when two others came', async () => {
    const { frame, pictures, settle, element } = bench();
    const shown = frame.ready('forest');
    pictures[0]!.onerror();
    // Resolves although the picture failed: the frame is shown plain, and the failure isn't
    // cached.
    await shown;
    expect([element.style.display, frame.cacheSize()]).toEqual(['block', 0]);
    for (const world of ['forest', 'ice', 'ocean', 'forest']) {
      frame.apply(world);
      pictures.at(-1)!.onload();
      await settle();
    }
    // One failure and four loads. Ice and ocean have pushed forest out, so its second turn needs a
    // new picture.
    expect(pictures).toHaveLength(5);
    expect(frame.cacheSize()).toBe(2);
  });

  it('costs a headless game nothing', async () => {
    const { frame, pictures, state } = bench();
    state.bot = true;
    // The slices are refused before a picture is made, yet the wait still ends.
    await frame.ready('forest');
    expect(pictures).toEqual([]);
  });
});

describe('the pictures of the HUD', () => {
  it.each([
    ['desert', '17.1%', '1.25%'],
    ['inferno', '19.5%', '0.4%'],
    ['deathmatch', '17.4%', '1.25%'],
    ['survival', '16.5%', '1.25%'],
    [{ worldId: 'c1', isCommunity: true }, '16.5%', '1.25%'],
  ])('place the missions of %s', (world, top, gap) => {
    const { hud, find } = bench();
    hud.apply(world);
    const { style } = find('.missions-img-panel');
    expect(style.getPropertyValue('--mission-list-top')).toBe(top);
    expect(style.getPropertyValue('--mission-list-gap')).toBe(gap);
  });

  it('are remembered for the screens that open later', () => {
    const { hud } = bench();
    hud.apply('ice');
    expect(hud.gameoverImageSrc()).toBe('assets/levels/campaign/ice/gameover.png');
  });

  it('are seen again when one that failed arrives after all', () => {
    const { hud, find } = bench();
    hud.apply('ice');
    const image = find('#missions-panel-img');
    (image.onerror as () => void)();
    // The handlers stay in place after a failure, so a later load can undo the hiding.
    expect(image.style.display).toBe('none');
    (image.onload as () => void)();
    expect(image.style.display).toBe('block');
  });

  it("fall back once for the rival's panel", () => {
    const { hud, find } = bench();
    hud.apply('ice');
    const image = find('.versus-opponent-stats-img');
    (image.onerror as () => void)();
    expect(image.src).toBe('assets/levels/campaign/forest/stats.png');
    // With the handler gone, a fallback that fails too can't set off another round.
    expect(image.onerror).toBeNull();
  });
});

describe("a world's background", () => {
  const community = { worldId: 'c1', isCommunity: true, assetPack: 'random' };

  it('shows the art that was drawn for the level, until the game is left', async () => {
    const { worldUi, state, biome, loaded, element } = bench();
    state.online = community;
    worldUi.beginLevel(community, 1, { restart: true });
    // Not awaited, because the addresses are noted before the call returns.
    void worldUi.preloadAssets(community);
    worldUi.applyBiome(community, 1);
    const drawn = /community\/(\w+)\/background/.exec(biome())![1];
    // The base folder is what a world without a drawn pack gets, so it would prove nothing here.
    expect(drawn).not.toBe('base');
    expect(loaded).toHaveLength(13);
    for (const address of [...loaded, element.attributes.get('data-src')])
      expect(address).toContain(`/${drawn}/`);
    worldUi.release();
    expect(biome()).toBe('');
    // Leaving the game also forgets the draw, so the same world now gets the base art.
    worldUi.applyBiome(community);
    expect(biome()).toContain('/base/');
  });

  it.each([
    ['survival', 'assets/levels/survival/background.jpg'],
    ['ocean', 'assets/levels/campaign/ocean/background.jpg'],
  ])('of %s', (world, address) => {
    const { worldUi, biome } = bench();
    worldUi.applyBiome(world, 1);
    expect(biome()).toContain(address);
  });

  it('is that of the world in the editor while it is tried out', () => {
    const { worldUi, state, themes } = bench();
    state.editorWorld = 'volcano';
    worldUi.applyBiome('forest', 1);
    // The world passed in was forest; the editor's choice wins.
    expect(themes).toEqual(['volcano']);
  });

  it('leaves a page without a stage alone', () => {
    const { worldUi, themes, find } = bench();
    // Taken away after the bench is built, so the controller has to look for it at the time of
    // use.
    (find('.biome-bg').remove as () => void)();
    worldUi.applyBiome('forest', 1);
    expect(themes).toEqual([]);
  });

  it('keeps an address from ending the style value', () => {
    const { worldUi, biome } = bench();
    worldUi.applyBiome({ worldId: 'c1', isCommunity: true, bgCustom: true, bgKey: 'a") , url("b' });
    // Each quote becomes a CSS escape. The space after 22 belongs to it: without that, the b would
    // be read as a further hex digit.
    expect(biome()).toBe('url("a\\22 ) , url(\\22 b")');
  });
});

describe('waiting for art', () => {
  it('ends after 20 seconds, and then waits no second time for the same frame', async () => {
    const { worldUi, state, element } = bench();
    state.loads = () => new Promise(() => {});
    let stage = 'loading';
    void worldUi
      .preloadAssets('forest')
      .then(() => {
        stage = 'preparing';
        return worldUi.prepareForDisplay('forest');
      })
      .then(() => (stage = 'shown'));
    await vi.advanceTimersByTimeAsync(19_999);
    expect(stage).toBe('loading');
    // This reaches 21,000 ms, only 1,000 past the limit. That is less than the 1.2 seconds a
    // single picture may take, so a second wait for the frame would show up here.
    await vi.advanceTimersByTimeAsync(1001);
    expect([stage, element.style.display]).toEqual(['shown', 'block']);
  });

  it('gives a single picture 1.2 seconds', async () => {
    const { worldUi, find, pictures } = bench();
    find('.game-logo').decode = () => new Promise(() => {});
    let shown = false;
    void worldUi.prepareForDisplay('forest').then(() => (shown = true));
    // The frame's picture is done, which leaves the logo's endless decoding as the thing waited
    // for.
    pictures[0]!.onload();
    await vi.advanceTimersByTimeAsync(1199);
    expect(shown).toBe(false);
    await vi.advanceTimersByTimeAsync(1001);
    expect(shown).toBe(true);
  });
});

it('tells a community campaign from other online worlds, and outlives its runs', () => {
  const content = createWorldRunContentState();
  const official = { worlds: [{ id: 1 }] };
  const journey = { isCommunityJourney: true, data: { worlds: [{ id: 'c1' }] } };
  content.campaignData = official;
  content.levelsCompletedThisRun = 4;
  content.beginRun(journey);
  // A new run starts its count at 0, whatever the last one left.
  expect(content).toMatchObject({ communityCampaign: journey, levelsCompletedThisRun: 0 });
  expect(content.activeData()).toBe(journey.data);
  content.levelsCompletedThisRun = 2;
  content.clearOnlineWorld();
  // Dropping the online world leaves the count of 2 alone, and the official worlds are active
  // again.
  expect(content).toMatchObject({ onlineWorld: null, communityCampaign: null, levelsCompletedThisRun: 2 });
  expect(content.activeData()).toBe(official);
  // A single community world is no campaign, so none is set.
  content.beginRun({ worldId: 'c2', isCommunity: true });
  expect(content.communityCampaign).toBeNull();
});
