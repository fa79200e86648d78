export type FillValues = Readonly<Record<string, string | number>>;

const PLACEHOLDER = /\{(\w+)\}/g;

/**
 * Puts values into a text's `{name}` placeholders, for use as plain text. Values are taken literally:
 * a player called "{n}" or "$&" shows as just that.
 */
export function fillText(text: string, values: FillValues): string {
  return text.replace(PLACEHOLDER, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/**
 * The same for a text that goes in as markup: `values` are escaped, `markup` (our own key caps, say) is not.
 */
export function fillMarkup(text: string, values: FillValues, markup: FillValues = {}): string {
  const escaped = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, escapeMarkup(value)]),
  );
  return fillText(text, { ...escaped, ...markup });
}

function escapeMarkup(value: string | number): string {
  return String(value)
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;');
}
