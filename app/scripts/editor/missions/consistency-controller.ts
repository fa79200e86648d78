/*
 * Gathers the mission and secret issues of the current world and shows them as one overlay
 * message. worldIssues runs the injected checks on each variant of each level, and showIssues
 * turns the issues it is given into lines through formatIssue. Nothing is kept between calls, so
 * the caller carries the issues from one to the other and learns from the answer whether an
 * overlay was opened.
 */
import { fillText } from '../../i18n/fill-text';
import { levelsOf } from '../document/records';
import type { DesignMode, EditorLevel, EditorWorld } from '../document/types';
import { levelVariant } from '../document/variants';
import type { ConsistencyIssue, EditorMissionConsistency } from './consistency';
import { missionsOf } from './level-lists';

export interface EditorConsistencyControllerApi extends EditorMissionConsistency {
  isCampaign(): boolean;
  currentWorld(): EditorWorld | null;
  officialLevelName(world: EditorWorld, level: EditorLevel, index: number): string;
  levelName(level: EditorLevel, index: number): string;
  translate(key: string): string;
  showOverlay(title: string, message: string, score: null, button: string, action: () => void): void;
  hideOverlay(): void;
  afterPaint(action: () => void): void;
  focusOverlayButton(): void;
}

/** The check of the whole world before a save, and the card that tells its result. */
export interface EditorConsistencyController {
  /** In world order, and nothing merged. */
  worldIssues(): ConsistencyIssue[];
  formatIssue(issue: ConsistencyIssue): string;
  /** True when there was something to show. */
  showIssues(issues: readonly ConsistencyIssue[]): boolean;
}

export function createEditorConsistencyController(
  api: EditorConsistencyControllerApi,
): EditorConsistencyController {
  function levelIssues(level: EditorLevel, levelIndex: number): ConsistencyIssue[] {
    // Outside a campaign the co-op variant is not checked at all.
    const modes: DesignMode[] = api.isCampaign() ? ['single', 'coop'] : ['single'];
    // An empty list is an issue of its own, told per mode: a campaign level without missions in
    // either variant yields it twice.
    const ofMissions = modes.flatMap((mode) =>
      missionsOf(level, mode).length > 0
        ? api.levelMissionIssues(level, levelIndex, mode)
        : [{ level, levelIndex, key: 'editor.inconsistentNoMissions', values: {} }],
    );
    const ofSecrets = modes.flatMap((mode) =>
      api.levelSecretIssues(levelVariant(level, mode, missionsOf), levelIndex),
    );
    // The secret check knows only the variant it was given and names that as the level. The stored
    // level is put back, so that both kinds of issue refer to the same object.
    return [...ofMissions, ...ofSecrets.map((issue) => ({ ...issue, level }))];
  }

  function formatIssue({ level, levelIndex, key, values }: ConsistencyIssue): string {
    const reason = fillText(api.translate(key), values);
    const world = api.currentWorld();
    const name =
      world && api.isCampaign()
        ? api.officialLevelName(world, level, levelIndex)
        : api.levelName(level, levelIndex);
    return `• ${name}: ${reason}`;
  }

  function showIssues(issues: readonly ConsistencyIssue[]): boolean {
    if (issues.length === 0) return false;
    api.showOverlay(
      api.translate('editor.inconsistentLevelTitle'),
      issues.map(formatIssue).join('\n'),
      null,
      api.translate('gameover.ok'),
      () => api.hideOverlay(),
    );
    // Focus waits for the paint, as the button belongs to the overlay that was only just opened.
    api.afterPaint(() => api.focusOverlayButton());
    return true;
  }

  return Object.freeze({
    // flatMap also passes the position, which becomes the zero-based levelIndex.
    worldIssues: () => levelsOf(api.currentWorld()).flatMap(levelIssues),
    formatIssue,
    showIssues,
  });
}
