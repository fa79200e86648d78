import { isValidCampaignData } from '../../campaign/campaign-data-loader';
import type { CampaignData } from '../../campaign/campaign-data-types';
import { clampEditorCols } from '../../rules/authored-cell-rules';
import { isRecord } from '../../rules/is-record';
import { untouchedSpecials } from '../../rules/special-spawn-odds';
import { normalizeParams } from '../config/model';
import { _editorCloneJson, boardOf, levelsOf, worldIdOf } from '../document/records';
import type { EditorDocumentSession } from '../document/session';
import type { EditorCells, EditorId, EditorWorld } from '../document/types';
import { ANSWER_LIMIT_MS, type FetchWorlds, worldUrl } from './world-requests';

export interface EditorWorldDocumentDeps {
  apiUrl: string;
  fetchWorld: FetchWorlds;
  AbortSource: typeof AbortController;
  documentSession: Pick<
    EditorDocumentSession,
    'beginLoad' | 'load' | 'markSaved' | 'currentWorld' | 'currentWorldId' | 'cells'
  > & {
    preview: boolean | null;
  };
  sessionGeneration: {
    /** Aborts the load that was registered before. */
    setWorldLoad(load: AbortController): void;
    finishWorldLoad(load: AbortController): void;
  };
  releaseSecretSession(): void;
  resetMissionModes(): void;
  /** Closes the popup, cancels its pointer hold, forgets its history and its anchor. */
  resetRecentBlocks(): void;
  ensureWorldMissionModes(world: EditorWorld): unknown;
  recomputeObstacleGravity(): void;
  isCampaignMode(): boolean;
  getCampaignData(): unknown;
  setCampaignData(data: CampaignData): void;
  writeCampaignDataCache(data: CampaignData): void;
}

export interface WorldLoadOptions {
  /** Whether the level screen still wants this load. */
  isCurrent?(): boolean;
  /** Shown instead of a stored world; it can't be saved. */
  previewWorld?: EditorWorld | null;
}

export interface EditorWorldDocumentService {
  /** Answers whether the world is open. */
  loadWorld(worldId: EditorId, userId?: string | null, options?: WorldLoadOptions): Promise<boolean>;
  /** Lets the campaign play an official world as it has just been saved. */
  syncSavedCampaignWorld(worldData?: EditorWorld | null, cellsData?: EditorCells): void;
}

/** Null when the campaign has no such world. */
function campaignWith(
  campaign: CampaignData,
  id: string,
  saved: EditorWorld,
  cells: EditorCells,
): CampaignData | null {
  const index = campaign.worlds.findIndex((world) => String(world.worldId ?? world.id ?? world.key) === id);
  if (index < 0) return null;
  const { cells: _boards, ...members } = _editorCloneJson(saved);
  const otherBoards = Object.entries(campaign.cells ?? {}).filter(([key]) => !key.startsWith(`${id}:`));
  const ownBoards = levelsOf(saved)
    .filter((level) => String(level.id ?? '') !== '')
    .map((level) => [`${id}:${level.id}`, _editorCloneJson(boardOf(cells, level.id) ?? {})]);
  return {
    ...campaign,
    worlds: campaign.worlds.with(index, { ...campaign.worlds[index], ...members }),
    cells: Object.fromEntries([...otherBoards, ...ownBoards]),
  };
}

export function createEditorWorldDocumentService(deps: EditorWorldDocumentDeps): EditorWorldDocumentService {
  async function fetchRecord(worldId: EditorId, signal: AbortSignal): Promise<EditorWorld | null> {
    const response = await deps.fetchWorld(worldUrl(deps.apiUrl, worldId), {
      signal,
      answerWithinMs: ANSWER_LIMIT_MS,
    });
    const record: unknown = response.ok ? await response.json() : null;
    return isRecord(record) ? record : null;
  }

  return {
    async loadWorld(worldId, userId, { isCurrent = () => true, previewWorld } = {}) {
      if (!isCurrent()) return false;
      const load = new deps.AbortSource();
      deps.sessionGeneration.setWorldLoad(load);
      deps.releaseSecretSession();
      deps.resetMissionModes();
      deps.resetRecentBlocks();
      deps.documentSession.beginLoad();

      const world = previewWorld
        ? { ..._editorCloneJson(previewWorld), isPublic: false }
        : await fetchRecord(worldId, load.signal).catch(() => null);
      deps.sessionGeneration.finishWorldLoad(load);
      if (load.signal.aborted || !isCurrent()) return false;

      if (world) {
        deps.ensureWorldMissionModes(world);
        for (const level of levelsOf(world)) {
          // The panel stores a missing width at the first touch, which no undo would take back.
          level.cols ??= clampEditorCols(level.cols);
          // Without its own, a level would be played by the settings of its place, not by those on show.
          const { fallMs, timeMs } = normalizeParams(level);
          level.fallMs ??= fallMs;
          if (level.timeMs === undefined) level.timeMs = timeMs;
          Object.assign(level, untouchedSpecials(level));
        }
        deps.documentSession.load(world, worldId, previewWorld ? null : userId);
        deps.documentSession.preview = Boolean(previewWorld);
      }
      deps.recomputeObstacleGravity();
      deps.documentSession.markSaved();
      return world !== null;
    },

    syncSavedCampaignWorld(world = deps.documentSession.currentWorld, cells = deps.documentSession.cells) {
      const campaign = deps.getCampaignData();
      if (!deps.isCampaignMode() || !isValidCampaignData(campaign) || !world) return;
      const id = String(deps.documentSession.currentWorldId ?? worldIdOf(world));
      const updated = campaignWith(campaign, id, world, cells);
      if (!updated) return;
      deps.setCampaignData(updated);
      deps.writeCampaignDataCache(updated);
    },
  };
}
