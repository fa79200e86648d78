/** The ways of a campaign into and out of the editor: files, and the service. */
import { buildElement } from '../../editor/build-element';
import {
  CLASSIC_EDITOR_KEY,
  type ClassicCampaign,
  decodeClassicLevels,
  encodeClassicLevels,
  unifyClassicBoards,
} from '../../rules/classic/campaign-file';
import { LEVELS_MAGIC } from '../../rules/classic/dos-formats';
import type { ClassicLevelStore } from '../level-store';
import type { EditorDesk } from './editor-desk';
import { baselineOf } from './editor-draft';

const LARGEST_FILE_BYTES = 300_000;
const DOWNLOAD_MS = 10_000;

export function forgetLocalCopy(window: Pick<Window, 'localStorage'>): void {
  try {
    window.localStorage.removeItem(CLASSIC_EDITOR_KEY);
  } catch {
    // A store that can't be reached holds no copy to open either.
  }
}

async function readCampaignFile(file: Blob): Promise<ClassicCampaign> {
  if (file.size > LARGEST_FILE_BYTES) throw new Error('Classic file too large');
  const bytes = new Uint8Array(await file.arrayBuffer());
  const isDat = bytes[0] === (LEVELS_MAGIC & 0xff);
  return unifyClassicBoards(isDat ? decodeClassicLevels(bytes) : JSON.parse(new TextDecoder().decode(bytes)));
}

export async function importCampaign(desk: EditorDesk, chooser: HTMLInputElement): Promise<void> {
  const file = chooser.files?.[0];
  if (!file) return;
  const campaign = await readCampaignFile(file).catch(() => null);
  // Else the same file could not be chosen again.
  chooser.value = '';
  if (desk.signal.aborted || !desk.isAdmin()) return;
  if (campaign) desk.change(() => desk.draft.replaceCampaign(campaign));
  desk.showStatus(campaign ? desk.copy.imported : desk.copy.invalid, { failed: !campaign });
}

export function exportCampaign({ window, document, draft }: EditorDesk): void {
  const file = new window.Blob([encodeClassicLevels(draft.state.campaign)], {
    type: 'application/octet-stream',
  });
  const href = window.URL.createObjectURL(file);
  buildElement(document, 'a', { href, download: 'LEVELS.DAT' }).click();
  window.setTimeout(() => window.URL.revokeObjectURL(href), DOWNLOAD_MS);
}

/** True when the service holds the draft now, and the overlay is still open. */
export async function publishCampaign(desk: EditorDesk, store: ClassicLevelStore): Promise<boolean> {
  const { view, draft, copy, signal } = desk;
  if (!draft.differsFromBaseline()) return true;
  const { baseline } = draft.state;
  const published = baselineOf(draft.state.campaign, null);
  desk.isSaving = true;
  // Why the last try failed says nothing about this one.
  desk.showStatus('');
  desk.refreshActions();
  view.root.inert = true;
  try {
    published.revision = await store.save(published.campaign, baseline.revision, baseline.signature);
    forgetLocalCopy(desk.window);
    // First: an editor that has closed meanwhile may go on with this draft.
    draft.state.baseline = published;
    if (signal.aborted) return false;
    desk.draw();
    return true;
  } catch (failure) {
    console.error('Classic publication failed', failure);
    const isConflict = (failure as { code?: string } | null)?.code === 'CONFLICT';
    desk.showStatus(isConflict ? copy.conflict : copy.saveError, { failed: true });
    return false;
  } finally {
    desk.isSaving = false;
    view.root.inert = false;
    if (!signal.aborted) desk.refreshActions();
  }
}
