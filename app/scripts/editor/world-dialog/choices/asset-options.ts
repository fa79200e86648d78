/*
 * Draws the picker for a world's art pack and marks the choice in it. The markup holds the only
 * state: each button carries its pack in `data-asset-pack`, and the marking reads it from there.
 * Rendering therefore builds the buttons first and marks them last, while a later change of choice
 * needs the marking alone and leaves the buttons in place.
 */
import {
  COMMUNITY_ASSET_PACKS,
  communityWorldAssetDir,
  normalizeCommunityAssetPack,
  RANDOM_ASSET_PACK,
} from '../../../rules/worlds/asset-packs';
import { buildElement, buildPicture } from '../../build-element';

export interface WorldAssetOptionsSettings {
  disabled?: boolean;
  assetUrl?(path: string): string;
  translate?(key: string): string;
}

/**
 * Compares normalised names, so `selected` may be a raw value of any type. Each button is set both
 * ways, which clears the earlier choice in the same pass. A null container is passed over.
 */
export function selectWorldAssetOption(container: HTMLElement | null, selected: unknown): void {
  const pack = normalizeCommunityAssetPack(selected);
  for (const option of container?.querySelectorAll<HTMLElement>('[data-asset-pack]') ?? []) {
    const chosen = option.dataset.assetPack === pack;
    option.classList.toggle('selected', chosen);
    option.setAttribute('aria-pressed', String(chosen));
  }
}

/** Fills the container with a button for "random" and one for each art pack. */
export function renderWorldAssetOptions(
  container: HTMLElement | null,
  selected: unknown,
  { disabled = false, assetUrl = (path) => path, translate = (key) => key }: WorldAssetOptionsSettings = {},
): void {
  if (!container) return;
  const document = container.ownerDocument;

  function picturesOf(assetPack: string): HTMLElement[] {
    if (assetPack === RANDOM_ASSET_PACK)
      return [buildElement(document, 'span', { class: 'cw-asset-option-random' }, '?')];
    // Both pictures come from the pack's own directory, and `assetUrl` sees the whole path, file
    // name included.
    const directory = communityWorldAssetDir({ assetPack });
    const picture = (file: string, kind: string) =>
      buildPicture(document, assetUrl(`${directory}/${file}`), {
        class: `cw-asset-option-${kind}`,
        loading: 'lazy',
        decoding: 'async',
      });
    return [picture('background.jpg', 'background'), picture('map.png', 'map')];
  }

  function buildOption(pack: string): HTMLElement {
    // The key stays on the elements beside its translation, so the text can be translated anew
    // without building the button again.
    const key = `assetPack.${pack}`;
    return buildElement(
      document,
      'button',
      {
        type: 'button',
        class: 'cw-asset-option',
        'data-asset-pack': pack,
        'aria-label': translate(key),
        'data-i18n-aria': key,
        disabled,
      },
      buildElement(
        document,
        'span',
        { class: 'cw-asset-option-preview', 'aria-hidden': 'true' },
        ...picturesOf(pack),
      ),
      buildElement(document, 'span', { class: 'cw-asset-option-name', 'data-i18n': key }, translate(key)),
    );
  }

  container.replaceChildren(...[RANDOM_ASSET_PACK, ...COMMUNITY_ASSET_PACKS].map(buildOption));
  selectWorldAssetOption(container, selected);
}
