/*
 * Drives the whole engine, launch and action halves together, on a board drawn as text. Operations
 * that the bench lacks are answered with undefined, so only the piece, the rules and the next type
 * have real values. One test follows a piece from spawn to link, the other checks what the hook
 * shield is told.
 */
import { expect, test, vi } from 'vitest';
import { SOLO_PIECE_RULES } from '../../../game/coop/solo-board.fixture';
import { pieceBench } from '../../../game/piece/piece.fixture';
import type { GameplayEngineAssemblyPorts } from '../../ports/gameplay-engine';
import { createGameplayEngineAssembly } from './gameplay-engine-assembly';
import type { GameplayEngineParts } from './gameplay-engine-assembly-parts';

const FRAME_SECONDS = 1 / 60;

/** Answers what `own` lacks with an operation that does nothing. */
function neutral<Target extends object>(own: object): Target {
  return new Proxy(own, {
    get(target, name) {
      return name in target ? target[name as keyof typeof target] : () => undefined;
    },
    // Spreading such an object copies only the members of `own`; the neutral answers do not
    // survive it.
    ownKeys: (target) => Reflect.ownKeys(target),
  }) as Target;
}

/** The engine on a drawn board: the real piece and the real rules, and nothing of the rest. */
function engineBench(drawing: string) {
  const piece = pieceBench(drawing);
  const { rules } = piece;
  const parts = neutral<GameplayEngineParts>({
    ...SOLO_PIECE_RULES,
    coopBrakeRemaining: () => 0,
    createCoopBrakeView: () => ({ update() {}, clear() {} }),
  });
  const nextPieces = {
    _runProgress: { activeLevelConfig: {} },
    randomNextType: () => ({ type: 0, lucky: false }),
    _normalizeSpawnChoice: (choice: unknown) => choice,
  };
  // Later spreads win, so the fixed next piece replaces whatever the piece bench offers under
  // those names.
  const ports = neutral<GameplayEngineAssemblyPorts>({ ...rules.services, ...piece.api, ...nextPieces });
  const engine = createGameplayEngineAssembly(ports, parts);
  return { engine, piece, rules };
}

test('a piece spawns, moves, falls, lands and links', () => {
  const { engine, rules } = engineBench('. a . . .');
  engine.spawnBlock();
  const first = rules.gameBoard.current;
  expect(first).toMatchObject({ type: 0, col: 2, row: 0 });
  engine.moveLeft();
  engine.hardDrop();
  // Ends when the piece is no longer the current one. The limit of 120 frames, 2 seconds of game
  // time, keeps a piece that never lands from hanging the test.
  for (let frame = 0; frame < 120 && rules.gameBoard.current === first; frame++) {
    rules.timeMs += FRAME_SECONDS * 1000;
    engine.updateFall(FRAME_SECONDS);
  }
  expect(rules.boardLevelState.resolvingCombo).toMatchObject({ comboCount: 1 });
  // The piece spawned in column 2 and moved to column 1, onto the drawn one. Both have left the
  // grid after the link.
  expect(rules.gameBoard.grid.flat().filter(Boolean)).toEqual([]);
});

test('hooks are protected by a card as by the level, shown for the given time or for now', () => {
  const { engine, piece, rules } = engineBench('. . . . .');
  const sync = vi.spyOn(engine._hookShieldView, 'sync').mockReturnValue(undefined);
  rules.timeMs = 700;
  engine._syncEnvironmentalProtectionVisuals();
  Object.assign(piece.cards, { hookShieldCount: 1 });
  engine._syncEnvironmentalProtectionVisuals(40);
  // The first call has no time and takes the clock's 700; the second passes its 40 on, and the
  // card alone makes the shield active.
  expect(sync.mock.calls).toMatchObject([[{ active: false, now: 700 }], [{ active: true, now: 40 }]]);
});
