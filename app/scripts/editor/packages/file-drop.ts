const DRAG_CLASS = 'json-import-drag';

export interface FileDropDeps {
  document: Document;
  screen: HTMLElement;
  signal: AbortSignal;
  editorIsOpen(): boolean;
  canImport(): boolean;
  onDrop(files: File[]): void;
}

/** Makes the whole level screen a place to drop files on, until the signal aborts. */
export function bindFileDrop({ document, screen, signal, ...deps }: FileDropDeps): void {
  /** Enters less leaves: both come for every element that the pointer crosses. */
  let depth = 0;

  function setDepth(next: number) {
    depth = Math.max(0, next);
    screen.classList.toggle(DRAG_CLASS, depth > 0);
  }

  function isOverWorldDialog(event: Event) {
    const dialog = document.getElementById('create-world-modal');
    return dialog?.classList.contains('active') && event.composedPath().includes(dialog);
  }

  function on(
    type: 'dragenter' | 'dragover' | 'dragleave' | 'drop',
    handle: (allowed: boolean, transfer: DataTransfer) => void,
  ) {
    const listener = (event: DragEvent) => {
      if (!deps.editorIsOpen() || !event.dataTransfer?.types.includes('Files')) return;
      if (isOverWorldDialog(event)) return setDepth(0);
      // Also where nothing may be imported: the browser would open the file in place of the game.
      event.preventDefault();
      event.stopPropagation();
      handle(deps.canImport(), event.dataTransfer);
    };
    document.addEventListener(type, listener, { capture: true, signal });
  }

  on('dragenter', (allowed) => allowed && setDepth(depth + 1));
  // A dialog may have opened over what is being dragged.
  on('dragleave', () => setDepth(depth - 1));
  on('dragover', (allowed, transfer) => {
    transfer.dropEffect = allowed ? 'copy' : 'none';
  });
  on('drop', (allowed, transfer) => {
    setDepth(0);
    if (allowed) deps.onDrop([...transfer.files]);
  });
  signal.addEventListener('abort', () => setDepth(0));
}
