/** Has another go at each picture that didn't load: the browser itself tries only once. */
export function reloadFailedPictures(document: Pick<Document, 'querySelectorAll'>): void {
  for (const image of document.querySelectorAll('img')) {
    const source = image.getAttribute('src');
    if (source && image.complete && image.naturalWidth === 0) image.src = source;
  }
  // A backdrop doesn't tell whether it has loaded. One that has is taken from the page's memory again.
  for (const { style } of document.querySelectorAll<HTMLElement>('[style*="url("]')) {
    const backdrop = style.backgroundImage;
    if (!backdrop.includes('url(') || backdrop.includes('url("data:')) continue;
    style.backgroundImage = 'none';
    style.backgroundImage = backdrop;
  }
}
