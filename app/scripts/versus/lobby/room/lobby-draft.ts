import type { VersusRules } from '../../../rules/versus/versus-rules';
import type { Participant } from '../../../rules/wire/challenge';
import type { LobbyPlayer } from '../lobby-types';
import { normalizeLobbyRules } from '../rules/competitive-presets';

/** The next room, before anybody is invited. It outlives the screen. */
export interface LobbyDraft {
  /** In the order of their slots. */
  readonly opponents: Set<string>;
  /** The address by which a player was found. */
  readonly emailSelections: Map<string, string>;
  /** Those who declined or left a room that was then cancelled: the host still sees their answer. */
  readonly departedReplies: Map<string, Participant>;
  rules: VersusRules;
  deselect(id: string): void;
  resetSelection(): void;
  selectedEmails(): Record<string, string>;
  retainSelectedProfiles(cache: Map<string, LobbyPlayer>): void;
  /** One partner, and no bot. */
  limitForCoop(cache: ReadonlyMap<string, LobbyPlayer>): void;
}

export function createVersusLobbyDraft(initialRules: Partial<VersusRules> | null | undefined): LobbyDraft {
  const opponents = new Set<string>();
  const emailSelections = new Map<string, string>();
  const departedReplies = new Map<string, Participant>();

  function deselect(id: string): void {
    opponents.delete(id);
    emailSelections.delete(id);
    departedReplies.delete(id);
  }

  return {
    opponents,
    emailSelections,
    departedReplies,
    rules: normalizeLobbyRules(initialRules),
    deselect,

    resetSelection() {
      opponents.clear();
      emailSelections.clear();
      departedReplies.clear();
    },

    selectedEmails: () => Object.fromEntries([...emailSelections].filter(([id]) => opponents.has(id))),

    retainSelectedProfiles(cache) {
      for (const id of cache.keys()) if (!opponents.has(id)) cache.delete(id);
    },

    limitForCoop(cache) {
      const partner = [...opponents].find((id) => !cache.get(id)?.bot);
      for (const id of opponents) if (id !== partner) deselect(id);
    },
  };
}
