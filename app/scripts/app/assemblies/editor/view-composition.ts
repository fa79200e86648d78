import type { EditorPorts } from './ports';
import { type EditorGridWiring, wireEditorGrid } from './view/grid';
import { type EditorLevelsWiring, wireEditorLevels } from './view/levels';
import { type EditorPaletteWiring, wireEditorPalette } from './view/palette';
import { type EditorSizingWiring, wireEditorSizing } from './view/sizing';
import { type EditorTooltipWiring, wireEditorTooltips } from './view/tooltips';
import { type EditorWorldWiring, wireEditorWorld } from './view/world';

/** What each visit's views are made from, and operations that reach the views of the current visit, if there is one. */
export type EditorViewRuntimeComposition = EditorWorldWiring &
  EditorLevelsWiring &
  EditorSizingWiring &
  EditorGridWiring &
  EditorTooltipWiring &
  EditorPaletteWiring;

/** The board stands by now; configuration and screens don't. */
export const createEditorViewRuntimeComposition = (api: EditorPorts): EditorViewRuntimeComposition => ({
  ...wireEditorWorld(api),
  ...wireEditorLevels(api),
  ...wireEditorSizing(api),
  ...wireEditorGrid(api),
  ...wireEditorTooltips(api),
  ...wireEditorPalette(api),
});
