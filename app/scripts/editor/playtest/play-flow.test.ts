/*
 * Checks how a level gets from the editor into a playtest: the question about practice cards, the
 * launch request built from the answer, and the ways in which it is called off. openFlow joins the
 * flow to a small world and to mocks, with a dialog that stays open until the test answers it.
 * playThird plays the third level, lets a test interfere while the question is open, then answers
 * and hands back the launch request, if there is one.
 */
import { describe, expect, it, vi } from 'vitest';
import { missionArray, nothing, smallWorld } from '../document/document.fixture';
import type { EditorWorld } from '../document/types';
import { levelVariant, variantCells } from '../document/variants';
import { createEditorPlayFlow, type EditorPlayFlowPorts } from './play-flow';

/**
 * A timeout fires after the pending promise callbacks, so a launch that rejects has been dealt
 * with by then.
 */
const settled = () => new Promise((done) => setTimeout(done));

function openFlow(overrides: Partial<EditorPlayFlowPorts> = {}) {
  const world = smallWorld();
  // The third level differs by mode: 8 columns alone and 10 in coop, where it also has a block of
  // its own. The width thus tells which variant was launched. Its hint has 70 letters after two
  // spaces, to test both trimming and cutting.
  world.levels?.splice(2, 1, {
    id: 'c',
    cols: 8,
    hint: `  ${'x'.repeat(70)}`,
    coopConfig: { cols: 10, hint: '   ', cells: { '13,9': 'star' } },
  });
  // `answer` is replaced whenever the dialog opens, and `world` can be exchanged while it is open.
  const editor: { world: EditorWorld | null; answer(cards: string[] | null): void } = {
    world,
    answer: nothing,
  };
  const ports = {
    showPracticeUpgradesDialog: vi.fn<EditorPlayFlowPorts['showPracticeUpgradesDialog']>(
      () => new Promise((answer) => Object.assign(editor, { answer })),
    ),
    cancelPracticeUpgradesDialog: vi.fn(() => editor.answer(null)),
    launch: vi.fn<EditorPlayFlowPorts['launch']>(async () => true),
    rememberCards: vi.fn(),
    setPlayContext: vi.fn(),
    reportError: vi.fn(),
  };
  const flow = createEditorPlayFlow({
    ...ports,
    // Read at each call, so a world exchanged during the question is noticed.
    currentWorld: () => editor.world,
    flushPanel: nothing,
    recomputeObstacleGravity: nothing,
    isCampaignMode: () => false,
    isSecretMode: () => false,
    editScope: () => 'single',
    missionMode: () => 'single',
    levelVariant: (level, mode) => levelVariant(level, mode, missionArray),
    variantCells: (level, mode) => variantCells(level, mode, editor.world?.cells ?? {}),
    worldName: () => ' Garden ',
    officialLevelName: () => 'official',
    levelName: () => 'plain',
    localizedText: (content) => (typeof content === 'string' ? content : ''),
    mapUrl: () => 'map.png',
    legendaryCardIds: () => ['owl', 'fox'],
    rememberedCards: () => ['fox', 'slow'],
    ensureAudio: nothing,
    ...overrides,
  });

  async function playThird(cards: string[] | null, meanwhile: () => unknown = nothing) {
    // play must open the dialog before its first await. Otherwise editor.answer would still be the
    // empty default below, and the await on `playing` would not end.
    const playing = flow.play('w', 'c');
    meanwhile();
    editor.answer(cards);
    await playing;
    await settled();
    // This is the first launch of the flow, not the latest; undefined means that nothing was
    // launched.
    return ports.launch.mock.calls[0]?.[0];
  }
  return { ...ports, flow, editor, world, playThird };
}

describe('a playtest', () => {
  it('starts at the chosen level, with copies of all levels', async () => {
    const { playThird, world, rememberCards, setPlayContext } = openFlow();
    const request = await playThird([]);

    // Levels count from 1 here: 'c' has index 2 and starts as level 3.
    expect(request).toMatchObject({ startLevel: 3, onlineWorld: { worldId: 'w', isCommunity: true } });
    expect(request?.options).toEqual({ editorPlay: true, practiceCards: [], creatorHint: 'x'.repeat(64) });
    const data = request?.onlineWorld?.data;
    expect(data?.cells).toEqual({ 'w:a': { '13,0': 'circle' }, 'w:b': {}, 'w:c': {} });
    // Equal content isn't enough: sharing a board or a mission list would let the game change the
    // document being edited.
    expect(data?.cells?.['w:a']).not.toBe(world.cells?.a);
    expect(data?.worlds[0]?.levels?.[0]?.missions).not.toBe(world.levels?.[0]?.missions);
    expect(rememberCards).toHaveBeenCalledWith('w', 'c', []);
    expect(setPlayContext).toHaveBeenCalledWith({ worldId: 'w', levelId: 'c' });
  });

  // The coop width of 10 needs a campaign and either the coop scope or, in scope 'all', coop
  // missions. The last row has both set to coop but no campaign, so it plays 8.
  it.each([
    [true, 'coop', 'single', 10],
    [true, 'all', 'coop', 10],
    [true, 'all', 'single', 8],
    [true, 'single', 'coop', 8],
    [false, 'coop', 'coop', 8],
  ] as const)('campaign %s, scope %s, missions %s: plays %i columns', async (campaign, scope, mode, cols) => {
    const { playThird } = openFlow({
      isCampaignMode: () => campaign,
      editScope: () => scope,
      missionMode: () => mode,
    });
    const { onlineWorld } = (await playThird([])) ?? {};

    expect(onlineWorld?.isCommunity).toBe(!campaign);
    expect(onlineWorld?.data?.worlds[0]?.levels?.[2]?.cols).toBe(cols);
    // The variant's board moves to data.cells under 'w:c', the key of world and level, and must
    // not remain on the level as well.
    expect(onlineWorld?.data?.worlds[0]?.levels?.[2]).not.toHaveProperty('cells');
    expect(onlineWorld?.data?.cells?.['w:c']).toEqual(cols === 10 ? { '13,9': 'star' } : {});
  });

  // The world's creatures come first, then the remembered cards without repeats: owl and fox, then
  // fox and slow, give owl, fox, slow.
  it("preselects an official world's creatures for its secret layout", async () => {
    const { playThird, showPracticeUpgradesDialog } = openFlow({
      isCampaignMode: () => true,
      isSecretMode: () => true,
    });
    await playThird(null);
    expect(showPracticeUpgradesDialog).toHaveBeenCalledWith(3, {
      mode: 'editor',
      targetWorldName: 'Garden',
      targetLevelName: 'official',
      targetData: expect.objectContaining({ worlds: [expect.objectContaining({ worldId: 'w' })] }),
      prependCardIds: ['owl', 'fox'],
      initialSelectedIds: ['owl', 'fox', 'slow'],
    });
  });

  it('asks once, and survives a save that completes meanwhile', async () => {
    const { playThird, flow, editor, world, showPracticeUpgradesDialog } = openFlow();
    const request = await playThird(['slow'], () => {
      flow.play('w', 'a');
      // A completed save puts a new object in place with the same id. The flow must therefore
      // compare ids, as comparing objects would drop the playtest.
      editor.world = structuredClone(world);
    });
    expect(showPracticeUpgradesDialog).toHaveBeenCalledOnce();
    expect(request?.startLevel).toBe(3);
  });

  it.each(['cancelled', 'closed', 'another world'])('starts and remembers nothing: %s', async (reason) => {
    const { playThird, flow, editor, world, rememberCards } = openFlow();
    const request = await playThird(reason === 'cancelled' ? null : ['slow'], () => {
      // invalidate withdraws the question, which answers null through the mock. The later answer
      // 'slow' reaches a promise that is already settled and has no effect.
      if (reason === 'closed') flow.invalidate();
      if (reason === 'another world') editor.world = { ...world, worldId: 'other' };
    });
    expect(request).toBeUndefined();
    expect(rememberCards).not.toHaveBeenCalled();
    expect(flow.isPending()).toBe(false);
  });

  it('takes its question back with the editor', async () => {
    const { playThird, flow, cancelPracticeUpgradesDialog } = openFlow();
    await playThird(null);
    flow.invalidate();
    // The question has been answered by now, so there is nothing left to cancel; the second round
    // closes the editor while it is open.
    expect(cancelPracticeUpgradesDialog).not.toHaveBeenCalled();
    await playThird(['slow'], () => flow.invalidate());
    expect(cancelPracticeUpgradesDialog).toHaveBeenCalledOnce();
  });

  it('can be tried again after a failure of the dialog or of the launch', async () => {
    const { playThird, flow, launch, showPracticeUpgradesDialog, setPlayContext, reportError } = openFlow();
    const failure = new Error('no art');
    showPracticeUpgradesDialog.mockRejectedValueOnce(failure);
    // Called directly, since a dialog that fails at once leaves nothing to answer. Its error
    // reaches the caller, whereas a failed launch goes to reportError and play still resolves.
    await expect(flow.play('w', 'c')).rejects.toBe(failure);

    launch.mockRejectedValueOnce(failure);
    await playThird([]);
    // The context was set for the launch and has to be cleared again when that fails.
    expect(setPlayContext).toHaveBeenLastCalledWith(null);
    expect(reportError).toHaveBeenCalledWith(failure);
  });
});
