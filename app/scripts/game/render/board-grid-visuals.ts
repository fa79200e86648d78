import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  type Scene,
} from 'three';
import { eachMaterial } from './scene-materials';

export interface BoardGridDimensions {
  /** Half the board's width and height in scene units. */
  HW: number;
  HH: number;
  COLS: number;
  ROWS: number;
}

export interface BoardGridVisualsDeps {
  scene: Scene;
  dimensions(): BoardGridDimensions;
  backgroundColor: number;
  backgroundAlpha: number;
  gridAlpha: number;
  edgeAlpha: number;
}

/** The dark back of the board, the faint lines between its cells and the line around it. */
export interface BoardGridVisuals {
  readonly group: Group;
  /** Draws the grid anew for the board's present width. */
  rebuild(): void;
  /** Fades everything; 1 is the normal look. Outlasts a rebuild. */
  setOpacity(factor: number): void;
  /** Frees the GPU copies only: the grid stays and is uploaded again when it is next drawn. */
  releaseGpuResources(): void;
  release(): void;
}

const BACKGROUND_Z = -0.55;
const GRID_Z = -0.4;
const BORDER_Z = -0.3;
const LINE_COLOR = 0xffffff;

export function createBoardGridVisuals(deps: BoardGridVisualsDeps): BoardGridVisuals {
  const group = new Group();
  deps.scene.add(group);
  let factor = 1;

  function add(child: Object3D, baseOpacity: number): void {
    child.userData.baseOpacity = baseOpacity;
    group.add(child);
  }

  /** Lines of one kind are one object, so the whole grid costs four draw calls. */
  function addLines(ends: number[], z: number, baseOpacity: number): void {
    const geometry = new BufferGeometry();
    const points: number[] = [];
    for (let i = 0; i < ends.length; i += 2) points.push(ends[i]!, ends[i + 1]!, z);
    geometry.setAttribute('position', new Float32BufferAttribute(points, 3));
    const material = new LineBasicMaterial({ color: LINE_COLOR, transparent: true, depthWrite: false });
    add(new LineSegments(geometry, material), baseOpacity);
  }

  function releaseGpuResources(): void {
    for (const child of group.children) {
      (child as Mesh | LineSegments).geometry.dispose();
      eachMaterial(child, (material) => material.dispose());
    }
  }

  function clear(): void {
    releaseGpuResources();
    group.clear();
  }

  function applyOpacity(): void {
    for (const child of group.children) {
      eachMaterial(child, (material) => {
        material.opacity = child.userData.baseOpacity * factor;
      });
    }
  }

  return {
    group,
    rebuild() {
      clear();
      const { HW, HH, COLS, ROWS } = deps.dimensions();

      const background = new Mesh(
        new PlaneGeometry(HW * 2, HH * 2),
        // A plane has nothing behind itself that would need a pass of its own.
        new MeshBasicMaterial({
          color: deps.backgroundColor,
          side: DoubleSide,
          forceSinglePass: true,
          transparent: true,
        }),
      );
      background.position.z = BACKGROUND_Z;
      add(background, deps.backgroundAlpha);

      const columns: number[] = [];
      for (let col = 0; col <= COLS; col++) columns.push(col - HW, -HH, col - HW, HH);
      addLines(columns, GRID_Z, deps.gridAlpha);

      const rows: number[] = [];
      for (let row = 0; row <= ROWS; row++) rows.push(-HW, HH - row, HW, HH - row);
      addLines(rows, GRID_Z, deps.gridAlpha);

      const top = [-HW, HH, HW, HH];
      const left = [-HW, HH, -HW, -HH];
      const right = [HW, HH, HW, -HH];
      const bottom = [-HW, -HH, HW, -HH];
      addLines([...top, ...left, ...right, ...bottom], BORDER_Z, deps.edgeAlpha);
      applyOpacity();
    },
    setOpacity(value) {
      factor = Math.min(1, Math.max(0, Number(value) || 0));
      applyOpacity();
    },
    releaseGpuResources,
    release() {
      clear();
      group.removeFromParent();
    },
  };
}
