import { PORTAL_ROT_SPEED, portalPulseScale } from '../../../rules/block-catalog';
import type { SceneObject } from '../../board/types';

/** One portal that is closing. Times in seconds. */
export interface PortalClosing {
  obj: SceneObject;
  elapsed: number;
  duration: number;
  gridRow?: number;
  gridCol?: number;
  /** The portal's cell leaves the board only when the portal has closed. */
  deferGridRemoval: boolean;
}

export interface PortalCloseDeps {
  /** Keeps the portal's glow in step. */
  updateGlow(obj: SceneObject): void;
  removeObject(obj: SceneObject): void;
  onDeferredRemoval(closing: PortalClosing): void;
}

export interface PortalCloseView {
  start(
    obj: SceneObject,
    options?: Partial<Pick<PortalClosing, 'gridRow' | 'gridCol' | 'deferGridRemoval'>>,
  ): void;
  /** Once per gameplay frame; `delta` in seconds. */
  update(delta: number): void;
  /** Takes every closing portal off the scene at once. */
  clear(): void;
  /** The live list. */
  snapshot(): readonly PortalClosing[];
  /** Forgets the portals and leaves the scene alone. */
  detach(): void;
  restore(saved: readonly PortalClosing[] | null | undefined): void;
  active(): boolean;
  /** Whether a cell of the board waits for its portal to close. */
  hasDeferredRemoval(): boolean;
}

const CLOSE_SECONDS = 0.5;

export function createPortalCloseView(deps: PortalCloseDeps): PortalCloseView {
  let closings: PortalClosing[] = [];

  /** Answers whether the portal has closed. */
  function advance(closing: PortalClosing, delta: number): boolean {
    const { obj } = closing;
    closing.elapsed += delta;
    const progress = Math.min(1, closing.elapsed / closing.duration);
    obj.rotation.z += delta * PORTAL_ROT_SPEED * (1 + 2 * progress);
    obj.scale.setScalar(Math.max(0.001, portalPulseScale(obj.rotation.z, (1 - progress) ** 2)));
    deps.updateGlow(obj);
    return progress >= 1;
  }

  return {
    start(obj, { gridRow, gridCol, deferGridRemoval = false } = {}) {
      closings.push({ obj, elapsed: 0, duration: CLOSE_SECONDS, gridRow, gridCol, deferGridRemoval });
    },
    update(delta) {
      for (let index = closings.length - 1; index >= 0; index--) {
        const closing = closings[index];
        if (!advance(closing, delta)) continue;
        closings.splice(index, 1);
        deps.removeObject(closing.obj);
        if (closing.deferGridRemoval) deps.onDeferredRemoval(closing);
      }
    },
    clear() {
      for (const { obj } of closings) deps.removeObject(obj);
      closings = [];
    },
    snapshot: () => closings,
    detach() {
      closings = [];
    },
    restore(saved) {
      closings = [...(saved ?? [])];
    },
    active: () => closings.length > 0,
    hasDeferredRemoval: () => closings.some((closing) => closing.deferGridRemoval),
  };
}
