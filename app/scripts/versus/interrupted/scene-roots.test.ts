/*
 * Builds a small scene and checks which of its direct children the collector finds, and in which
 * order.
 */
import { Group, Scene } from 'three';
import { expect, test } from 'vitest';
import { collectVersusSnapshotSceneRoots } from './scene-roots';

test('the roots are found once each, through parts, collections and cycles', () => {
  const [block, face, spark, reel, loose, foreign] = Array.from({ length: 6 }, () => new Group());
  const scene = new Scene().add(foreign, reel, spark, block.add(face));
  const cell: Record<string, unknown> = { obj: face };
  // Without a record of visited values, this self-reference would recurse without end.
  cell.twin = cell;
  const snapshot = {
    grid: [[null, cell]],
    dyingBlocks: [{ obj: block }, { obj: loose, scene }],
    lavaSizzleFx: new Map([[new Set([spark]), 1]]),
    state: { jackpotState: { reel }, other: foreign },
  };
  const ids = collectVersusSnapshotSceneRoots(snapshot, scene).map(({ id }) => id);
  // face leads to block, loose has no parent, and state.other isn't searched.
  expect(ids).toEqual([block.id, spark.id, reel.id]);
});
