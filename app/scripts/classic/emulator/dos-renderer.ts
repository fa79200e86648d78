/*
 * Copies each frame into an ImageData of the emulator's own size and paints it whole; a change of
 * size replaces that buffer and resizes the canvas with it.
 */
import type { CommandInterface } from 'emulators';

/** Shows the emulator's frames on the canvas, pixel for pixel. The page's style stretches it. */
export function createDosRenderer(
  canvas: HTMLCanvasElement,
  instance: Pick<CommandInterface, 'width' | 'height' | 'events'>,
): void {
  const context = canvas.getContext('2d', { alpha: false })!;
  let image: ImageData;

  function resize(width: number, height: number): void {
    canvas.width = width;
    canvas.height = height;
    image = context.createImageData(width, height);
  }

  // Takes RGBA as it is and widens RGB, with full opacity: pixel 2 goes from bytes 6 to 8 into
  // bytes 8 to 11.
  function draw(rgb: Uint8Array | null, rgba: Uint8Array | null): void {
    const pixels = image.data;
    if (rgba) pixels.set(rgba);
    else if (!rgb) return;
    else {
      for (let from = 0, to = 0; to < pixels.length; from += 3, to += 4) {
        pixels[to] = rgb[from];
        pixels[to + 1] = rgb[from + 1];
        pixels[to + 2] = rgb[from + 2];
        pixels[to + 3] = 255;
      }
    }
    context.putImageData(image, 0, 0);
  }

  // Makes the buffer before a frame can arrive, at 640 by 400 if the size is still 0.
  resize(instance.width() || 640, instance.height() || 400);
  instance.events().onFrameSize(resize);
  instance.events().onFrame(draw);
}
