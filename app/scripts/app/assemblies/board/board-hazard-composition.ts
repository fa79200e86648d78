/*
 * Builds the hazards of the board, which are lava heat, its sizzle, the frost trail, crate
 * collapse and cursed statues, and returns their methods under the names the ports use. Lava and
 * crates share one set of functions for breaking cells. The heat controller and its visuals need
 * each other: the controller keeps the time and cools cells through the visuals, and the visuals
 * are built from the controller's own methods. Both read the elapsed heat from the level state, so
 * there is one clock for rules and picture.
 */
import { createWoodenCrateCollapse } from '../../../game/blocks/crate-collapse';
import { createLavaHeatController } from '../../../game/blocks/lava/heat-controller';
import { createLavaHeatVisuals, type LavaHeatVisuals } from '../../../game/blocks/lava/heat-visuals';
import { createCursedStatueRules } from '../../../game/blocks/statue/rules';
import { createLavaSizzleView } from '../../../game/effects/obstacles/lava-sizzle-view';
import { createIceFrostTrailView } from '../../../game/effects/specials/ice-frost-trail-view';
import type {
  BoardHazardComposition,
  BoardMechanicsPorts,
  BoardSetupComposition,
} from './board-mechanics-types';

export function createBoardHazardComposition(
  api: BoardMechanicsPorts,
  { syncBrickRewardOverlay }: BoardSetupComposition,
): BoardHazardComposition {
  const { _gameBoard: board, _boardLevelState: levelState, _runMode: runMode, scene, cellPos } = api;
  const getTexture = api._environmentFxTextures.get;

  /** Lava and crates break things alike, and what falls then may link. */
  const breaking = {
    // Looks the grid up at each call, so lava, crates, heat visuals and statues do not go on
    // working with a grid that has been replaced.
    grid: () => board.grid,
    running: () => runMode.running,
    killBlock: api._killBlockEffect,
    revealHiddenReward: api.revealBrickHiddenReward,
    applyGravity: api.applyGravity,
    newCascadeState: api._newCascadeState,
  };

  const sizzle = createLavaSizzleView({ scene, cellPos, getTexture });
  const frost = createIceFrostTrailView({ scene, getTexture, playIceContactSound: api.playIceContactSound });

  const lavaHeat = createLavaHeatController({
    ...breaking,
    paused: () => runMode.paused,
    current: () => board.current,
    // The session shows its state as a property, the queue through a call. Either way any state
    // object counts as true and its absence as false.
    earthquakeActive: () => Boolean(api._earthquakeSession.state),
    bombEarthquakeQueued: () => Boolean(api._bombEarthquakeQueue.state()),
    heatElapsedMs: () => levelState.lavaHeatElapsedMs,
    setHeatElapsedMs(ms) {
      levelState.lavaHeatElapsedMs = ms;
    },
    lavaResist: () => api._cardState.lavaResist,
    spawnSizzle: sizzle.spawn,
    clearSizzleForCell: sizzle.clearForCell,
    // The visuals are declared further down, so these two calls are wrapped. Passing
    // heatVisuals.cool itself would throw here, because the constant has no value yet. For the
    // same reason the controller must not cool or clear a cell while it is being built.
    coolCell: (cell, pulses) => heatVisuals.cool(cell, pulses),
    clearHeatBeforeRemoval: (cell) => heatVisuals.clearBeforeRemoval(cell),
    detonateBomb: api.detonateBombCellByAnvil,
    playSizzleSound: api.playLavaSizzleSound,
    playBurnSound: api.playLavaBurnSound,
    playWoodenCrateBreakSound: api.playWoodenCrateBreakSound,
    currentGravityBlockers: api._currentGravityBlockers,
    pushedBoardState: () => api._pushedBoardState,
  });
  // Spells out its type because the two constants refer to each other, which spares TypeScript
  // from inferring one from the other in a circle.
  const heatVisuals: LavaHeatVisuals = createLavaHeatVisuals({
    ...lavaHeat,
    getTexture,
    getGrid: breaking.grid,
    // The same counter that the controller advances through setHeatElapsedMs, so the glow cannot
    // drift away from the rule.
    getHeatElapsedMs: () => levelState.lavaHeatElapsedMs,
    clearSizzleForCell: sizzle.clearForCell,
    clearSizzle: sizzle.clear,
  });

  const crates = createWoodenCrateCollapse({
    ...breaking,
    resistance: () => api._cardState.woodenCrateResist,
    playBreakSound: api.playWoodenCrateBreakSound,
    resolvingCombo: () => levelState.resolvingCombo,
    // Stored in the level state, not here, so that the earthquake session sees a cascade begun by
    // a falling crate.
    setResolvingCombo(cascade) {
      levelState.resolvingCombo = cascade;
    },
  });

  // Forgets the remembered picture and then lets the overlay sync choose again. An empty cell,
  // null or undefined, fails the kind check and is left alone like any other block.
  const refreshStatueFace: BoardHazardComposition['_cursedStatueRefreshTexture'] = (cell) => {
    if (cell?.kind !== 'cursed_statue') return;
    // Even the same picture is set again.
    delete cell._brickTexture;
    syncBrickRewardOverlay(cell);
  };
  // Gets the refresh from above, so a statue whose state the rules change can show its new face
  // straight away.
  const statues = createCursedStatueRules({ getGrid: breaking.grid, refreshTexture: refreshStatueFace });

  return {
    _lavaHeatController: lavaHeat,
    _lavaHeatEligibleCell: lavaHeat.eligibleCell,
    _lavaHeatStepForCell: lavaHeat.heatStepForCell,
    _updateLavaHeatTimer: lavaHeat.updateTimer,
    _lavaHeatVisuals: heatVisuals,
    _setLavaHeatVisual: heatVisuals.set,
    _coolLavaHeat: heatVisuals.cool,
    _clearLavaHeatBeforeCellRemoval: heatVisuals.clearBeforeRemoval,
    _clearAllLavaHeatVisuals: heatVisuals.clearAll,
    _syncLavaHeatVisuals: heatVisuals.sync,
    _lavaSizzleView: sizzle,
    updateLavaSizzleFx: sizzle.update,
    _iceFrostTrailView: frost,
    _beginIceFrostTrail: frost.begin,
    _spawnIceFrostContact: frost.contact,
    _emitIceFrostTrail: frost.emit,
    _finishIceFrostTrail: frost.finish,
    updateIceFrostTrailFx: frost.update,
    _triggerWoodenCrateCollapse: crates.trigger,
    _cursedStatueRules: statues,
    _cursedStatueCanWake: statues.canWake,
    _deactivateUnsupportedCursedStatues: statues.deactivateUnsupported,
    _cursedStatueRefreshTexture: refreshStatueFace,
  };
}
