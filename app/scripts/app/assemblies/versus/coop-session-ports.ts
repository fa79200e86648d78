/*
 * Collects the ports that the co-op parts have in common, so that each can spread or pick them
 * instead of wiring its own. Most entries are closures that read `api` when called and so follow
 * the current board, player and lobby. The few passed on as plain references are read right here
 * and must already be on `api`.
 */
import type { BlockType, BoardCell, SceneObject } from '../../../game/board/types';
import { partnerIndexOf } from '../../../game/coop/wire/packets';
import { blockLook } from '../../../game/render/block-look';
import { lobbyChallenges } from '../../../runtime/lobby-window';
import type { CoopRuntimeCompositionPorts } from '../../ports/coop-runtime';

/** What several of the co-op sessions ask for under the same name. */
export function coopSessionPorts(api: CoopRuntimeCompositionPorts) {
  const { _coopSessionState: state } = api;
  return {
    state,
    rememberEvent: state.rememberEvent,
    isCoop: () => api._runMode.coop,
    ownId: () => api._identity.googleUser?.sub ?? '',
    peerIndex: () => partnerIndexOf(state.playerIndex),
    randomUUID: () => api.crypto.randomUUID(),
    now: () => api.performance.now(),
    // Takes the lobby's server clock if there is one, else the local wall clock. It can't be
    // compared with `now`, which counts from the page's own time origin.
    networkNow: () => lobbyChallenges(api.window)?.serverNow?.() ?? Date.now(),

    current: () => api._gameBoard.current,
    grid: () => api._gameBoard.grid,
    cols: () => api._boardDimensions.cols,

    createBlockGroup: (type: BlockType, details: { brickColor?: string }) =>
      api.createBlockGroup(type, details),
    addToScene: (obj: SceneObject) => void api.scene.add(obj),
    removeSceneObject: api.removeSceneObject,
    killBlockEffect: api._killBlockEffect,
    // The front mesh is looked up at each call, so a caller needs to hand over only the block and
    // the angle.
    setVisualRotation: (obj: SceneObject, radians: number) =>
      api._setBlockVisualRotation(obj, blockLook(obj).blockFrontMesh, radians),
    clearLavaHeatBeforeRemoval: (cell: BoardCell) => api._clearLavaHeatBeforeCellRemoval(cell),
    setOwnershipHalo: api._setCoopOwnershipHalo,
    playMatchSound: () => api.playMatchSound(),
    playAirImpactSound: api.playCoopAirImpactSound,
  };
}

/**
 * Derived from the function, so a new entry above is in the type at once.
 */
export type CoopSessionPorts = ReturnType<typeof coopSessionPorts>;
