import type { GamePorts } from '../../app/ports/game-ports';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

/** What the file is asked for; it decides which files show. */
export type ControllerFileKind = 'cover' | 'background' | 'map' | 'json';

export interface FileBrowserRoot {
  id: string;
  label: string;
  path: string;
}

export interface FileBrowserEntry {
  type: 'directory' | 'file';
  name: string;
  path: string;
  /** In lower case with its dot; files only. */
  extension?: string;
  /** In bytes. */
  size: number;
}

export type MapRule = 'square' | 'minSize' | 'transparency';

export interface FilePreview {
  kind: 'image' | 'json';
  name: string;
  size: number;
  /** 0 when nobody has measured it. */
  width?: number;
  height?: number;
  /** Empty when there is none. */
  dataUrl?: string;
  /** Maps only. */
  mapValidation?: Record<MapRule | 'valid', boolean>;
}

interface FolderListing {
  directory?: string;
  parent?: string | null;
  entries: readonly FileBrowserEntry[];
}

/** The player's files, as far as the desktop shell shows them. Every path stays within the roots. */
export interface DesktopFiles {
  getRoots(kind: ControllerFileKind): Promise<readonly FileBrowserRoot[]>;
  list(directory: string, kind: ControllerFileKind): Promise<FolderListing>;
  preview(path: string, kind: ControllerFileKind): Promise<FilePreview>;
  read(
    path: string,
    kind: ControllerFileKind,
  ): Promise<{ name: string; type: string; size: number; base64: string }>;
}

export interface ControllerFileBrowserDeps extends Pick<RuntimeEnvironment, 'document' | 'window'> {
  t: GamePorts['t'];
  applyI18n: GamePorts['applyI18n'];
  getControlInputSource(): 'keyboard' | 'gamepad' | 'mouse';
  /** The dialog that the controller walks; none ends that. */
  setGamepadModal(root: Element | null, focused?: Element | null): void;
  /** Without `focusDom`, the page's own focus stays where it is. */
  setGamepadModalFocus(element: Element | null, options?: { focusDom?: boolean }): boolean;
  isEditorGamepadOpen(): boolean;
  setEditorGamepadFocus(element: Element): void;
}

export type FileHandler = (file: File) => unknown;

export interface FileBrowserState {
  active: boolean;
  kind: ControllerFileKind | '';
  roots: readonly FileBrowserRoot[];
  directory: string;
  /** Null at a root. */
  parent: string | null;
  onFile: FileHandler | null;
  /** Gets the focus back. */
  origin: Element | null;
  /** An answer to an earlier request is dropped. */
  requestSequence: number;
  previewSequence: number;
  /** By kind and path, the oldest first. */
  previewCache: Map<string, FilePreview>;
  /** Where the player was last, for each kind. */
  preferredDirectories: Map<ControllerFileKind, string>;
}

/** Chooses a file of the desktop without a mouse. */
export interface ControllerFileBrowser {
  readonly state: Readonly<FileBrowserState>;
  /** The desktop's files; null in a browser. */
  api(): DesktopFiles | null;
  preview(entry: FileBrowserEntry | null | undefined): Promise<FilePreview | null>;
  /** False without the desktop's files. */
  open(kind: ControllerFileKind, onFile: FileHandler, origin?: Element | null): Promise<boolean>;
  close(options?: { restoreFocus?: boolean }): void;
  /** One folder up, or out; false when it isn't open. */
  back(): boolean;
}
