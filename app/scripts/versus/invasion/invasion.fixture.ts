import { vi } from 'vitest';
import { createMatchBench } from '../../app/assemblies/board/match.fixture';
import type { VersusInteractionAssemblyPorts } from '../../app/ports/versus-interaction';
import { drawnCell } from '../../game/board/board-drawing.fixture';
import { findCellRef } from '../../game/board/board-interaction';
import type { SceneObject } from '../../game/board/types';
import type { PlayHold } from '../../game/engine/play-gate';
import type { FallingPiece } from '../../game/piece/types';
import { createHeldGameplayInputSession } from '../../input/held-gameplay-input';
import { slotX, slotY } from '../../rules/slot-center';
import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../rules/versus/board-activity';
import type { UncheckedPacket } from '../attacks/attack-packets';
import { createVersusAttackSessionState } from '../attacks/attack-session-state';
import { type BoardStreamState, META } from '../stream/board-frame';
import { createVersusInvasionComposition } from './invasion-composition';

const FRAME_MS = 1000 / 60;
const nothing = (): void => {};

interface Letter {
  from: string;
  packet: UncheckedPacket;
  isResult: boolean;
}

function createPlayer(id: string, rivalId: string, drawing: string, wire: Letter[]) {
  const post = (isResult: boolean) => (_to: string, packet?: object | null) => {
    wire.push({
      from: id,
      isResult,
      packet: JSON.parse(JSON.stringify({ id: crypto.randomUUID(), ...packet })),
    });
    return true;
  };
  const meta: number[] = [];
  meta[META.activity] = VERSUS_BOARD_ACTIVITY_PLAYING;
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = `<div id="game-frame"></div><div class="versus-opponent-frame"></div>
    <div class="versus-opponent-stats has-multiple-targets"><button class="versus-opponent-switch"></button></div>`;

  const told = { notices: [] as string[], gameOver: vi.fn(), award: vi.fn(), score: 0 };
  const holds: PlayHold[] = [];
  const keys = createHeldGameplayInputSession({
    startInterval: setInterval,
    cancelInterval: clearInterval,
    isRunning: () => true,
    moveLeft: (fromBuffer) => bench.engine.moveLeft(fromBuffer),
    moveRight: (fromBuffer) => bench.engine.moveRight(fromBuffer),
    stopClickMove: nothing,
    repeatMs: 120,
  });
  const own: Record<string, unknown> = {
    crypto,
    document: page,
    startTimeout: setTimeout,
    cancelTimeout: clearTimeout,
    _gameplayViewLifecycle: { stage: page.body },
    stagePointFromWorld: (x: number, y: number) => ({ x, y }),
    showFloatingText: (text: string) => told.notices.push(text),
    triggerSkullGameOver: told.gameOver,
    _awardItem: told.award,
    applyScoreGain(points: number) {
      told.score += points;
      return points;
    },
    normalFallCellsPerSecond: () => 1,
    _isDeathmatchMode: () => false,
    _hasPendingBoardResolution: () => bench.levelState.resolvingCombo !== null,
    _versusOpponentPointer: { clearHover: nothing },
    _heldGameplayInput: keys,
    _resetGameplayInputState: keys.release,
    _startHeldMove: keys.startMove,
    _playGate: {
      isHeld: () => holds.length > 0,
      isHeldBy: (...asked: PlayHold[]) => asked.some((hold) => holds.includes(hold)),
    },
    _isGearOrientableCell: () => true,
    _blockVisuals: {
      attachLuckyHalo: (obj: SceneObject) => Object.assign(obj.userData, { luckyGlow: true }),
    },
    _animatePortalClose(obj: unknown) {
      const { grid } = bench.board;
      const slot = findCellRef(
        grid,
        grid.flat().find((cell) => cell?.obj === obj),
      );
      if (slot) grid[slot.row][slot.col] = null;
    },
  };
  const api = new Proxy({} as VersusInteractionAssemblyPorts, {
    get: (_, name: string): unknown => own[name] ?? Reflect.get(bench.ports, name) ?? nothing,
  });
  const invasion = createVersusInvasionComposition(api, {
    ...createVersusAttackSessionState({ dedupLimit: 100 }),
    activeChallenge: () => ({ host: { id: 'ana', name: 'ana de la Torre' } }),
    stream: () => ({
      selected: () => rivalId,
      state: () => ({ meta }) as unknown as BoardStreamState,
      sendAttackTo: post(false),
      sendAttackResultTo: post(true),
      sendDirectResultTo: post(true),
    }),
  });
  const bench: ReturnType<typeof createMatchBench> = createMatchBench(drawing, {
    ...invasion,
    _versusInventoryExchangeSession: { state: () => null },
  });
  bench.runMode.versus = true;

  return {
    ...bench,
    invasion,
    state: invasion._versusInvasionState,
    told,
    holds,
    keys,
    meta,
    page,
    /** Gives the player this falling piece, as it is drawn on a board. */
    hold(token: string, row: number, col: number, extra: Partial<FallingPiece> = {}): void {
      const { type = 0, obj } = drawnCell(token);
      obj.position.set(slotX(col, bench.dimensions.cols), slotY(row), 0);
      const flags = { fastDrop: false, forceDrop: false, iceControlLocked: false, lucky: false };
      bench.board.current = {
        type,
        obj,
        row,
        col,
        vy: slotY(row),
        lockTimer: 0,
        spawnAge: 1,
        ...flags,
        ...extra,
      };
    },
  };
}

/** Ana and Ben on real boards of four columns, with a wire between them. Their own pieces stand still. */
export function createInvasionDuel(bensBoard = '. . . .') {
  const wire: Letter[] = [];
  const ana = createPlayer('ana', 'ben', '. . . .', wire);
  const ben = createPlayer('ben', 'ana', bensBoard, wire);
  const line = { copies: 1, loses: (_packet: UncheckedPacket): boolean => false };

  function hand({ from, packet, isResult }: Letter): void {
    const { invasion } = from === 'ana' ? ben : ana;
    const id = String(packet.id);
    if (!isResult) {
      const reply = invasion._versusInvasionAttackReceiver.receive(packet, { from }, id);
      if (typeof reply !== 'object') return;
      wire.push({
        from: from === 'ana' ? 'ben' : 'ana',
        packet: { ...reply, id, kind: packet.kind },
        isResult: true,
      });
    } else if ('accepted' in packet) {
      invasion._versusInvasionOutboundController.receiveResult(packet, { from }, id);
    } else invasion._receiveVersusInvasionOutcome(packet, { from });
  }

  function deliver(): void {
    for (let letter = wire.shift(); letter; letter = wire.shift()) {
      if (line.loses(letter.packet)) continue;
      for (let copy = 0; copy < line.copies; copy++) hand(letter);
    }
  }

  function play(ms: number, { bensGameRuns = true } = {}): void {
    for (let left = ms; left > 0; left -= FRAME_MS) {
      deliver();
      vi.advanceTimersByTime(FRAME_MS);
      for (const player of [ana, ben]) {
        player.clock.ms += FRAME_MS;
        player.invasion._updateVersusInvasionSession();
      }
      if (bensGameRuns) ben.invasion._updateVersusIncomingInvasion(FRAME_MS / 1000);
    }
    deliver();
  }

  return {
    ana,
    ben,
    line,
    deliver,
    play,
    steer: ana.invasion._sendVersusInvasionControl,
    /** Ana opens a portal and walks this piece out through her right edge. */
    invade(token: string, extra: Partial<FallingPiece> = {}, row = 5): void {
      ana.invasion._sendVersusInvasionCard(1, 'vs_invasion_1');
      deliver();
      ana.hold(token, row, 3, extra);
      ana.engine.moveRight();
      deliver();
    },
  };
}
