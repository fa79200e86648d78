export interface MountedDialog {
  dialog: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

/** Mount and release of a modal dialog that stands at the end of the body, once in each document. */
export function defineBodyDialog({ id, titleId, markup }: { id: string; titleId: string; markup: string }) {
  const dialogs = new WeakMap<Document, HTMLElement>();
  return {
    mount(document: Document): MountedDialog {
      const present = dialogs.get(document);
      if (present?.isConnected) return { dialog: present, fresh: false };
      const dialog = document.createElement('div');
      dialog.id = id;
      dialog.tabIndex = -1;
      dialog.setAttribute('role', 'dialog');
      dialog.setAttribute('aria-modal', 'true');
      dialog.setAttribute('aria-labelledby', titleId);
      dialog.innerHTML = markup;
      document.body.append(dialog);
      dialogs.set(document, dialog);
      return { dialog, fresh: true };
    },
    release(document: Document): void {
      dialogs.get(document)?.remove();
      dialogs.delete(document);
    },
  };
}
