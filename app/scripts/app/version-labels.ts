const WORDS: Record<string, string> = { es: 'Versión', 'zh-CN': '版本' };

/** Writes the build version, in the player's language, wherever the page shows it. */
export function renderVersionLabels(document: Document, language: string, version: string): void {
  const text = `${WORDS[language] ?? 'Version'} ${version}`;
  for (const element of document.querySelectorAll('[data-version-label]')) element.textContent = text;
}
