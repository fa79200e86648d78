import { createFadingSection } from '../runtime/fading-section';
import { SETTINGS_MARKUP } from './settings-markup';

/** As long as the screen takes to fade out. */
const SETTINGS_FADE_MS = 600;

function build(document: Document): HTMLElement {
  const section = document.createElement('section');
  section.id = 'settings-screen';
  section.setAttribute('data-i18n-aria', 'settings.title');
  section.innerHTML = SETTINGS_MARKUP;
  // The button says it in words as well.
  const credits = section.querySelector('#btn-settings-credits img');
  credits?.addEventListener('error', () => credits.remove());
  document.getElementById('start-screen')?.append(section);
  return section;
}

export const { mount: mountSettingsView, release: releaseSettingsView } = createFadingSection(
  build,
  SETTINGS_FADE_MS,
);
