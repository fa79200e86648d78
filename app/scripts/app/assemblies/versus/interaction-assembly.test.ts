// @vitest-environment happy-dom
import { Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import { type VersusInteractionAssemblyPorts, versusCallsNames } from '../../ports/versus-interaction';
import { createVersusInteractionAssembly } from './interaction-assembly';

/** The assembly in a game that has only what stands before it; `later` is added once it is built. */
function build(later: Record<string, unknown> = {}) {
  const cancelTimeout = vi.fn();
  const ports: Record<string, unknown> = {
    window: {},
    document,
    performance,
    // Hands out an id and drops the callback, so no timer ever fires in these tests.
    startTimeout: () => 1,
    cancelTimeout,
    enqueueMicrotask: queueMicrotask,
    encodeAddressPart: encodeURIComponent,
    scene: new Scene(),
    _runMode: createRunModeState(),
    _decodedImageCache: {},
    _versusMatchCaptureEffects: {},
    hiddenRewardHolePreviewURLs: {},
    GAME_W: 1920,
    GAME_H: 1080,
    CAM_H: 14.5,
    HH: 7,
    BOARD_BACKGROUND_ALPHA: 0.72,
    BOARD_GRID_ALPHA: 0.045,
    BOARD_EDGE_ALPHA: 0.1,
  };
  // A plain object would give undefined for a port that is missing, and the mistake would show up
  // much later. Here the first read of such a port throws with its name, which proves that the
  // build itself reads nothing beyond the list above.
  const api = new Proxy(ports, {
    get(target, name: string) {
      if (!(name in target)) throw new Error(`${name} isn't built yet`);
      return target[name];
    },
  }) as unknown as VersusInteractionAssemblyPorts;
  const versus = createVersusInteractionAssembly(api);
  // Writes into the object behind the proxy, so the assembly already built finds these ports at
  // its next read.
  Object.assign(ports, later);
  return { versus, cancelTimeout };
}

test('is built before the board, the cards and the sounds, with every operation that others already hold', () => {
  const { versus } = build();
  // Compares names and not a count, so a failure shows which operations are missing.
  expect(versusCallsNames.filter((name) => typeof versus[name] !== 'function')).toEqual([]);
});

test('two games share nothing', () => {
  const second = new Set<unknown>(Object.values(build().versus));
  // Only objects are compared, by identity. What comes straight from the tuning module is the same
  // in both games, so its functions and plain values have to stay out.
  const shared = Object.entries(build().versus).filter(
    ([, member]) => typeof member === 'object' && second.has(member),
  );
  expect(shared).toEqual([]);
});

test('the end of a match forgets its thefts and replies, but not the attacks already suffered', () => {
  const { versus, cancelTimeout } = build({
    _clearVersusInventoryAttackLaunch: () => false,
    _updateXPUI() {},
  });
  const { rememberAttackId, rememberResultId } = versus._versusAttackSession;
  versus._pendingVersusXPStealAttacks.set('theft', { targetId: 'ben', timeout: 7 });
  rememberAttackId('attack');
  rememberResultId('reply');

  versus._clearVersusXPAttackState();

  expect(versus._pendingVersusXPStealAttacks.size).toBe(0);
  expect(cancelTimeout).toHaveBeenCalledWith(7);
  // Remembering doubles as the question: false means the id was known already, true that it is
  // new. So 'attack' survived the clearing and 'reply' did not.
  expect([rememberAttackId('attack'), rememberResultId('reply')]).toEqual([false, true]);
});
