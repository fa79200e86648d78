import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { type CommunityPackWorld, communityWorldAssetDir } from '../render/community-asset-packs';
import type { WorldAssetResolver, WorldRef } from '../render/world-asset-resolver';
import { cssImage } from './css-image';
import { createFrameSlicer, type FrameSlicer, type FrameSlices } from './frame-slices';

export interface WorldFrameViewDeps
  extends Pick<WorldAssetResolver, 'isSurvivalWorldRef' | 'getCampaignAssetDir'> {
  document: Document;
  PageImage: RuntimeWindow['Image'];
  /** The absolute form of an address, for use in style values. */
  cssAssetUrl(address: string): string;
  onResize(): void;
  isBotRunner(): boolean;
  survivalAssetDir: string;
  communityBaseAssetDir: string;
  /** The world that the rival of a versus game plays now. */
  getOpponentWorldRef(): WorldRef;
}

/** The border that a world puts around the board, and around the rival's board. */
export interface WorldFrameView extends Pick<FrameSlicer, 'loadSlices' | 'cacheSize'> {
  /** Shows the frames at once; their pictures follow when they are cut. */
  apply(worldRef: WorldRef): void;
  /** Shows the frame with its pictures, or without them when they don't load. */
  ready(worldRef: WorldRef): Promise<void>;
  applyOpponent(worldRef: WorldRef): void;
  /** The address of a world's frame picture. */
  frameAsset(worldRef: WorldRef): string;
  release(): void;
}

interface SliceTarget {
  property: string;
  side: keyof FrameSlices;
  pieces: string;
}

const SLICE_TARGETS: readonly SliceTarget[] = [
  { property: '--game-frame-left-src', side: 'left', pieces: '.game-frame-left' },
  {
    property: '--game-frame-center-src',
    side: 'center',
    pieces: '.game-frame-center-top, .game-frame-center-bottom',
  },
  { property: '--game-frame-right-src', side: 'right', pieces: '.game-frame-right' },
];
const CANVAS_OFFSET = '--game-canvas-frame-offset';
/** Without it the style sheet draws a plain frame. */
const ART_CLASS = 'has-art';

export function createWorldFrameView(deps: WorldFrameViewDeps): WorldFrameView {
  const { document } = deps;
  const slicer = createFrameSlicer(deps);
  // Cutting takes a while, and in a headless game nobody sees the result.
  const loadSlices: FrameSlicer['loadSlices'] = (address) =>
    deps.isBotRunner()
      ? Promise.reject(new Error('A headless game has no frame'))
      : slicer.loadSlices(address);
  const findFrame = () => document.getElementById('game-frame');
  const findOpponentFrame = () =>
    document.querySelector<HTMLElement>('#versus-opponent .versus-opponent-frame');

  function frameAsset(worldRef: WorldRef): string {
    if (deps.isSurvivalWorldRef(worldRef)) return `${deps.survivalAssetDir}/frame.png`;
    const campaignDir = deps.getCampaignAssetDir(worldRef);
    if (campaignDir) return `${campaignDir}/frame.png`;
    const pack = (worldRef as CommunityPackWorld | null | undefined)?.assetPack;
    const dir = pack ? communityWorldAssetDir(worldRef as CommunityPackWorld) : deps.communityBaseAssetDir;
    return `${dir}/frame.png`;
  }

  /**
   * The pieces hold their pictures themselves. If they took them from the frame's variables, the page would read
   * a megabyte of address anew whenever the frame moves, and an earthquake moves it sixty times a second.
   */
  function paintPieces(frame: HTMLElement, pieces: string, picture: string): void {
    for (const piece of frame.querySelectorAll<HTMLElement>(pieces)) piece.style.backgroundImage = picture;
  }

  function setSlices(frame: HTMLElement, slices: FrameSlices): void {
    for (const { property, side, pieces } of SLICE_TARGETS) {
      const picture = cssImage(deps.cssAssetUrl(slices[side]));
      frame.style.setProperty(property, picture);
      paintPieces(frame, pieces, picture);
    }
    frame.classList.add(ART_CLASS);
  }

  function clearSlices(frame: HTMLElement): void {
    for (const { property, pieces } of SLICE_TARGETS) {
      frame.style.removeProperty(property);
      paintPieces(frame, pieces, '');
    }
    frame.classList.remove(ART_CLASS);
  }

  const hasSlices = (frame: HTMLElement): boolean =>
    SLICE_TARGETS.every(({ property }) => frame.style.getPropertyValue(property));

  /** The element may have gone on to another world by the time its pictures are cut. */
  async function fillSlices(frame: HTMLElement, address: string): Promise<boolean> {
    const slices = await loadSlices(address).catch(() => null);
    if (frame.dataset.src !== address) return false;
    if (slices) setSlices(frame, slices);
    return true;
  }

  function reveal(frame: HTMLElement): void {
    frame.style.display = 'block';
    frame.style.opacity = '1';
    document.getElementById('game-canvas')?.style.setProperty(CANVAS_OFFSET, '-25px');
    deps.onResize();
  }

  function applyOpponent(worldRef: WorldRef): void {
    const frame = findOpponentFrame();
    if (!frame) return;
    const address = frameAsset(worldRef);
    if (frame.dataset.src !== address) clearSlices(frame);
    frame.dataset.src = address;
    frame.style.display = 'block';
    void fillSlices(frame, address);
  }

  return {
    loadSlices,
    cacheSize: slicer.cacheSize,
    frameAsset,
    applyOpponent,

    apply(worldRef) {
      const frame = findFrame();
      if (!frame) return;
      const address = frameAsset(worldRef);
      applyOpponent(deps.getOpponentWorldRef() ?? worldRef);
      if (frame.dataset.src !== address || !hasSlices(frame)) {
        frame.dataset.src = address;
        clearSlices(frame);
        void fillSlices(frame, address);
      }
      reveal(frame);
    },

    async ready(worldRef) {
      const frame = findFrame();
      if (!frame) return;
      const address = frameAsset(worldRef);
      frame.dataset.src = address;
      clearSlices(frame);
      if (await fillSlices(frame, address)) reveal(frame);
    },

    release() {
      slicer.release();
      for (const frame of [findFrame(), findOpponentFrame()]) {
        if (!frame) continue;
        delete frame.dataset.src;
        frame.style.display = 'none';
        clearSlices(frame);
      }
      document.getElementById('game-canvas')?.style.removeProperty(CANVAS_OFFSET);
    },
  };
}
