import { Mesh, MeshBasicMaterial, type PlaneGeometry } from 'three';
import type { Grid, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { bombBlastPreviewCells } from './bomb-blast-preview';

export interface BombBlastOverlayDeps {
  planeGeometry: PlaneGeometry;
  rows: number;
  cols(): number;
  current(): Pick<FallingPiece, 'type' | 'col'> | null;
  running(): boolean;
  isBombType(type: unknown): boolean;
  grid(): Grid;
  /** The row in which the falling piece will land. */
  ghostRow(): number;
  radiusBonus(): number;
  scene(): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  removeSceneObject(obj: SceneObject): void;
}

type BlastPlane = Mesh<PlaneGeometry, MeshBasicMaterial>;

/** Lights the cells that a falling bomb would reach if it landed now. */
export interface BombBlastOverlay {
  /** Every plane made so far, shown or hidden. */
  readonly objects: readonly SceneObject[];
  /** Once per step of the fall. */
  update(): void;
  release(): void;
  /** Forgets the planes and leaves the scene alone. */
  detach(): void;
  /** Takes over planes that were saved before `detach`. */
  restore(saved: unknown): void;
}

const BLAST_COLOR = 0xff4500;
/** Just in front of the board, behind the faces. */
const PLANE_Z = 0.01;

const opacityFor = (hits: number): number => Math.min(0.8, 0.25 + 0.2 * (hits - 1));

export function createBombBlastOverlay(deps: BombBlastOverlayDeps): BombBlastOverlay {
  let planes: BlastPlane[] = [];

  function createPlane(): BlastPlane {
    const material = new MeshBasicMaterial({
      color: BLAST_COLOR,
      transparent: true,
      opacity: opacityFor(1),
      depthWrite: false,
      depthTest: false,
    });
    const plane = new Mesh(deps.planeGeometry, material);
    plane.renderOrder = 1;
    deps.scene().add(plane);
    return plane;
  }

  return {
    get objects() {
      return planes;
    },
    update() {
      for (const plane of planes) plane.visible = false;
      const piece = deps.current();
      if (!piece || !deps.running() || !deps.isBombType(piece.type)) return;
      const cells = bombBlastPreviewCells({
        grid: deps.grid(),
        row: deps.ghostRow(),
        col: piece.col,
        rows: deps.rows,
        cols: deps.cols(),
        isBombType: deps.isBombType,
        radiusBonus: deps.radiusBonus(),
      });
      for (let index = 0; index < cells.length; index++) {
        if (index === planes.length) planes.push(createPlane());
        const { row, col, hits } = cells[index];
        const { x, y } = deps.cellPos(row, col);
        const plane = planes[index];
        plane.position.set(x, y, PLANE_Z);
        plane.material.opacity = opacityFor(hits);
        plane.visible = true;
      }
    },
    release() {
      for (const plane of planes) deps.removeSceneObject(plane);
      planes = [];
    },
    detach() {
      planes = [];
    },
    restore(saved) {
      planes = Array.isArray(saved) ? saved : [];
    },
  };
}
