import { _editorCloneJson } from '../document/records';
import { clearEditorLocalizedText, setEditorLocalizedText } from '../document/text-edits';
import type { EditorLevel } from '../document/types';

const TITLE_FIELDS = ['title', 'name', 'label', '_textEdits'] as const;

export function writeLevelTitle(level: EditorLevel, title: string, language: string): void {
  if (title) setEditorLocalizedText(level, 'title', title, language);
  else clearEditorLocalizedText(level, 'title');
  clearEditorLocalizedText(level, 'name');
  clearEditorLocalizedText(level, 'label');
}

/** Answers a function that puts the title back as it is now, into whichever record holds the level by then. */
export function rememberLevelTitle(source: EditorLevel): (level: EditorLevel) => void {
  const { title, name, label, _textEdits } = source;
  const remembered = _editorCloneJson({ title, name, label, _textEdits });
  const order = Object.keys(source);

  return (level) => {
    for (const field of TITLE_FIELDS) delete level[field];
    const members = Object.getOwnPropertyDescriptors(Object.assign(level, _editorCloneJson(remembered)));
    // The history compares JSON texts: with its members in another order the level would count as changed.
    for (const key of new Set([...order, ...Object.keys(level)])) {
      const member = members[key];
      if (member && Reflect.deleteProperty(level, key)) Object.defineProperty(level, key, member);
    }
  };
}
