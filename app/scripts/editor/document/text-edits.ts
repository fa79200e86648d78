import type { LocalizedContent } from '../../campaign/campaign-data-types';
import { _editorCloneJson, levelsOf } from './records';
import type { EditorId, EditorWorld, HasTextEdits, PendingTextEdit, TextField, TextLanguage } from './types';
import { coopConfig } from './variants';

/** A world, a level or a co-op variant. */
export type TextHolder = HasTextEdits & Partial<Record<TextField, LocalizedContent>>;

/** Tells the service in which languages a text was typed. Without `levelId` it is the world's own. */
export interface TextEdit extends PendingTextEdit {
  levelId?: EditorId;
  variant?: 'coopConfig';
  field: TextField;
}

const TEXT_FIELDS: readonly TextField[] = ['name', 'description', 'title', 'label', 'hint'];

const textLanguage = (code: string): TextLanguage => (code === 'es' || code === 'zh-CN' ? code : 'en');

export function setEditorLocalizedText(
  target: TextHolder,
  field: TextField,
  value: string,
  language = 'en',
): void {
  const sourceLanguage = textLanguage(language);
  const previous = target[field];
  const others = typeof previous === 'object' ? previous : target._textEdits?.[field]?.values;
  target[field] = { ...others, [sourceLanguage]: value };
  const values = { ...target._textEdits?.[field]?.values, [sourceLanguage]: value };
  target._textEdits = { ...target._textEdits, [field]: { sourceLanguage, values } };
}

/** Plain texts belong to the language that is saved with them, which may be another one by then. */
export function noteTextLanguage(
  target: TextHolder,
  texts: Partial<Record<TextField, unknown>>,
  language: string,
): void {
  const sourceLanguage = textLanguage(language);
  for (const field of TEXT_FIELDS) {
    const text = texts[field];
    if (typeof text === 'string')
      target._textEdits = {
        ...target._textEdits,
        [field]: { sourceLanguage, values: { [sourceLanguage]: text } },
      };
  }
}

export function clearEditorLocalizedText(target: TextHolder, field: TextField): void {
  delete target[field];
  delete target._textEdits?.[field];
  if (Object.keys(target._textEdits ?? {}).length === 0) delete target._textEdits;
}

/** A copy of the world in which each edited field is the plain text typed last, and the list of those edits. */
export function prepareEditorTextSave(source: EditorWorld): { world: EditorWorld; textEdits: TextEdit[] } {
  const world = _editorCloneJson(source);
  const textEdits: TextEdit[] = [];

  function collect(holder: TextHolder, path: Pick<TextEdit, 'levelId' | 'variant'>): void {
    const pending = Object.entries(holder._textEdits ?? {}) as [TextField, PendingTextEdit][];
    for (const [field, { sourceLanguage, values }] of pending) {
      if (!Object.hasOwn(holder, field)) continue;
      holder[field] = values[sourceLanguage];
      textEdits.push({ ...path, field, sourceLanguage, values });
    }
    delete holder._textEdits;
  }

  collect(world, {});
  for (const level of levelsOf(world)) {
    collect(level, { levelId: level.id });
    const variant = coopConfig(level);
    if (variant) collect(variant, { levelId: level.id, variant: 'coopConfig' });
  }
  return { world, textEdits };
}
