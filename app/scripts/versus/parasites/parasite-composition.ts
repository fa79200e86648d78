/*
 * Wires the rules, session, view, attack and drain of the parasites to the game's ports and hands
 * them out as one runtime. An incoming swarm goes through the attack controller into the session,
 * whose list of entries is the state that the others work on. On each update the session's timers
 * run first and call the drain for those that are due, then the view moves and draws what the list
 * holds. The same parts serve matches between players and the solo modes, which differ in who is
 * drained and in how the timers run.
 */
import { Texture } from 'three';
import type { VersusInteractionAssemblyPorts } from '../../app/ports/versus-interaction';
import { BLOCK_DEFS, isFixedEditorBlockType, NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { groupScore, linkMultiplier } from '../../rules/link-scoring';
import {
  VERSUS_PARASITE_BOOST_MULTIPLIER,
  VERSUS_PARASITE_DRAIN_HOLD_MS,
  VERSUS_PARASITE_DRAIN_INTERVAL_MS,
  VERSUS_PARASITE_DRAIN_SHARE,
  VERSUS_PARASITE_FADE_MS,
  VERSUS_PARASITE_FALL_MS,
  VERSUS_PARASITE_MAX_COUNT,
  VERSUS_PARASITE_MIN_COUNT,
  VERSUS_PARASITE_SCALE,
} from '../../rules/versus/attack-tuning';
import { createVersusParasiteAttackController, type ParasiteAttackController } from './parasite-attack';
import { createVersusParasiteDrain, type ParasiteDrainDeps } from './parasite-drain';
import { createVersusParasiteRules, type ParasiteRules } from './parasite-rules';
import { createVersusParasiteSession, type ParasiteSession } from './parasite-session';
import { createVersusParasiteView, type ParasiteFrame, type ParasiteView } from './parasite-view';

/** What only a match between players has: a mission to drain, and someone to tell. */
export interface ParasiteMatchParts
  extends Pick<ParasiteDrainDeps, 'stealMissionProgress' | 'animateMissionDrain'> {
  /** Tells the attacker; false when nobody is there. */
  sendResult(attackerId: string, result: { kind: string; sourceAttackId: string; amount?: number }): boolean;
}

export interface ParasiteRuntimeDeps {
  isValidAttackId(id: string): boolean;
  showStatus(key: string): void;
  match: ParasiteMatchParts;
}

export interface ParasiteRuntime {
  rules: ParasiteRules;
  session: ParasiteSession;
  view: ParasiteView;
  applySwarm: ParasiteAttackController['applySwarm'];
  /** Once per gameplay frame; `now` in milliseconds. */
  update(now: number, deltaSeconds: number): void;
}

export function createParasiteRuntime(
  api: VersusInteractionAssemblyPorts,
  { isValidAttackId, showStatus, match }: ParasiteRuntimeDeps,
): ParasiteRuntime {
  // The mode object is kept, but its flags are read when the functions below are called, so a
  // change of mode on this object takes effect without a new runtime.
  const { _runMode: run } = api;
  // The solo modes drain the score itself and let all parasites drain in step; a match drains a
  // mission, with a timer for each parasite.
  const isSolo = (): boolean => run.survival || run.inferno;
  const isAttackMode = (): boolean => run.versus || isSolo();
  const now = (): number => api.performance.now();
  const cellPos: ParasiteFrame['cellPos'] = (row, col) => api.cellPos(row, col);
  const playRelease = (reason: string) => api.playVersusParasiteReleaseSound(reason);

  const view = createVersusParasiteView({
    document: api.document,
    // Asked through a function each time, so sprites go to the scene that is current when they are
    // made.
    getScene: () => api.scene,
    loadTexture(address) {
      const image = new api.window.Image();
      const texture = new Texture(image);
      // The texture is returned before its picture has arrived. three.js uploads an image only
      // when told of a change, so without this flag the parasite would stay without its picture.
      // The handler is set before `src` starts the loading.
      image.onload = () => {
        texture.needsUpdate = true;
      };
      image.src = address;
      return texture;
    },
    textureFromCanvas: (canvas) => api.textureFromCanvas(canvas),
    scale: VERSUS_PARASITE_SCALE,
  });
  const rules = createVersusParasiteRules({
    blockDefs: BLOCK_DEFS,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    // Read at each call, as the rules ask for it, so a replaced set is seen.
    matchableSpecials: () => api._MATCHABLE_SPECIALS,
    isFixedType: isFixedEditorBlockType,
    groupScore,
    linkMultiplier,
    drainShare: VERSUS_PARASITE_DRAIN_SHARE,
    boostMultiplier: VERSUS_PARASITE_BOOST_MULTIPLIER,
  });
  const session = createVersusParasiteSession({
    view,
    now,
    random: Math.random,
    // The checks run from left to right and stop at the first that fails: with an unknown attack
    // or an empty attacker nothing is sent, and the answer is false.
    sendSourceClear: (sourceAttackId, attackerId) =>
      isValidAttackId(sourceAttackId) &&
      attackerId !== '' &&
      match.sendResult(attackerId, { kind: 'parasite_clear', sourceAttackId }),
    // Called once for a whole release, however many parasites leave. The reason picks the message:
    // `guard` tells of a purge, any other reason of shaking them off.
    onRelease(reason) {
      playRelease(reason);
      showStatus(reason === 'guard' ? 'versus.parasitesPurged' : 'versus.parasitesShakenOff');
    },
  });
  const attack = createVersusParasiteAttackController({
    isAttackMode,
    isValidAttackId,
    activeCards: () => api._cardState.activeCards,
    cardFamilyId: (id) => api._cardFamilyId(id),
    consumeActiveCard: (id) => api._consumeActiveCard(id),
    inventory: {
      // Getters, since the attack controller keeps this object for good: plain values would hold
      // the lists of the moment of creation, and items would be taken from them even after the
      // state had new ones.
      get visible() {
        return api._inventoryState.visible;
      },
      get queued() {
        return api._inventoryState.queued;
      },
    },
    fillItemSlots: () => api._fillItemSlotsFromQueue(),
    updateItems: () => api._updateItemsPanel(),
    session,
    playRelease,
    playArrival: () => api.playVersusParasiteArrivalSound(),
    showBlocked: () => showStatus('versus.parasiteBlocked'),
    // The grid and the column count are asked for at the time of an attack, because the swarm has
    // to look for hosts on the board as it is then.
    grid: () => api._gameBoard.grid,
    rows: BOARD_ROWS,
    cols: () => api._boardDimensions.cols,
    isHostCell: rules.isHostCell,
    drainPointsForHost: rules.drainPointsForHost,
    cellPos,
    minCount: VERSUS_PARASITE_MIN_COUNT,
    maxCount: VERSUS_PARASITE_MAX_COUNT,
    fallMs: VERSUS_PARASITE_FALL_MS,
    scale: VERSUS_PARASITE_SCALE,
  });
  const drain = createVersusParasiteDrain({
    now,
    playDrainSound: () => api.playVersusParasiteDrainSound(),
    syncScoreMission: () => api._syncVersusDuelScoreMission(),
    // Only a versus run with duel missions has a score mission to take from. In other cases this
    // is null, or undefined when no current mission is of that kind, and the drain then takes
    // nothing.
    scoreMission: () =>
      run.versus && api._versusRules.missionsMode === 'duel'
        ? api._missionState.currentMissions.find(({ kind }) => kind === 'score')
        : null,
    rules,
    isSolo,
    showParasiteSteal: (points, x, y) => api._hudAwards.showParasiteSteal(points, x, y),
    stealMissionProgress: match.stealMissionProgress,
    animateMissionDrain: match.animateMissionDrain,
    // The drain reports only the source and the amount; the kind is added here, so the attacker
    // can tell it from the `parasite_clear` of the session.
    sendResult: (attackerId, result) => match.sendResult(attackerId, { kind: 'parasite_drain', ...result }),
  });

  // One object for all frames, as nothing in it changes; `cellPos` still asks the game at each
  // call. `removeEntry` is the session's own `remove`, so the view can take entries out of the
  // list it is walking through.
  const frame: ParasiteFrame = {
    cellPos,
    rows: BOARD_ROWS,
    removeEntry: session.remove,
    fadeMs: VERSUS_PARASITE_FADE_MS,
    holdMs: VERSUS_PARASITE_DRAIN_HOLD_MS,
  };

  return {
    rules,
    session,
    view,
    applySwarm: attack.applySwarm,
    update(at, deltaSeconds) {
      // Without parasites there is nothing to count or to draw, so a frame costs next to nothing.
      if (session.entries.length === 0) return;
      // Has to come before the view's update: a drain triggered here sets the phase that the view
      // then draws in the same frame. The time of its start is read anew and may lie a little
      // after `at`, which the view takes as 0 elapsed.
      session.advanceDrainTimers(deltaSeconds, {
        active: isAttackMode(),
        running: run.running,
        paused: run.paused,
        timerFrozen: api._levelCompletionState.timerFrozen,
        intervalMs: VERSUS_PARASITE_DRAIN_INTERVAL_MS,
        onDrain: drain.trigger,
        synchronized: isSolo(),
      });
      // Runs even while the timers stand still, so falls and flights go on with the clock that is
      // passed in.
      view.update(session.entries, at, deltaSeconds, frame);
    },
  };
}
