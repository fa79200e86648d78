// What the level screen loads together with its panel.
export { createEditorMissionDrag } from './chip-drag';
export { installMissionWizard } from './wizard/dialog';
export { mountMissionWizardView, releaseMissionWizardView } from './wizard/markup';
