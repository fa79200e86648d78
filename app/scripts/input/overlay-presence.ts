/** Each dialog that keeps input from what lies behind it, with the class that it carries while it is open. */
export const GAME_OVERLAYS = [
  ['classic-editor-overlay', 'active'],
  ['classic-lore-overlay', 'active'],
  ['solo-resume-dialog', 'active'],
  // The same element shows the gem of an earlier victory, which blocks nothing.
  ['inferno-victory-overlay', 'inferno-victory-endgame'],
  ['audio-debug-dialog', 'audio-debug-overlay'],
  ['admin-shortcuts-overlay', 'open'],
  ['desktop-quit-dialog', 'open'],
  ['settings-signout-dialog', 'open'],
  ['settings-statistics-dialog', 'settings-statistics-overlay'],
  ['auth-modal', 'active'],
  ['rating-modal', 'active'],
  ['creator-level-hint-overlay', 'active'],
  ['hs-modal', 'active'],
  ['xp-modal', 'active'],
  ['world-scores-modal', 'active'],
  ['overlay-card', 'active-overlay'],
  ['gameover-img-overlay', 'active-overlay'],
  ['versus-match-result', 'is-visible'],
  ['controller-file-browser', 'active'],
  ['practice-upgrades-modal', 'active'],
  ['jackpot-overlay', 'active'],
  ['virtual-keyboard-overlay', 'active'],
] as const satisfies readonly OverlayMark[];

/** Those that belong to a visit of the editor. */
const EDITOR_OVERLAYS = [
  ['create-world-modal', 'active'],
  ['editor-campaign-dialog', 'active'],
  ['editor-exit-dialog', 'open'],
  ['editor-notice-dialog', 'open'],
  ['editor-delete-level-dialog', 'open'],
  ['editor-json-import-dialog', 'open'],
  ['editor-level-hint-dialog', 'open'],
  ['editor-publish-world-dialog', 'open'],
  ['image-moderation-dialog', 'open'],
  ['editor-terms-dialog', 'open'],
  ['mission-wizard', 'mw-active'],
] as const satisfies readonly OverlayMark[];

type OverlayMark = readonly [id: string, openClass: string];

export type EditorOverlayId = (typeof EDITOR_OVERLAYS)[number][0];
type GameOverlayId = (typeof GAME_OVERLAYS)[number][0];
export type BlockingOverlayId = GameOverlayId | EditorOverlayId;

const OPEN_CLASSES = new Map<BlockingOverlayId, string>([...GAME_OVERLAYS, ...EDITOR_OVERLAYS]);

/** A dialog that isn't in the page is closed. */
export const isOverlayOpen = (document: Pick<Document, 'getElementById'>, id: BlockingOverlayId): boolean =>
  document.getElementById(id)?.classList.contains(OPEN_CLASSES.get(id)!) ?? false;

export const openOverlays = (document: Pick<Document, 'getElementById'>): BlockingOverlayId[] =>
  [...OPEN_CLASSES.keys()].filter((id) => isOverlayOpen(document, id));

/** Whether another dialog is open besides this one, or any at all. It came later, and has the keys. */
export const isAnotherOverlayOpen = (
  document: Pick<Document, 'getElementById'>,
  id: BlockingOverlayId | null,
): boolean => openOverlays(document).some((other) => other !== id);

/** What only its owner can tell to be open. */
interface OwnersWord {
  controlsIntroActive(): boolean;
  specialIntroActive(): boolean;
  gamepadDisconnectDialogOpen(): boolean;
}

export interface OverlayPresenceDeps extends OwnersWord {
  document: Pick<Document, 'getElementById'>;
}

/** How each owner takes his dialog away, with nothing done of what it offers. */
type SilentCloses<Name extends string> = Readonly<Record<Name, () => unknown>>;
export type GameOverlayCloses = SilentCloses<GameOverlayId | keyof OwnersWord>;
export type EditorOverlayCloses = SilentCloses<EditorOverlayId>;

export interface OverlayPresence {
  /** Whether a dialog or an intro has the player's attention. */
  hasBlockingOverlayOpen(): boolean;
  /** Closes whichever of these are open. */
  closeInSilence(closes: GameOverlayCloses | EditorOverlayCloses): void;
}

export function createOverlayPresence(deps: OverlayPresenceDeps): OverlayPresence {
  const ownersWord: Readonly<Record<keyof OwnersWord, () => boolean>> = {
    controlsIntroActive: () => deps.controlsIntroActive(),
    specialIntroActive: () => deps.specialIntroActive(),
    gamepadDisconnectDialogOpen: () => deps.gamepadDisconnectDialogOpen(),
  };
  const names = [...OPEN_CLASSES.keys(), ...Object.keys(ownersWord)];

  const isOpen = (name: string): boolean =>
    name in ownersWord
      ? ownersWord[name as keyof OwnersWord]()
      : isOverlayOpen(deps.document, name as BlockingOverlayId);

  return {
    hasBlockingOverlayOpen: () => names.some(isOpen),
    closeInSilence(closes) {
      for (const [name, close] of Object.entries(closes)) {
        if (!isOpen(name)) continue;
        try {
          close();
        } catch (error) {
          // The others still have to go.
          console.error(`An open dialog failed to close: ${name}`, error);
        }
      }
    },
  };
}
