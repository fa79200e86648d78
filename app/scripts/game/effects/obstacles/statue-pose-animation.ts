/*
 * Moves objects through short poses, frame by frame, and puts them back to rest. `play` records
 * the rest values, and each frame computes the pose from those and the elapsed time, so errors do
 * not add up. An object has at most one pose at a time. `stop` is the common way back to rest,
 * whether a pose ends, is replaced or is cleared.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { SceneObject } from '../../board/types';

/** A casting statue quivers, its victim twists, a new statue springs up. */
export type StatuePose = 'charge' | 'corrupt' | 'emerge';

export interface StatuePoseDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  now(): number;
}

export interface StatuePoseAnimation {
  play(obj: SceneObject | null | undefined, pose: StatuePose, durationMs: number): void;
  /** Ends every pose at once. */
  clear(): void;
}

interface RestPose {
  frame: number;
  pose: StatuePose;
  scaleX: number;
  scaleY: number;
  scaleZ: number;
  angle: number;
  y: number;
}

/**
 * The spring curve starts at 0; this floor keeps the scale from vanishing.
 */
const SMALLEST = 0.12;
const START_DEPTH = 0.22;

/** Shows the pose at `t` from 0 to 1. */
function strike(obj: SceneObject, rest: RestPose, t: number): void {
  let factor: number;
  let turn: number;
  if (rest.pose === 'emerge') {
    // Overshoots before it settles: the factor peaks at about 1.1 near t = 0.58 and is exactly 1
    // at t = 1.
    const u = t - 1;
    factor = Math.max(SMALLEST, 1 + 2.70158 * u ** 3 + 1.70158 * u ** 2);
    turn = Math.sin(3 * Math.PI * t) * (1 - t) * 0.1;
    obj.position.y = rest.y - (1 - t) * START_DEPTH;
  } else if (rest.pose === 'corrupt') {
    factor = 1 + 0.055 * Math.sin(7 * Math.PI * t) + 0.045 * t;
    turn = 0.045 * t * Math.sin(9 * Math.PI * t);
  } else {
    // The swell is over at t = 1 / 1.7, about 0.59; the statue then holds practically still.
    const charge = Math.sin(Math.min(1, 1.7 * t) * Math.PI);
    factor = 1 + 0.055 * charge;
    turn = 0.035 * charge * Math.sin(16 * Math.PI * t);
  }
  obj.scale.set(rest.scaleX * factor, rest.scaleY * factor, rest.scaleZ * factor);
  obj.rotation.z = rest.angle + turn;
}

export function createStatuePoseAnimation(deps: StatuePoseDeps): StatuePoseAnimation {
  const resting = new Map<SceneObject, RestPose>();

  function stop(obj: SceneObject): void {
    const rest = resting.get(obj);
    if (!rest) return;
    deps.cancelFrame(rest.frame);
    resting.delete(obj);
    obj.scale.set(rest.scaleX, rest.scaleY, rest.scaleZ);
    obj.rotation.z = rest.angle;
    // In the other poses the height is the board's: the object may have fallen meanwhile.
    if (rest.pose === 'emerge') obj.position.y = rest.y;
  }

  return {
    play(obj, pose, durationMs) {
      if (!obj) return;
      // Has to come before the rest values are read, or a half-played pose would be taken for the
      // rest.
      stop(obj);
      const { scale, rotation, position } = obj;
      const rest: RestPose = {
        frame: 0,
        pose,
        scaleX: scale.x,
        scaleY: scale.y,
        scaleZ: scale.z,
        angle: rotation.z,
        y: position.y,
      };
      resting.set(obj, rest);
      const startedAt = deps.now();
      const step = () => {
        // An object off the scene is let go without being restored, and no further frame is
        // requested.
        if (!obj.parent) {
          resting.delete(obj);
          return;
        }
        const t = Math.min(1, Math.max(0, deps.now() - startedAt) / durationMs);
        if (t >= 1) {
          stop(obj);
          return;
        }
        strike(obj, rest, t);
        rest.frame = deps.requestFrame(step);
      };
      // Applied at once, so the new statue is not drawn at full size before its first frame.
      if (pose === 'emerge') strike(obj, rest, 0);
      rest.frame = deps.requestFrame(step);
    },
    clear() {
      for (const obj of resting.keys()) stop(obj);
    },
  };
}
