/*
 * Puts together what an anvil does to the board: breaking or damaging cells, falling as the
 * current piece, running chains and meeting a skull. The board actions come first, since the
 * impact view and the chains are built on them. The falling piece and the chains share one set of
 * ports for the grid, the piece, gravity and the start of a cascade, so they act on the same
 * board. Rewards and bomb reach come from the caller, which makes them available before the rest
 * of its composition exists.
 */
import {
  type AnvilBoardActionsDeps,
  createAnvilBoardActions,
} from '../../../game/blocks/anvil/board-actions';
import { addAnvilFallStrength, anvilCellResistance, cellKey } from '../../../game/blocks/anvil/cell';
import { type AnvilChainDeps, createAnvilChainSession } from '../../../game/blocks/anvil/chains';
import {
  type CurrentAnvilImpactDeps,
  createCurrentAnvilImpact,
} from '../../../game/blocks/anvil/current-impact';
import { createAnvilImpactView } from '../../../game/blocks/anvil/impact-view';
import { createCoopCellReports } from '../../../game/blocks/coop-cell-reports';
import { createAnvilSkullContact } from '../../../game/blocks/skull/anvil-contact';
import { extendPorts } from '../../../runtime/extend-ports';
import type { AnvilMechanisms, MatchEffectsComposition, MatchEffectsPorts } from './match-effects-types';

export function createAnvilMechanisms(
  api: MatchEffectsPorts,
  rewardsAndBombs: Pick<MatchEffectsComposition, 'bombBlastCellsForGroup' | 'revealBrickHiddenReward'>,
): AnvilMechanisms {
  const { _gameBoard: board, _boardLevelState: levelState, _runMode: runMode } = api;
  // The shared base of the actions, the falling impact and the chains, each of which adds its own
  // ports to it. A change here reaches all three.
  const anvilPorts = extendPorts(api, {
    getGrid: () => board.grid,
    getCols: () => api._boardDimensions.cols,
    getCurrent: () => board.current,
    // The blockers are collected for each run of gravity, so cells that became blocked since the
    // last run are taken into account.
    applyGravity: () => api.applyGravity({ blockers: api._currentGravityBlockers() }),
    // As after a push: the links resolve beside the piece that is falling by then.
    startCascade() {
      // Only leaves a request in the pushed board state; no matches are resolved within this call.
      api._pushedBoardState.pendingBoardMatch = true;
      api._pushedBoardState.settleReadyAt = 0;
    },
  });

  // `satisfies` checks the added ports against what the actions accept, without changing their
  // inferred types. As the type is partial, it does not check that the set is complete.
  const actions = createAnvilBoardActions(
    extendPorts(anvilPorts, {
      position: api.cellPos,
      createDamagedBrick: api.createFixedBrickDamagedGroup,
      addToScene: (obj) => void api.scene.add(obj),
      clearLavaHeat: api._clearLavaHeatBeforeCellRemoval,
      killBlock: api._killBlockEffect,
      revealBrickHiddenReward: rewardsAndBombs.revealBrickHiddenReward,
      blastCellsForGroup: rewardsAndBombs.bombBlastCellsForGroup,
      // Read at each call, so the actions see the blast objects that exist at that moment.
      getBombBlastObjects: () => api._bombBlastOverlay.objects,
      getBombRadiusBonus: () => api._cardState.bombRadiusBonus,
      coopCellChanges: createCoopCellReports(api),
    } satisfies Partial<AnvilBoardActionsDeps>),
  );
  const impactView = createAnvilImpactView({
    // A row outside the grid gives undefined instead of throwing, so the view can ask about cells
    // beyond the edge.
    getCell: (row, col) => board.grid[row]?.[col],
    breakSoftCell: actions.breakAnvilSoftCell,
    damageResistantCell: actions.damageResistantCell,
  });

  const fallingImpact = createCurrentAnvilImpact(
    extendPorts(anvilPorts, {
      // Writes to the same board object that `getCurrent` reads, so the next read already gives
      // the new piece, or none.
      setCurrent(piece) {
        board.current = piece;
      },
      getGhost: () => board.ghostObj,
      // Only forgets the ghost; its object is not taken out of the scene here.
      clearGhost() {
        board.ghostObj = null;
      },
      setLastPlacedCol(col) {
        levelState.lastPlacedCol = col;
      },
      clearCurrentPushBlockedTilt: api._clearCurrentPushBlockedTilt,
      syncHeldFastDrop: api._syncHeldFastDrop,
      coopMode: () => runMode.coop,
      coopState: () => api._coopSessionState,
      ensureCoopBoardCellIds: api._coopEnsureBoardCellIds,
      setCoopOwnershipHalo: api._setCoopOwnershipHalo,
      coopSend: api._coopSend,
    } satisfies Partial<CurrentAnvilImpactDeps>),
  );

  // The game ends only if nothing steps in: a skull death already resolved for a rival's anvil, a
  // shield count above zero or a protected skull object each prevent it. The values are asked for
  // at contact, so a card that ends before then no longer counts by itself.
  const meetSkull = createAnvilSkullContact({
    resolveVersusInvaderSkullDeath: (anvil, skull) =>
      api._resolveSettledVersusInvaderSkullDeath(anvil, skull),
    skullShieldCount: () => api._cardState.skullShieldCount,
    isProtectedObject: (skull) => api._skullShieldRetention.isProtectedObject(skull),
    triggerSkullGameOver: (skull) => api.triggerSkullGameOver(skull),
  });
  const chains = createAnvilChainSession(
    extendPorts(anvilPorts, {
      ...actions,
      // The field holds a cascade or null, and the chains only need to know whether there is one.
      isResolvingCombo: () => Boolean(levelState.resolvingCombo),
      findGridCellRef: api._findGridCellRef,
      isRunning: () => runMode.running,
      createAnvilResistanceImpactFx: impactView.create,
      updateAnvilResistanceImpactFx: impactView.update,
      triggerAnvilSkullGameOver: meetSkull,
    } satisfies Partial<AnvilChainDeps>),
  );

  // The same `meetSkull` and impact functions go to the chains and out as ports, so a contact is
  // judged alike wherever it is found.
  return {
    _anvilChains: chains,
    activateAnvilBelow: chains.activateAnvilBelow,
    updateAnvilSequences: chains.updateAnvilSequences,
    resolveBoardAnvilImpactsIfSettled: chains.resolveBoardAnvilImpactsIfSettled,
    addCurrentAnvilFallStrength: fallingImpact.addFallStrength,
    resolveCurrentAnvilImpact: fallingImpact.resolve,
    shouldAnimateAnvilResistanceImpact: fallingImpact.shouldAnimate,
    placeCurrentAnvilOnBoard: fallingImpact.placeOnBoard,
    createAnvilResistanceImpactFx: impactView.create,
    updateAnvilResistanceImpactFx: impactView.update,
    detonateBombCellByAnvil: actions.detonateBombCellByAnvil,
    triggerAnvilSkullGameOver: meetSkull,
    anvilCellResistance,
    addAnvilFallStrength,
    cellKey,
  };
}
