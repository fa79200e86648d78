export const LOADING_BAR_MARKUP =
  '<div class="qv-loading-bar"><div class="qv-loading-bar-inner"></div></div>';

/** Makes a text fit to stand in markup, also within double quotes. */
export const escapeMarkup = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');
