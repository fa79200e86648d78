// Runs last before the entry module, so that the editor's terms are there when the game asks for them.
import { QV_EDITOR_TERMS } from '../legal/editor-terms';

Object.assign(window, { QV_EDITOR_TERMS });
