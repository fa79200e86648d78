/*
 * Builds the shell over a small scene bench and changes its inputs afterwards, to show that
 * nothing about the board's width or the pictures is fixed at build time.
 */
import { Scene, Texture } from 'three';
import { expect, it } from 'vitest';
import { createBoardDimensionsState } from '../../../game/board/game-board';
import { blockLook } from '../../../game/render/block-look';
import { createBlockSceneBench } from '../../../game/render/block-scene.fixture';
import type { BlockVisualRuntimeShellPorts } from '../../ports/block-visual-runtime';
import { createBlockVisualRuntimeShell } from './block-visual-runtime-shell';

it('follows the board’s width and the pictures as they arrive', () => {
  const { document, caches, pictures } = createBlockSceneBench();
  const dimensions = createBoardDimensionsState(8);
  const shell = createBlockVisualRuntimeShell({
    ...caches,
    document,
    scene: new Scene(),
    HH: 7,
    ROWS: 14,
    _boardDimensions: dimensions,
    _gameBoard: { grid: [], current: null, ghostObj: null },
    _textureRefs: pictures,
    textureFromCanvas: () => new Texture(),
  } as unknown as BlockVisualRuntimeShellPorts);

  // Column 0 lies half a cell inside the left edge: 8 columns reach 4 to each side, giving -3.5,
  // and 10 reach 5, giving -4.5. The row's height stays as it was.
  expect(shell.cellPos(0, 0)).toMatchObject({ x: -3.5, y: 6.5, z: 0 });
  dimensions.cols = 10;
  expect(shell.cellPos(0, 0)).toMatchObject({ x: -4.5, y: 6.5, z: 0 });

  const picture = new Texture();
  // Stored after the shell was built, so this passes only if the shell looks into the same list
  // when it makes a group.
  caches.blockTextures[4] = picture;
  expect(blockLook(shell.createBlockGroup(4)).blockFrontMesh?.material).toMatchObject({ map: picture });
});
