export interface MenuNotificationBadgesDeps {
  document: Pick<Document, 'getElementById'>;
  isGoogleSignedIn(): boolean;
  /** The player is the one who approves the worlds of the community. */
  isLocalModerationUser(): boolean;
  /** The player still has to accept the editor's terms. */
  editorTermsRequired(): boolean;
  /** Asks for the editor's worlds. Never opens a sign-in. */
  fetchModeration(): Promise<Response>;
}

/** The small counts on the menu's items: what waits for the player. */
export interface MenuNotificationBadges {
  setBadge(id: string, count?: unknown): void;
  /** Writes the present counts on a menu that has just been mounted. */
  sync(): void;
  setFriendCount(count?: unknown): void;
  setModerationCount(count?: unknown): void;
  /** Asks the backend how many worlds wait for approval. Never rejects. */
  refreshModeration(): Promise<void>;
  readonly moderationCount: number;
}

interface ModerationWorlds {
  moderationWorlds?: readonly { isPublic?: unknown; approved?: unknown }[];
}

const readCount = (count: unknown): number => Math.max(0, Math.floor(Number(count)) || 0);
const countText = (count: number): string => (count > 99 ? '99+' : String(count));

export function createMenuNotificationBadges(deps: MenuNotificationBadgesDeps): MenuNotificationBadges {
  const { document } = deps;
  let friendCount = 0;
  let moderationCount = 0;
  /** Rises with every change, so that a late answer finds out that it comes too late. */
  let moderationGeneration = 0;

  function write(id: string, text: string, isVisible: boolean): void {
    const badge = document.getElementById(id);
    if (!badge) return;
    badge.textContent = text;
    badge.classList.toggle('visible', isVisible);
  }

  function setBadge(id: string, count: unknown = 0): void {
    const shown = readCount(count);
    write(id, countText(shown), shown > 0);
  }

  function sync(): void {
    const isSignedIn = deps.isGoogleSignedIn();
    const friends = isSignedIn ? friendCount : 0;
    const worlds = isSignedIn && deps.isLocalModerationUser() ? moderationCount : 0;
    setBadge('versus-friend-request-badge', friends);
    setBadge('community-moderation-badge', worlds);
    setBadge('play-notification-badge', friends + worlds);
  }

  function setModerationCount(count: unknown = 0): void {
    moderationGeneration += 1;
    moderationCount = readCount(count);
    const mustAccept = deps.editorTermsRequired();
    write(
      'level-editor-moderation-badge',
      mustAccept ? '!' : countText(moderationCount),
      mustAccept || moderationCount > 0,
    );
    sync();
  }

  async function countWaitingWorlds(): Promise<number> {
    const response = await deps.fetchModeration();
    if (!response.ok) throw new Error(`Moderation list: ${response.status}`);
    const { moderationWorlds = [] } = (await response.json()) as ModerationWorlds;
    return moderationWorlds.filter(({ isPublic, approved }) => isPublic === true && approved === false)
      .length;
  }

  return {
    setBadge,
    sync,
    setModerationCount,

    setFriendCount(count = 0) {
      friendCount = readCount(count);
      sync();
    },

    async refreshModeration() {
      moderationGeneration += 1;
      const generation = moderationGeneration;
      if (!deps.isLocalModerationUser()) {
        setModerationCount(0);
        return;
      }
      let waiting = 0;
      try {
        waiting = await countWaitingWorlds();
        if (!deps.isLocalModerationUser()) return;
      } catch {
        // Nobody knows the count, so none shows.
      }
      if (generation === moderationGeneration) setModerationCount(waiting);
    },

    get moderationCount() {
      return moderationCount;
    },
  };
}
