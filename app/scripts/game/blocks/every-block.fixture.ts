/*
 * Builds one playable board by nesting three smaller benches: the conversion bench calls back for
 * its base, which builds the turns bench, which in turn calls back for the clock bench, and the
 * innermost bench object is handed outwards again. Services that one layer needs from another go
 * through closures, so they must not run until construction has finished. A frame runs through the
 * turns bench into the clock bench, which gets playPiece for the falling piece.
 */
import { ANVIL_TYPE, MISTERY_TYPE } from '../../rules/block-table';
import { slotX, slotY } from '../../rules/slot-center';
import { createFallingIceContactSession } from '../board/contacts/ice';
import type { MoveDirection } from '../piece/types';
import { type ClockBlocksBenchOptions, clockBlocksBench } from './clock-blocks.fixture';
import { type ConversionBenchOptions, conversionBench } from './conversion.fixture';
import { type TurnsBenchOptions, turnsBench } from './turns.fixture';

const nothing = (): void => {};

export type EveryBlockBenchOptions = Omit<
  ClockBlocksBenchOptions & ConversionBenchOptions & TurnsBenchOptions,
  'base' | 'coop' | 'fall' | 'playPiece'
>;

/** The rules of every special block and obstacle on one board, with a piece that falls by the real rules, for tests. */
export function everyBlockBench(drawing: string, options: EveryBlockBenchOptions = {}) {
  // Both are assigned inside the base callbacks below, so those must have run before turns is read
  // after the conversionBench call.
  let clocks!: ReturnType<typeof clockBlocksBench>;
  let turns!: ReturnType<typeof turnsBench>;
  let lastDirection: MoveDirection = 0;

  const conversion = conversionBench(drawing, {
    ...options,
    base(drawn, own) {
      turns = turnsBench(drawn, {
        ...options,
        ...own,
        base(innermost, rules) {
          clocks = clockBlocksBench(innermost, { ...options, ...rules, playPiece });
          return clocks.bench;
        },
        flip: {
          rotateBoardEffects() {
            clocks.holes.field.rotate180();
            clocks.holes.field.syncCores();
          },
        },
        // These arrows look up ice and conversion when called. Both are constants that get their
        // value after this nested call, so naming them directly here would throw.
        fall: () => ({
          ...clocks.anvilServices,
          tryStartIceSlide: () => ice.trySlide(),
          _tryStartCurrentPortalApproach: (fromY) => conversion.portals.tryStartCurrentApproach(fromY),
          _startPortalApproach: (...entry) => conversion.portals.startApproach(...entry),
          _updatePortalAnim: (delta) => conversion.portals.update(delta),
        }),
      });
      return turns.bench;
    },
  });
  const { bench, grid } = turns;
  const current = () => bench.gameBoard.current;
  const cols = () => grid()[0].length;

  const ice = createFallingIceContactSession({
    current,
    grid,
    cols,
    cellPos: (row, col) => ({ x: slotX(col, cols()), y: slotY(row) }),
    iceBootActive: () => false,
    lastDirection: () => lastDirection,
    setLastDirection(direction) {
      lastDirection = direction;
    },
    // A fixed answer keeps ice from taking numbers out of a seeded random source passed in the
    // options.
    random: () => 0,
    clearBufferedMove: nothing,
    spawnIceFrostContact: nothing,
    beginIceFrostTrail: nothing,
    playIceSlideSound: nothing,
  });

  function playPiece(deltaSeconds: number): void {
    const piece = current();
    if (!piece || !bench.runMode.running) return;
    // A strength already set is kept, even 0; an anvil without one starts at 1.
    if (piece.type === ANVIL_TYPE) piece.anvilStrength ??= 1;
    turns.updateFall(deltaSeconds);
    // The piece is read afresh because updateFall may have landed or replaced it.
    if (current() && current()?.type !== MISTERY_TYPE) {
      conversion.mysteries.start({ deferMatchUntilCurrentLands: true });
    }
  }

  return {
    bench,
    grid,
    clocks,
    conversion,
    turns,
    frame: () => turns.frame(() => clocks.frame()),
    /** A step sideways of the falling piece, if there is room. */
    move(direction: -1 | 1): void {
      const piece = current();
      if (!piece || turns.flip.active || piece.portalAnim || piece.iceSlide) return;
      if (piece.iceControlLocked || piece.boardPortalDrop || piece._anvilResistanceImpactFx) return;
      const col = piece.col + direction;
      if (!bench.collision.canMoveCurrentTo(col)) return;
      // Remembered only for a step that is really made, since the ice session reads it as the last
      // direction.
      lastDirection = direction;
      piece.col = col;
      piece.obj.position.x = slotX(col, cols());
      // Row and new column are already set, so item and portal checks see the slot the piece has
      // entered.
      bench.services._collectBoardItemAt(piece.row, col);
      conversion.portals.checkAtColumn(col);
    },
    isAtRest: () =>
      bench.atRest() &&
      clocks.chains.activeCount === 0 &&
      !clocks.earthquake.state &&
      !clocks.earthquake.resolutionPending &&
      !conversion.pours.active() &&
      !conversion.closings.active() &&
      conversion.jokers.transforms.length === 0 &&
      conversion.mysteries.reveals.length === 0 &&
      bench.boardLevelState.pendingGearMatchResolutions.size === 0,
  };
}
