import { _editorCloneJson, copyChanges } from './records';
import type { EditorCells, EditorDesign, EditorId, EditorWorld } from './types';
import { withStoredSettings, withWorldMetadata } from './world-metadata';

/** The one world that an editor visit edits, and the saved state against which it is compared. */
export interface EditorDocumentSession {
  /** Changed in place by edits; replaced by undo, discard and save, so never keep it. */
  currentWorld: EditorWorld | null;
  currentWorldId: EditorId | null;
  currentWorldUserId: string | null;
  /** The live single-player boards; the same map as the open world's `cells`. */
  get cells(): EditorCells;
  set cells(cells: EditorCells | null | undefined);
  savedWorld: EditorWorld | null;
  get savedCells(): EditorCells;
  set savedCells(cells: EditorCells | null | undefined);
  /** The design differs from the baseline; kept by the history. */
  dirty: boolean;
  /** A save got no answer: the service may hold what it sent, so that even the baseline is still to be saved. */
  baselineDoubted: boolean;
  /** The world is only shown, and must not be saved. */
  preview: boolean;
  beginLoad(): void;
  /** Takes the record itself, not a copy. */
  load(world: EditorWorld, worldId: EditorId | null, userId?: string | null): void;
  /** The live design becomes the baseline. */
  markSaved(): void;
  /** After a save: a new open world and a new baseline, while the live boards stay. */
  commit(world: EditorWorld | null, worldSnapshot: EditorWorld | null, cellSnapshot: EditorCells): void;
  /** Returns to the baseline. */
  discard(): void;
  /** A copy of the live design, to be read only: one copy shares with the next what stays the same. */
  capture(): EditorDesign;
  /** The baseline itself, to compare only. */
  savedSnapshot(): EditorDesign;
  /** The open world's settings count as saved, if it is this world: all of them, or only these. */
  commitMetadata(worldId: EditorId | null | undefined, stored?: readonly string[]): void;
  restore(snapshot: Partial<EditorDesign>): void;
  release(): void;
}

export function createEditorDocumentSession(): EditorDocumentSession {
  let world: EditorWorld | null = null;
  let cells: EditorCells = {};
  let savedCells: EditorCells = {};
  let latestCopy: EditorWorld | null = null;
  let dirty = false;
  let preview = false;

  function open(nextWorld: EditorWorld | null | undefined, nextCells: EditorCells | null | undefined): void {
    world = nextWorld ?? null;
    cells = nextCells ?? {};
    if (world) world.cells = cells;
  }

  function release(): void {
    open(null, {});
    session.currentWorldId = null;
    session.currentWorldUserId = null;
    session.savedWorld = null;
    savedCells = {};
    session.baselineDoubted = false;
    latestCopy = null;
    dirty = false;
    preview = false;
  }

  const session: EditorDocumentSession = {
    currentWorldId: null,
    currentWorldUserId: null,
    savedWorld: null,
    baselineDoubted: false,
    get currentWorld() {
      return world;
    },
    set currentWorld(value) {
      open(value, cells);
    },
    get cells(): EditorCells {
      return cells;
    },
    set cells(value: EditorCells | null | undefined) {
      open(world, value);
    },
    get savedCells(): EditorCells {
      return savedCells;
    },
    set savedCells(value: EditorCells | null | undefined) {
      savedCells = value ?? {};
    },
    get dirty() {
      return dirty;
    },
    set dirty(value) {
      dirty = Boolean(value);
    },
    get preview() {
      return preview;
    },
    set preview(value) {
      preview = Boolean(value);
    },
    beginLoad: release,
    load(record, worldId, userId) {
      open(record, record.cells);
      session.currentWorldId = worldId;
      session.currentWorldUserId = userId || record.userId || null;
    },
    markSaved() {
      const copy = session.capture();
      session.savedWorld = copy.world && { ...copy.world };
      savedCells = copy.cells;
      dirty = false;
    },
    commit(nextWorld, worldSnapshot, cellSnapshot) {
      open(nextWorld, cells);
      session.savedWorld = copyChanges(worldSnapshot, latestCopy);
      session.savedCells = cellSnapshot;
      session.baselineDoubted = false;
    },
    discard() {
      session.restore(session.savedSnapshot());
      dirty = session.baselineDoubted;
    },
    capture() {
      latestCopy = copyChanges(world, latestCopy);
      return { world: latestCopy, cells: latestCopy?.cells ?? _editorCloneJson(cells) };
    },
    savedSnapshot: () => ({ world: session.savedWorld, cells: savedCells }),
    commitMetadata(worldId, stored) {
      const { savedWorld } = session;
      if (String(session.currentWorldId) !== String(worldId) || !world || !savedWorld) return;
      const source = stored ? withStoredSettings(world, savedWorld, stored) : world;
      session.savedWorld = withWorldMetadata(savedWorld, source);
    },
    restore(snapshot) {
      const restored = _editorCloneJson(snapshot.world);
      // No undo takes back when the service has stored what.
      if (restored && world) {
        restored.contentRevision = world.contentRevision;
        restored.updatedAt = world.updatedAt;
      }
      open(restored, _editorCloneJson(snapshot.cells));
    },
    release,
  };
  return session;
}
