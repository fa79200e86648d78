/*
 * Puts the lobby into a bots-only state for a recording and gives the player's draft back
 * afterwards. One closure variable holds the saved draft and also marks that a capture is running,
 * so adding a bot, starting and ending do nothing until opening has succeeded. Ending restores
 * opponents, email selections and rules, then clears the mark.
 */
import { VERSUS_BOTS, versusBot } from '../../rules/versus/versus-bots';
import { normalizeVersusRules, type VersusRules } from '../../rules/versus/versus-rules';
import type { LobbyContext } from './lobby-context';
import type { VersusLobby } from './lobby-types';

/** The trailer's lobby: bots only, and no service. The player's own room waits meanwhile. */
export interface VideoCapture {
  open: VersusLobby['openVideoCapture'];
  /**
   * False when no capture is running or the id belongs to no bot.
   */
  addBot(id: string): boolean;
  /** Hands over to the tour's match. */
  start(): void;
  end(): void;
}

interface Capture {
  onStart(): unknown;
  opponents: string[];
  emailSelections: [string, string][];
  rules: VersusRules;
}

export function createVideoCapture(lobby: LobbyContext): VideoCapture {
  const { bridge, state, draft } = lobby;
  let capture: Capture | null = null;

  return {
    open(player, onStart, rules = {}) {
      // A second open is refused as well: it would overwrite the saved draft with the capture's
      // own.
      if (capture || !bridge.environment.document.body.classList.contains('trailer-capture-mode'))
        return false;
      // Must come before resetSelection and the new rules below, because end() refills the draft
      // from these copies.
      capture = {
        onStart,
        opponents: [...draft.opponents],
        emailSelections: [...draft.emailSelections],
        rules: draft.rules,
      };
      state.capturePlayer = player;
      lobby.socket.stop();
      lobby.statuses.cancel();
      lobby.ruleSync.discard();
      draft.resetSelection();
      draft.rules = normalizeVersusRules(rules);
      lobby.setExperienceMode('versus');
      lobby.shell.show();
      state.preparation = 'none';
      state.view = 'public';
      state.authRequired = false;
      lobby.players.seedBots();
      lobby.list.showOnly(VERSUS_BOTS.map(({ id }) => id));
      lobby.refreshLanguage();
      return true;
    },

    addBot(id) {
      if (!capture || !versusBot(id)) return false;
      lobby.room.seat(id);
      return true;
    },

    start: () => void capture?.onStart(),

    end() {
      if (!capture) return;
      lobby.shell.close();
      draft.resetSelection();
      for (const id of capture.opponents) draft.opponents.add(id);
      for (const [id, email] of capture.emailSelections) draft.emailSelections.set(id, email);
      draft.rules = capture.rules;
      // Cleared only now, since the lines above still read the saved draft.
      capture = state.capturePlayer = null;
      bridge.onMatchEliminated();
    },
  };
}
