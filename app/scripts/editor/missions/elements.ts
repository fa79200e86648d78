/*
 * Makes an undraggable image, decorative unless an alt text is given.
 */
import { node } from '../../runtime/node';

export const picture = (document: Document, className: string, src: string, alt = ''): HTMLImageElement =>
  Object.assign(node(document, 'img', className), { src, alt, draggable: false });
