export interface InvitationAudioUnlockDeps {
  notice: HTMLElement | null;
  getAudioCtx(): unknown;
}

/** A match starts without a gesture of the player, so the press on "Accept" is the one that allows its sound. */
export function createVersusInvitationAudioUnlock({ notice, getAudioCtx }: InvitationAudioUnlockDeps): {
  release(): void;
} {
  function unlock({ target }: Event): void {
    if ((target as Element | null)?.closest('button[data-action="accept"]')) getAudioCtx();
  }
  notice?.addEventListener('click', unlock, true);
  return { release: () => notice?.removeEventListener('click', unlock, true) };
}
