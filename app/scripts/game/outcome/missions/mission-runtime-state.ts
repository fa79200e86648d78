/*
 * Keeps the mission list and the id counter in one closure; a reset empties the list but lets the
 * ids run on.
 */
import type { Mission, MissionState } from '../types';

export function createMissionRuntimeState(): MissionState {
  let missions: Mission[] = [];
  let uid = 0;
  return {
    get currentMissions() {
      return missions;
    },
    set currentMissions(next) {
      missions = Array.isArray(next) ? next : [];
    },
    get uid() {
      return uid;
    },
    set uid(next) {
      uid = Math.max(0, Number(next) || 0);
    },
    nextUid: () => uid++,
    reset() {
      missions = [];
    },
  };
}
