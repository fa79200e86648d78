/*
 * Checks a chosen picture and redraws it on a canvas as the background's JPEG or the map's PNG.
 * Type and byte size are judged first, from the file alone; only then is it decoded, measured,
 * drawn and encoded. Both paths share one wrapper, which turns failures into a refusal and drops
 * the result once `isCurrent` says that the request is outdated. The size of the background is
 * worked out by two functions without a canvas, one for drawings that name no size and one for
 * cropping and scaling.
 */
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';

export const WORLD_MAP_SIZE = 600;
export const WORLD_MAP_MIN_TRANSPARENT_RATIO = 0.05;
export const MAX_RASTER_BYTES = 20 * 1024 * 1024;

const MAX_SVG_BYTES = 32 * 1024;
const FRAME = { width: 1920, height: 1080 };
const JPEG_QUALITY = 0.72;
/**
 * The value may hold no "%", as a percentage says nothing about the drawing's own size. The space
 * before the name keeps `stroke-width` from matching.
 */
const SVG_OWN_SIZE = /<svg\b[^>]*\s(?:width|height)\s*=\s*["'][^%"']+["']/;
/**
 * Skips the first two numbers of the viewBox, which may be negative, and captures width and
 * height. Commas and spaces both separate.
 */
const SVG_PROPORTIONS = /<svg\b[^>]*\sviewBox\s*=\s*["']\s*[^\s,]+[\s,]+[^\s,]+[\s,]+([\d.]+)[\s,]+([\d.]+)/;
const SVG_STRETCHES = /<svg\b[^>]*\spreserveAspectRatio\s*=\s*["']\s*none\b/;
/**
 * Alpha runs from 0 to 255. Values from 250 up count as opaque, so a barely visible softness
 * doesn't pass for transparency.
 */
const OPAQUE_FROM = 250;
/** Scaling a width to 1920 may give 1919.999…, which must not cost a whole unit. */
const ROUNDING_SLACK = 1e-6;

export interface WorldImage {
  file: File;
  dataUrl: string;
}

export interface WorldImageRefusal {
  error: 'type' | 'tooLarge' | 'square' | 'small' | 'alpha' | 'process';
  /** With `tooLarge`: the limit, as the player reads it. */
  limit?: string;
}

/** Null without a file, and for a request that is no longer current. */
export type WorldImageResult = WorldImage | WorldImageRefusal | null;

export interface WorldImageFilesDeps {
  document: Pick<Document, 'createElement'>;
  Image: RuntimeWindow['Image'];
  File: typeof File;
  URL: Pick<typeof URL, 'createObjectURL' | 'revokeObjectURL'>;
  mapSize?: number;
  minTransparentRatio?: number;
}

/** Tests a chosen picture and brings it into the form that is uploaded. Nothing here rejects. */
export interface WorldImageFiles {
  /** A JPEG of at most 1920 × 1080. */
  background(
    file: File | null | undefined,
    isCurrent: () => boolean,
    options?: { cropTo16By9?: boolean },
  ): Promise<WorldImageResult>;
  /** A square PNG with real transparency. */
  map(file: File | null | undefined, isCurrent: () => boolean): Promise<WorldImageResult>;
}

/**
 * For a drawing without a size, browsers report 0 or a made-up one within 300 × 150. It gets all the room that its
 * proportions leave it. Null for one that has a size.
 */
export function sizeOfUnsized(svg: string) {
  // A drawing may hold others, with sizes of their own.
  const [outermost = ''] = /<svg\b[^>]*/.exec(svg) ?? [];
  if (SVG_OWN_SIZE.test(outermost)) return null;
  const [, width, height] = SVG_PROPORTIONS.exec(outermost)?.map(Number) ?? [];
  // A missing or zero proportion can't be divided by, and a stretching drawing has none to keep.
  // Both get the whole frame, as the shared object itself, which callers must not change.
  if (!width || !height || SVG_STRETCHES.test(outermost)) return FRAME;
  // The tighter side decides, and small drawings grow: 9 × 9 is scaled by 120 to 1080 × 1080.
  const scale = Math.min(FRAME.width / width, FRAME.height / height);
  return { width: width * scale, height: height * scale };
}

/** The part of a picture that becomes the background, and the size that it gets. It never grows. */
export function backgroundFrame(sourceWidth: number, sourceHeight: number, cropTo16By9: boolean) {
  // Finds the largest 16:9 part, which `region` then centres. 4000 × 3000 keeps its width and 2250
  // of its height, with 375 cut off above and below.
  const cropWidth = cropTo16By9 ? Math.min(sourceWidth, (sourceHeight * 16) / 9) : sourceWidth;
  const cropHeight = cropTo16By9 ? (cropWidth * 9) / 16 : sourceHeight;
  const scale = Math.min(1, FRAME.width / cropWidth, FRAME.height / cropHeight);
  // Counting whole units of 16 × 9 keeps the proportions exact, where rounding each side alone
  // could miss them. 1000 × 1000 is cropped to 1000 × 562.5 and gives 62 units: 992 × 558.
  const units = Math.max(1, Math.floor((cropWidth * scale) / 16 + ROUNDING_SLACK));
  return {
    region: [(sourceWidth - cropWidth) / 2, (sourceHeight - cropHeight) / 2, cropWidth, cropHeight] as const,
    width: cropTo16By9 ? 16 * units : Math.max(1, Math.round(cropWidth * scale)),
    height: cropTo16By9 ? 9 * units : Math.max(1, Math.round(cropHeight * scale)),
  };
}

export function createWorldImageFiles(deps: WorldImageFilesDeps): WorldImageFiles {
  const { mapSize = WORLD_MAP_SIZE, minTransparentRatio = WORLD_MAP_MIN_TRANSPARENT_RATIO } = deps;

  async function decode(file: File): Promise<HTMLImageElement> {
    const address = deps.URL.createObjectURL(file);
    try {
      // The `await` matters: without it, `finally` would revoke the address before the picture has
      // loaded.
      return await new Promise((resolve, reject) => {
        const image = new deps.Image();
        image.onload = () => resolve(image);
        image.onerror = reject;
        image.src = address;
      });
    } finally {
      deps.URL.revokeObjectURL(address);
    }
  }

  // The size is set before the context's settings, since changing a canvas's size resets them.
  // Without a context it throws, which `normalize` turns into a refusal.
  function blankCanvas(width: number, height: number, settings?: CanvasRenderingContext2DSettings) {
    const canvas = Object.assign(deps.document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d', settings);
    if (!context) throw new Error('No canvas to draw on');
    context.imageSmoothingQuality = 'high';
    return { canvas, context };
  }

  async function encode(canvas: HTMLCanvasElement, name: string, type: string, quality?: number) {
    // `toBlob` reports failure as null and doesn't throw, hence the check. File and data URL are
    // encoded with the same type and quality.
    const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
    if (!blob) throw new Error('The picture could not be encoded');
    return { file: new deps.File([blob], name, { type }), dataUrl: canvas.toDataURL(type, quality) };
  }

  async function normalize(
    file: File,
    isCurrent: () => boolean,
    convert: (image: HTMLImageElement) => Promise<WorldImageResult>,
  ): Promise<WorldImageResult> {
    try {
      const image = await decode(file);
      // Asked again after each wait, because another file may have been chosen meanwhile. An
      // outdated request ends in null, even if it failed, so it can't show an error over the newer
      // one.
      if (!isCurrent()) return null;
      const result = await convert(image);
      return isCurrent() ? result : null;
    } catch {
      return isCurrent() ? { error: 'process' } : null;
    }
  }

  function transparentRatio(image: HTMLImageElement): number {
    const { naturalWidth: width, naturalHeight: height } = image;
    // Drawn at full size on a canvas of its own, so each pixel of the source counts once.
    const { context } = blankCanvas(width, height, { willReadFrequently: true });
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, width, height);
    let transparent = 0;
    // Each pixel takes four bytes with alpha as the last, so the index goes 3, 7, 11. At 600 × 600
    // and a ratio of 0.05, 18,000 such pixels are needed.
    for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha] < OPAQUE_FROM) transparent++;
    return transparent / Math.max(1, width * height);
  }

  return {
    async background(file, isCurrent, { cropTo16By9 = false } = {}) {
      if (!file) return null;
      // Type or ending is enough, since a file's type can be empty. Drawings have the much lower
      // limit on bytes.
      const isSvg = file.type === 'image/svg+xml' || /\.svg$/i.test(file.name);
      const isRaster = /^image\/(jpe?g|png)$/i.test(file.type) || /\.(jpe?g|png)$/i.test(file.name);
      if (!isSvg && !isRaster) return { error: 'type' };
      if (file.size > (isSvg ? MAX_SVG_BYTES : MAX_RASTER_BYTES))
        return { error: 'tooLarge', limit: isSvg ? '32 KB' : '20 MB' };

      return normalize(file, isCurrent, async (image) => {
        // The text is read for drawings only. Its size goes before the one that the browser
        // reports, and a reported 0 falls back to the frame.
        const given = isSvg ? sizeOfUnsized(await file.text()) : null;
        const { region, width, height } = backgroundFrame(
          given?.width ?? (image.naturalWidth || FRAME.width),
          given?.height ?? (image.naturalHeight || FRAME.height),
          cropTo16By9,
        );
        const { canvas, context } = blankCanvas(width, height);
        // JPEG has no transparency, and clear parts would turn black without a white ground.
        context.fillStyle = '#ffffff';
        context.fillRect(0, 0, width, height);
        // A drawing without a size of its own has no region to name.
        if (cropTo16By9) context.drawImage(image, ...region, 0, 0, width, height);
        else context.drawImage(image, 0, 0, width, height);
        return encode(canvas, 'background.jpg', 'image/jpeg', JPEG_QUALITY);
      });
    },

    async map(file, isCurrent) {
      if (!file) return null;
      if (file.type !== 'image/png' && !/\.png$/i.test(file.name)) return { error: 'type' };
      if (file.size > MAX_RASTER_BYTES) return { error: 'tooLarge', limit: '20 MB' };

      return normalize(file, isCurrent, async (image) => {
        // From cheap to costly: the pixels are read last. Once the picture is known to be square,
        // its width alone tells whether it is large enough.
        if (image.naturalWidth !== image.naturalHeight) return { error: 'square' };
        if (image.naturalWidth < mapSize) return { error: 'small' };
        if (transparentRatio(image) < minTransparentRatio) return { error: 'alpha' };
        // Larger maps are scaled down to the fixed size. The canvas isn't filled first, so the
        // transparency is kept in the PNG.
        const { canvas, context } = blankCanvas(mapSize, mapSize);
        context.drawImage(image, 0, 0, mapSize, mapSize);
        return encode(canvas, 'map.png', 'image/png');
      });
    },
  };
}
