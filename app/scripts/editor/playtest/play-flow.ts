/*
 * Launches the level that is open in the editor as a playtest and throws away any start that has
 * been overtaken. play settles what the editor still holds back, asks for upgrades, looks the
 * level up again once they are chosen, and builds the request from a fresh deep copy. The
 * generation counter and the pending flag are shared by play and invalidate: a start notes the
 * generation it began in and gives up when the number has moved on. The launch itself runs after
 * play has resolved, so its failures go to reportError and not to the caller.
 */
import type { UpgradeDialogSession } from '../../game/rewards/practice/upgrade-dialog-session';
import type { GameplayLaunchRequest } from '../../game/stage/gameplay-launcher';
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import { LEVEL_HINT_MAX_LENGTH } from '../../rules/worlds/world-limits';
import type { EditorPlayContext } from '../../runtime/editor-mode-state';
import { _editorCloneJson, levelsOf, worldIdOf } from '../document/records';
import type {
  DesignMode,
  EditorBoard,
  EditorId,
  EditorLevel,
  EditorWorld,
  EditScope,
} from '../document/types';

export interface EditorPlayFlowPorts {
  currentWorld(): EditorWorld | null;
  /**
   * Nothing waits for these two, so the level must be up to date by the time they return.
   */
  flushPanel(): void;
  recomputeObstacleGravity(): void;
  isCampaignMode(): boolean;
  isSecretMode(): boolean;
  editScope(): EditScope;
  missionMode(): DesignMode;
  levelVariant(level: EditorLevel, mode: DesignMode): EditorLevel;
  variantCells(level: EditorLevel, mode: DesignMode): EditorBoard;

  worldName(world: EditorWorld): string;
  officialLevelName(world: EditorWorld, level: EditorLevel, index: number): string;
  levelName(level: EditorLevel, index: number): string;
  localizedText(content: unknown): string;
  mapUrl(world: EditorWorld): string;

  legendaryCardIds(world: EditorWorld): readonly string[];
  rememberedCards(worldId: EditorId, levelId: EditorId): readonly string[];
  rememberCards(worldId: EditorId, levelId: EditorId, cardIds: readonly string[]): void;
  showPracticeUpgradesDialog: UpgradeDialogSession['show'];
  cancelPracticeUpgradesDialog: UpgradeDialogSession['cancel'];

  ensureAudio(): unknown;
  launch(request: GameplayLaunchRequest): Promise<unknown>;
  /** Null ends the playtest. */
  setPlayContext(context: EditorPlayContext | null): void;
  reportError(error: unknown): void;
}

/** Plays a level as it stands in the editor, saved or not. The game gets copies only. */
export interface EditorPlayFlow {
  /** Asks for the upgrades first; rejects when that dialog fails. */
  play(worldId: EditorId | null, levelId: EditorId): Promise<void>;
  /** Drops a choice of upgrades or a launch that is still to come. */
  invalidate(): void;
  /** The upgrades are being chosen. */
  isPending(): boolean;
}

/** A level, and where it stands. */
interface Target extends EditorPlayContext {
  world: EditorWorld;
  level: EditorLevel;
  /**
   * Counts from 0; the dialog and the launch get it plus 1, so index 2 is level 3.
   */
  index: number;
}

export function createEditorPlayFlow(ports: EditorPlayFlowPorts): EditorPlayFlow {
  let generation = 0;
  let pending = false;

  // Searches the open world afresh on each call, so a second call after a wait finds the records
  // as they are by then. Without a match the index is -1, the level is undefined and the answer is
  // null.
  function findTarget(context: EditorPlayContext): Target | null {
    const world = ports.currentWorld();
    const index = levelsOf(world).findIndex(({ id }) => sameEditorLevelId(id, context.levelId));
    const level = levelsOf(world)[index];
    return world && level ? { ...context, world, level, index } : null;
  }

  // Outside a campaign the design is 'single'. In a campaign the edit scope names the design,
  // except for 'all', where the mission mode decides.
  function playedMode(): DesignMode {
    if (!ports.isCampaignMode()) return 'single';
    const scope = ports.editScope();
    return scope === 'all' ? ports.missionMode() : scope;
  }

  function chooseCards(target: Target, mode: DesignMode): Promise<string[] | null> {
    const { worldId, levelId, world, level, index } = target;
    const official = ports.isCampaignMode();
    // An official world in secret mode starts with its legendary cards ticked as well. The set
    // keeps the first of equal ids: legendary [a, b] and remembered [b, c] give [a, b, c].
    const legendary = official ? ports.legendaryCardIds(world) : [];
    const remembered = ports.rememberedCards(worldId, levelId);
    return ports.showPracticeUpgradesDialog(index + 1, {
      mode: 'editor',
      targetWorldName: ports.worldName(world).trim(),
      targetLevelName: official
        ? ports.officialLevelName(world, level, index)
        : ports.levelName(level, index),
      targetData: playableData(target, mode),
      prependCardIds: legendary,
      initialSelectedIds:
        official && ports.isSecretMode() ? [...new Set([...legendary, ...remembered])] : remembered,
    });
  }

  // Separates settings from boards: the levels lose their cells, and each board goes into one flat
  // table under world and level id, so level 7 of world w is found at 'w:7'. Both halves use the
  // same mode and so describe the same design.
  function playableData({ worldId, world }: Target, mode: DesignMode) {
    const { cells: _boards, ...members } = world;
    const levels = levelsOf(world).map((level) => {
      const { cells: _board, ...settings } = ports.levelVariant(level, mode);
      return settings;
    });
    const cells = Object.fromEntries(
      levelsOf(world).map((level) => [`${worldId}:${level.id}`, ports.variantCells(level, mode)]),
    );
    // The spreads above copy only the top level of each record; nested values are still the
    // editor's own until this clone.
    return _editorCloneJson({ worlds: [{ ...members, levels }], cells });
  }

  function launchRequest(target: Target, mode: DesignMode, practiceCards: string[]): GameplayLaunchRequest {
    const { worldId, world, level, index } = target;
    // Built anew and not taken from the dialog, because the level may have been edited while the
    // upgrades were chosen.
    const data = playableData(target, mode);
    const hint = ports.localizedText(ports.levelVariant(level, mode).hint);
    // worldRef is the first world inside data, not a further copy, so both fields lead to the same
    // object. The hint is trimmed before it is cut, so blanks at its start use up none of the
    // allowed length.
    return {
      worldRef: data.worlds[0],
      onlineWorld: {
        worldId: String(worldId),
        name: ports.localizedText(world.name),
        creatorName: world.creatorName ?? '',
        mapUrl: ports.mapUrl(world),
        accent: world.accent,
        isCommunity: !(ports.isCampaignMode() || world.userId === 'campaign' || world._campaignWorldNum),
        data,
      },
      startLevel: index + 1,
      options: { editorPlay: true, practiceCards, creatorHint: hint.trim().slice(0, LEVEL_HINT_MAX_LENGTH) },
    };
  }

  async function play(worldId: EditorId | null, levelId: EditorId): Promise<void> {
    if (pending || !ports.currentWorld()) return;
    // The panel comes first, so that its values are in the level before gravity is worked out and
    // the level is read.
    ports.flushPanel();
    ports.recomputeObstacleGravity();
    const openWorldId = worldIdOf(ports.currentWorld());
    const context = { worldId: worldId ?? openWorldId, levelId };
    const asked = findTarget(context);
    if (!asked) return;
    // Settled before the dialog opens: the cards are chosen for this design, and a later switch of
    // scope doesn't change what is launched.
    const mode = playedMode();

    const startedIn = generation;
    // By its id: a save that completes meanwhile replaces the world's record.
    const isCurrent = () => startedIn === generation && worldIdOf(ports.currentWorld()) === openWorldId;
    let cards: string[] | null;
    pending = true;
    try {
      cards = await chooseCards(asked, mode);
    } finally {
      // After an invalidate the flag may already belong to a newer start, and clearing it here
      // would let another dialog open over that one.
      if (startedIn === generation) pending = false;
    }
    // The level can be gone or its record replaced by now, so the target found before the dialog
    // is not reused. Null cards also end the start here, before anything is remembered.
    const target = findTarget(context);
    if (!cards || !target || !isCurrent()) return;

    ports.rememberCards(context.worldId, levelId, cards);
    const request = launchRequest(target, mode, cards);
    ports.ensureAudio();
    ports.setPlayContext(context);
    // The click or key that confirmed the dialog ends before the game begins.
    Promise.resolve()
      .then(() => (isCurrent() ? ports.launch(request) : undefined))
      .catch((error: unknown) => {
        // An outdated launch that fails must not clear the context, which may be that of a later
        // playtest.
        if (startedIn !== generation) return;
        ports.setPlayContext(null);
        ports.reportError(error);
      });
  }

  return {
    play,
    invalidate() {
      // Raised before the dialog is cancelled, so that the waiting play finds itself outdated.
      // That play then leaves the flag alone, which is why it is cleared here.
      generation += 1;
      if (pending) ports.cancelPracticeUpgradesDialog();
      pending = false;
    },
    isPending: () => pending,
  };
}
