const FALLBACK_ORDER = ['en', 'es', 'zh-CN'];

/** The text of a record that carries its own languages: the asked one, else the first that isn't blank. */
export function localizeContentText(value: unknown, language: string): string {
  if (typeof value === 'string') return value;
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return '';
  const texts = value as Record<string, unknown>;
  const preferred = language === 'zh' ? 'zh-CN' : language;
  for (const key of [preferred, ...FALLBACK_ORDER]) {
    const text = Object.hasOwn(texts, key) ? texts[key] : undefined;
    if (typeof text === 'string' && text.trim()) return text;
  }
  return '';
}
