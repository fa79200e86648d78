/*
 * Builds what the three tooltip modules need from one shared set of inputs. Two of them get an
 * extension of it with readers for the input mode or the help target, and the data module gets the
 * inputs themselves. The readers look the state up when called, so nothing has to be rebuilt when
 * it changes.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { EditorBlockTooltipDeps } from '../palette/block-tooltip';
import type { EditorBlockTooltipDataDeps } from '../palette/tooltip-data';
import type { EditorLevelActionTooltipDeps } from './action-tooltip';

/** Read at each call. */
interface TooltipState {
  readonly inputModeSession: { source(): string };
  readonly worldModalMedia: { readonly assetHelp: { readonly target: Element | null } | null } | null;
}

type ActionTooltipInputs = TooltipState &
  Omit<EditorLevelActionTooltipDeps, 'getControlInputSource' | 'getWorldAssetHelpTarget'>;
type BlockTooltipInputs = TooltipState & Omit<EditorBlockTooltipDeps, 'isControllerActive'>;

export type EditorTooltipInputs = ActionTooltipInputs & BlockTooltipInputs & EditorBlockTooltipDataDeps;

/** The bags inherit their members: don't spread them. */
export interface EditorTooltipRuntimeBundle {
  actionTooltip: EditorLevelActionTooltipDeps;
  tooltipData: EditorBlockTooltipDataDeps;
  blockTooltip: EditorBlockTooltipDeps;
}

export const createEditorActionTooltipRuntimePorts = (
  inputs: ActionTooltipInputs,
): EditorLevelActionTooltipDeps =>
  extendPorts(inputs, {
    getControlInputSource: () => inputs.inputModeSession.source(),
    // Without an open medium, a help entry or a target the answer is null, not undefined.
    getWorldAssetHelpTarget: () => inputs.worldModalMedia?.assetHelp?.target ?? null,
  });

/**
 * Only the source `gamepad` counts as an active controller; with any other text the answer is
 * false.
 */
export const createEditorBlockTooltipRuntimePorts = (inputs: BlockTooltipInputs): EditorBlockTooltipDeps =>
  extendPorts(inputs, { isControllerActive: () => inputs.inputModeSession.source() === 'gamepad' });

/**
 * `tooltipData` is the very object passed in, so a later change to the inputs shows there as well
 * as through the two extensions.
 */
export const createEditorTooltipRuntimeBundle = (
  inputs: EditorTooltipInputs,
): EditorTooltipRuntimeBundle => ({
  actionTooltip: createEditorActionTooltipRuntimePorts(inputs),
  tooltipData: inputs,
  blockTooltip: createEditorBlockTooltipRuntimePorts(inputs),
});
