/** Where an arrow takes the selection. The two columns are stacks of bands, each a row of controls. */
import type { RoomView } from '../lobby-types';
import type { LobbyFocus } from '../screen/lobby-focus';
import { part } from '../screen/screen-parts';
import type { VersusLobbyView } from './lobby-view';

export interface LobbyArrowInputs
  extends Pick<
      VersusLobbyView,
      'root' | 'input' | 'scroll' | 'list' | 'emailLayer' | 'emailInput' | 'exitLayer' | 'back'
    >,
    Pick<
      LobbyFocus,
      'controls' | 'center' | 'nearest' | 'discoveryBands' | 'roomBands' | 'switchRoomTab' | 'focusControl'
    > {
  selected: HTMLElement | null;
  roomView: RoomView;
  emailMode: string;
}

interface Move {
  from: HTMLElement;
  vertical: boolean;
  step: -1 | 1;
}

/** Nothing leaves the selection where it is. */
type Destination = HTMLElement | undefined;

/** From outside the list, the count starts at its last control. */
export function neighbourAround(
  nodes: readonly HTMLElement[],
  from: HTMLElement | null | undefined,
  step: number,
): Destination {
  // The remainder and at() together wrap the index. With 3 nodes, a step of 1 from the last gives
  // 3 % 3 = 0, the first, and a step of -1 from the first gives -1, the last. From outside, a step
  // of 1 gives 0, the first. An empty list gives NaN, which at() reads as 0, so the answer is
  // undefined.
  return nodes.at(((from ? nodes.indexOf(from) : -1) + step) % nodes.length);
}

const controlsIn = (inputs: LobbyArrowInputs, selector: string) =>
  inputs.controls(part(inputs.root, selector));

function inEmailDialog({ from, vertical, step }: Move, inputs: LobbyArrowInputs): Destination {
  const { emailInput } = inputs;
  const modes = controlsIn(inputs, '.vs-email-modes');
  const footer = controlsIn(inputs, '.vs-email-dialog footer');
  // The field lies between the two rows: down leads to the last footer control, up to the mode in
  // use, or to the first mode if none matches.
  if (from === emailInput) {
    if (!vertical) return undefined;
    return step > 0
      ? footer.at(-1)
      : (modes.find((mode) => mode.dataset.emailMode === inputs.emailMode) ?? modes[0]);
  }
  const row = modes.includes(from) ? modes : footer;
  if (!vertical) return neighbourAround(row, from, step);
  // Only the step towards the field moves: down from the modes, up from the footer. The opposite
  // step stays put.
  return step === (row === modes ? 1 : -1) ? emailInput : undefined;
}

function fromBackHint({ vertical, step }: Move, inputs: LobbyArrowInputs): Destination {
  // Up returns to the first control of the lowest discovery band, and right crosses to the last
  // control of the room. The search input stands in when either is empty.
  if (vertical) return step < 0 ? (inputs.discoveryBands().at(-1)?.[0] ?? inputs.input) : undefined;
  return step > 0 ? (controlsIn(inputs, '.vs-room').at(-1) ?? inputs.input) : undefined;
}

/** Never to a row that is scrolled out of sight. */
function acrossToDiscovery(inputs: LobbyArrowInputs): HTMLElement {
  const { top, bottom } = inputs.scroll.getBoundingClientRect();
  // Controls outside the scrolling list are exempt from the check; a row counts as in sight when
  // its centre lies within the list's visible height.
  const inSight = (node: HTMLElement) => {
    const { y } = inputs.center(node);
    return !inputs.list.contains(node) || (y >= top && y <= bottom);
  };
  // The last control of each band is the candidate, and slice(-1) lets an empty band drop out.
  const ends = inputs.discoveryBands().flatMap((band) => band.slice(-1));
  return inputs.nearest(ends.filter(inSight), 'y') ?? inputs.input;
}

function inRoom({ from, vertical, step }: Move, inputs: LobbyArrowInputs): Destination {
  const bands = inputs.roomBands();
  const tabs = controlsIn(inputs, '.vs-room-tabs');
  if (tabs.includes(from)) {
    // The switch sees to the selection itself, so nothing is returned for moveFocus to act on.
    if (!vertical) inputs.switchRoomTab(tabs, step);
    return vertical && step > 0 ? (bands[1]?.[0] ?? inputs.back) : undefined;
  }

  const index = bands.findIndex((band) => band.includes(from));
  if (!vertical) {
    const band = bands[index] ?? [];
    // At the left end the index is -1, which an array answers with undefined, so the move crosses
    // to the other column. At the right end it stays.
    return band[band.indexOf(from) + step] ?? (step < 0 ? acrossToDiscovery(inputs) : undefined);
  }
  // Band 0 is treated as the row of tabs. From band 1 upwards, 1 - 1 = 0 leads to the tab of the
  // shown panel, not to the nearest tab.
  if (index + step <= 0) return tabs.find((tab) => tab.dataset.roomView === inputs.roomView) ?? tabs[0];
  const next = bands[index + step];
  return next ? inputs.nearest(next, 'x') : inputs.back;
}

function inDiscovery({ from, vertical, step }: Move, inputs: LobbyArrowInputs): Destination {
  const bands = inputs.discoveryBands();
  const index = bands.findIndex((band) => band.includes(from));
  const band = bands[index];
  if (!band) return undefined;

  if (vertical) {
    const next = bands[index + step];
    if (!next) return step > 0 ? inputs.back : undefined;
    const { action } = from.dataset;
    // A control with the same action is preferred, which keeps the selection in one column of
    // buttons even where rows hold different controls. Without a match the horizontally nearest
    // one wins.
    return next.find((node) => action && node.dataset.action === action) ?? inputs.nearest(next, 'x');
  }

  const beside = band[band.indexOf(from) + step];
  const onTab = from.matches('[data-view]');
  if (beside && onTab) {
    // Moving along the view tabs also opens the view. The focus is set before the click, and
    // undefined keeps moveFocus from setting it a second time.
    inputs.focusControl(beside);
    beside.click();
    return undefined;
  }
  if (beside || step < 0) return beside;
  const across = onTab
    ? controlsIn(inputs, '.vs-room-tabs')[0]
    : inputs.nearest(controlsIn(inputs, '.vs-room'), 'y');
  return across ?? inputs.back;
}

function destinationOf(key: string, inputs: LobbyArrowInputs): Destination {
  const { selected: from } = inputs;
  const scope = inputs.controls();
  // A selection that has left the current scope, for example when a dialog opened, starts again at
  // the first control.
  if (!from || !scope.includes(from)) return scope[0];
  const vertical = key === 'ArrowUp' || key === 'ArrowDown';
  const move: Move = { from, vertical, step: key === 'ArrowUp' || key === 'ArrowLeft' ? -1 : 1 };
  // The open layers are asked before the columns, the exit confirmation first. Its controls form a
  // single wrapping row, so up and down do nothing.
  if (!inputs.exitLayer.hidden) return vertical ? undefined : neighbourAround(scope, from, move.step);
  if (!inputs.emailLayer.hidden) return inEmailDialog(move, inputs);
  if (from === inputs.back) return fromBackHint(move, inputs);
  return from.closest('.vs-room') ? inRoom(move, inputs) : inDiscovery(move, inputs);
}

export function moveFocus(key: string, inputs: LobbyArrowInputs): void {
  const destination = destinationOf(key, inputs);
  if (destination) inputs.focusControl(destination);
}
