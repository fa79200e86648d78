/*
 * Runs the cover button of the campaign dialog, from the picture it shows to the data the save
 * takes. The cover mode steers it: 'auto' is composed from the chosen worlds when showAutomatic is
 * called, 'generic' shows the common background, and a picture that was read successfully switches
 * to 'custom'. Reading is asynchronous, so a counter and the dialog's abort signal sort out
 * results that arrive too late. The caller hears when a read begins and when it settles, and can
 * hold back the save in between.
 */
import {
  CAMPAIGN_COVER_BACKGROUND,
  CAMPAIGN_COVER_HAZE,
  CAMPAIGN_COVER_LAYOUTS,
  selectCampaignCoverMaps,
} from '../../rules/worlds/campaign-cover';
import { buildPicture } from '../build-element';
import { createWorldImageFiles, MAX_RASTER_BYTES } from '../world-dialog/choices/image-files';
import type { CampaignBody } from './campaign-requests';
import { partOf, windowOf } from './elements';
import type { CampaignDialogState, CampaignWorld, EditorCampaignsDeps, UserCampaign } from './types';

export interface CampaignCoverDeps
  extends Pick<EditorCampaignsDeps, 'document' | 'translate' | 'assetUrl' | 'openFile'> {
  root: HTMLElement;
  state: CampaignDialogState;
  campaign: UserCampaign | null;
  showError(key: string | null): void;
  onReadingChange(): void;
}

/** The cover button of one opening of the dialog. */
export interface CampaignCover {
  /** A chosen picture is being decoded. */
  isReading(): boolean;
  /** Does nothing unless the cover is the automatic one. */
  showAutomatic(worlds: readonly CampaignWorld[], mapUrl: (world: CampaignWorld) => string): void;
  forSave(): Pick<CampaignBody, 'coverMode' | 'cover'>;
}

const COVER_TYPES = ['image/png', 'image/jpeg'];

/** Composes the maps as the service will. Draws only when they have changed. */
export function renderCampaignCoverPreview<World>(
  document: Document,
  container: HTMLElement,
  worlds: readonly World[],
  mapUrl: (world: World) => string,
): void {
  const maps = selectCampaignCoverMaps(worlds, mapUrl);
  // The addresses in their order are the key, so the same maps in another order count as a change.
  // A container never drawn on has no key and is filled even when the list is empty.
  const key = JSON.stringify(maps);
  if (container.dataset.maps === key) return;
  container.dataset.maps = key;
  const pictures = maps.map((address, index) => {
    // The layout depends on the number of maps, then on the place in the list: the second of three
    // takes CAMPAIGN_COVER_LAYOUTS[3][1]. The table needs an entry for whatever count the
    // selection returns, or this destructuring throws. The values are fractions, so an x of 0.25
    // becomes 25%, and a map at y 0.55 gets z-index 55 and covers one at 0.4 with 40.
    const [x, y, size] = CAMPAIGN_COVER_LAYOUTS[maps.length][index];
    return buildPicture(document, address, {
      class: 'campaign-cover-map',
      style: `left: ${x * 100}%; top: ${y * 100}%; height: ${size * 100}%; z-index: ${Math.round(y * 100)}`,
    });
  });
  // The blur is a fraction of the height, written in cqh: 0.02 becomes 2cqh and so grows and
  // shrinks with the query container.
  const { blur, brightness } = CAMPAIGN_COVER_HAZE;
  container.replaceChildren(
    buildPicture(document, CAMPAIGN_COVER_BACKGROUND, {
      class: 'campaign-cover-ground',
      style: `filter: blur(${blur * 100}cqh) brightness(${brightness})`,
    }),
    ...pictures,
  );
}

export function createCampaignCover(deps: CampaignCoverDeps): CampaignCover {
  const { document, root, state, campaign, showError } = deps;
  const window = windowOf(document);
  const imageFiles = createWorldImageFiles({
    document,
    Image: window.Image,
    File: window.File,
    URL: window.URL,
  });
  const button = partOf(root, '.campaign-cover');
  const image = partOf<HTMLImageElement>(root, '#campaign-cover-preview');
  const automatic = partOf(root, '.campaign-cover-auto');
  const input = partOf<HTMLInputElement>(root, '#campaign-cover-file');

  // Without a stored mode, a coverKey means 'custom' and its absence 'auto'. A new campaign, being
  // null, starts as 'auto'.
  let coverMode = campaign?.coverMode ?? (campaign?.coverKey ? 'custom' : 'auto');
  // Stays undefined until this opening has read a picture, so an untouched custom cover goes to
  // the save as a mode without data.
  let cover: string | undefined;
  let readingImage = false;
  let imageGeneration = 0;

  function show(shown: HTMLElement): void {
    for (const layer of [image, automatic, partOf(root, '.campaign-cover-placeholder')])
      layer.hidden = layer !== shown;
    button.classList.add('has-cover');
    button.dataset.i18nAria = 'campaigns.changeCover';
    button.setAttribute('aria-label', deps.translate('campaigns.changeCover'));
  }

  function showImage(address: string): void {
    image.src = address;
    show(image);
  }

  async function readCover(file: File | null | undefined): Promise<void> {
    if (!file || state.busy || state.signal.aborted) return;
    // Refused before the counter is raised, so a file of the wrong type or size leaves a read
    // already under way valid.
    if (!COVER_TYPES.includes(file.type) || file.size > MAX_RASTER_BYTES)
      return showError('campaigns.imageError');
    const generation = ++imageGeneration;
    const isCurrent = () => !state.signal.aborted && generation === imageGeneration;
    readingImage = true;
    deps.onReadingChange();
    const result = await imageFiles.background(file, isCurrent, { cropTo16By9: true });
    // An outdated read leaves without clearing readingImage, because the newer read still owns the
    // flag and will clear it.
    if (!isCurrent()) return;
    // A failed read changes neither cover nor coverMode, so what was shown before is still what
    // gets saved.
    if (!result || 'error' in result) showError('campaigns.imageError');
    else {
      cover = result.dataUrl;
      coverMode = 'custom';
      showImage(cover);
      showError(null);
    }
    readingImage = false;
    deps.onReadingChange();
  }

  button.addEventListener('click', () => {
    if (deps.openFile) deps.openFile('cover', readCover, input, button);
    else input.click();
  });
  button.addEventListener('dragover', (event) => {
    // Without preventDefault on dragover the browser would not deliver the drop here. Stopping the
    // event keeps it from bubbling to the dialog around the button.
    event.preventDefault();
    event.stopPropagation();
    button.classList.add('is-drop-target');
  });
  button.addEventListener('dragleave', () => button.classList.remove('is-drop-target'));
  button.addEventListener('drop', (event) => {
    event.preventDefault();
    event.stopPropagation();
    button.classList.remove('is-drop-target');
    void readCover(event.dataTransfer?.files[0]);
  });
  input.addEventListener('change', () => {
    void readCover(input.files?.[0]);
    // The file has been taken by now. Emptying the field lets the same file be chosen again, which
    // would otherwise raise no change event.
    input.value = '';
  });

  // Nothing is drawn here for 'auto', as the worlds are not known yet; the placeholder stays until
  // showAutomatic is called.
  if (coverMode === 'generic') showImage(CAMPAIGN_COVER_BACKGROUND);
  else if (coverMode === 'custom' && campaign?.coverKey) showImage(deps.assetUrl(campaign.coverKey));

  return {
    isReading: () => readingImage,
    forSave: () => ({ coverMode, cover }),
    showAutomatic(worlds, mapUrl) {
      if (coverMode !== 'auto') return;
      renderCampaignCoverPreview(document, automatic, worlds, mapUrl);
      show(automatic);
    },
  };
}
