import type { StagePoint } from '../../../game/render/stage-projection';
import { slotY } from '../../../rules/slot-center';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

export interface PartnerPlaceDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  /** The middle of the partner's falling piece, in the scene. */
  partnerPiece(): { x: number; y: number } | null | undefined;
  stagePointFromWorld(x: number, y: number): StagePoint;
}

export interface PartnerPlace {
  element: HTMLElement;
  release(): void;
}

const HALF_PIECE = 0.5;
/** A bubble of two lines has no room over a piece that is higher up on the stage. */
const BUBBLE_ROOM = 80;

/** Lies over the partner's falling piece and goes with it. Between two pieces it stays where the last one was. */
export function openPartnerPlace(deps: PartnerPlaceDeps): PartnerPlace {
  const element = deps.document.createElement('div');
  element.className = 'coop-partner-place';
  deps.document.getElementById('stage')?.append(element);
  let middle = { x: 0, y: slotY(0) };
  let frame = 0;

  function follow(): void {
    const piece = deps.partnerPiece();
    if (piece) middle = { x: piece.x, y: piece.y };
    const top = deps.stagePointFromWorld(middle.x, middle.y + HALF_PIECE);
    const bottom = deps.stagePointFromWorld(middle.x, middle.y - HALF_PIECE);
    element.style.left = `${top.x}px`;
    element.style.top = `${top.y}px`;
    element.style.height = `${bottom.y - top.y}px`;
    element.classList.toggle('is-high', top.y < BUBBLE_ROOM);
    frame = deps.requestFrame(follow);
  }

  follow();
  return {
    element,
    release() {
      deps.cancelFrame(frame);
      element.remove();
    },
  };
}
