/** Has another go at each picture that didn't load: the browser itself tries only once. */
export function reloadFailedPictures(document: Pick<Document, 'querySelectorAll'>): void {
  for (const image of document.querySelectorAll('img')) {
    const source = image.getAttribute('src');
    if (source && image.complete && image.naturalWidth === 0) image.src = source;
  }
}
