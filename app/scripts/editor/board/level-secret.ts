import type { EditorLevelSettings } from '../document/types';

export function editorLevelHasSecret(level: Pick<EditorLevelSettings, 'secret'> | null | undefined): boolean {
  const secret = level?.secret;
  return Object.keys(secret?.pattern ?? {}).length > 0 || Object.keys(secret?.rewards ?? {}).length > 0;
}
