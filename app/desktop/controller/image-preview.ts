/**
 * Shrinks an image to a PNG data URL and reports the original's size; for a map it also judges
 * shape, size and transparency. Both the thumbnail and the verdict come from the original bytes,
 * so scaling can't change the verdict. Bytes that sharp can't read end in NO_IMAGE, not in an
 * error.
 */
const THUMBNAIL = { width: 420, height: 260 };
const MAP_RULES = { minWidth: 600, minHeight: 600, minTransparentRatio: 0.05 };
const OPAQUE_FROM = 250;

export interface ImagePreview {
  width: number;
  height: number;
  dataUrl: string;
  mapValidation?: ReturnType<typeof judgeMap>;
}

export const NO_IMAGE: ImagePreview = { width: 0, height: 0, dataUrl: '' };

function judgeMap(width: number, height: number, alphas: Uint8Array) {
  let transparent = 0;
  // Alpha from 250 up counts as opaque, so a pixel at 252 doesn't add to the transparent share.
  for (const alpha of alphas) if (alpha < OPAQUE_FROM) transparent++;
  const transparentRatio = transparent / Math.max(1, alphas.length);
  const square = width === height;
  const minSize = width >= MAP_RULES.minWidth && height >= MAP_RULES.minHeight;
  const transparency = transparentRatio >= MAP_RULES.minTransparentRatio;
  return {
    square,
    minSize,
    transparency,
    transparentRatio,
    ...MAP_RULES,
    valid: square && minSize && transparency,
  };
}

/** Decodes from bytes and not from the file, so that an SVG can't draw the files beside it. */
export async function previewImage(content: Buffer, isMap: boolean): Promise<ImagePreview> {
  try {
    // Loaded inside the try, so that a sharp that can't load also ends in NO_IMAGE.
    const { default: sharp } = await import('sharp');
    const { width, height } = await sharp(content).metadata();
    // The leading 1 keeps small images from growing. 1680 × 520 gives min(1, 0.25, 0.5) = 0.25, so
    // 420 × 130.
    const scale = Math.min(1, THUMBNAIL.width / Math.max(1, width), THUMBNAIL.height / Math.max(1, height));
    const scaled = (size: number) => Math.max(1, Math.round(size * scale));
    const thumbnail = await sharp(content)
      .resize(scaled(width), scaled(height), { fit: 'fill' })
      .png()
      .toBuffer();
    const preview = { width, height, dataUrl: `data:image/png;base64,${thumbnail.toString('base64')}` };
    if (!isMap) return preview;
    // An image without alpha gets an opaque channel here, so its ratio is 0 and it fails on
    // transparency.
    const alphas = await sharp(content).ensureAlpha().extractChannel('alpha').raw().toBuffer();
    return { ...preview, mapValidation: judgeMap(width, height, alphas) };
  } catch {
    return NO_IMAGE;
  }
}
