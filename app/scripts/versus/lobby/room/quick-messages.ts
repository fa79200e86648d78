import { isRecord } from '../../../rules/is-record';
import {
  localizeVersusQuickMessage,
  normalizeVersusQuickMessageValues,
  type QuickMessage,
  translateStandardQuickMessage,
  trimVersusQuickMessage,
  VERSUS_QUICK_MESSAGE_MAX_CHARS,
} from '../../../rules/versus/quick-messages';
import { isBotId } from '../../../rules/versus/versus-bots';
import type { QuickMessageMessage } from '../../../rules/wire/socket';
import { textOf } from '../../stream/wire-values';
import type { LobbyContext } from '../lobby-context';
import type { VersusLobby } from '../lobby-types';
import { all, part, setLabel, setText } from '../screen/screen-parts';

const ARROWS = ['↑', '→', '↓', '←'];

/** The four messages of the current mode: edited in the lobby, sent and received in a match. */
export interface QuickMessages
  extends Pick<
    VersusLobby,
    'quickMessages' | 'setQuickMessages' | 'sendQuickMessage' | 'receiveBotQuickMessage'
  > {
  /** Reads the stored messages again. */
  reload(): void;
  /** Messages that nobody has changed are in the player's language. */
  refreshLanguage(): void;
  receiveQuickMessage(packet: QuickMessageMessage): void;
  renderQuickMessages(): void;
  renderQuickHint(): void;
  /** Whether the hint was drawn for a controller; null before it was drawn. */
  hintGamepad(): boolean | null;
  edit(field: HTMLInputElement): void;
  commit(): void;
}

export function createQuickMessages(lobby: LobbyContext): QuickMessages {
  const { bridge, state, t } = lobby;
  const { crypto } = bridge.environment;
  const stored = (mode = state.experienceMode) =>
    normalizeVersusQuickMessageValues(bridge.quickMessages(mode), bridge.language());
  let messages = stored();
  /** The place whose text is being typed, until that is the player's choice. */
  let typedPlace = -1;
  let hintGamepad: boolean | null = null;

  /** The service repeats what was stored last, while the next message is already being typed. */
  function takeOver(values: QuickMessage[]): void {
    messages = values.map((value, place) => (place === typedPlace ? (messages[place] ?? value) : value));
  }

  const copy = (): QuickMessage[] => structuredClone(messages);

  /** A guest may have come to the match past the lobby, which then still shows the messages of the other mode. */
  function inUse(): readonly QuickMessage[] {
    const mode = state.activeMatch?.gameMode ?? state.experienceMode;
    return mode === state.experienceMode ? messages : stored(mode);
  }

  /** Of a stranger's translations, only texts are looked at. */
  function displayed(message: unknown): string {
    const safe = isRecord(message)
      ? Object.fromEntries(Object.entries(message).map(([code, text]) => [code, textOf(text)]))
      : message;
    return localizeVersusQuickMessage(safe, bridge.language());
  }

  /** The round that is being played. */
  function scope() {
    const challenge = state.activeMatch;
    const round = challenge?.match?.world?.round;
    return challenge && round !== undefined && Number.isInteger(round)
      ? { challengeId: challenge.id, round }
      : null;
  }

  const inRoster = (id: string) => state.activeMatch?.roster.includes(id) ?? false;

  function isPlaying(): boolean {
    const match = state.activeMatch?.state === 'started' ? state.activeMatch.match : undefined;
    const own = match?.players.find(({ id }) => id === lobby.user()?.sub);
    return match?.world.phase === 'playing' && own?.status === 'alive';
  }

  function showText(field: HTMLInputElement, text: string): void {
    // Writing the same text again would move the caret.
    if (field.value !== text) field.value = text;
    setText(
      field.closest('.vs-quick-slot'),
      '.vs-quick-count',
      `${[...text].length}/${VERSUS_QUICK_MESSAGE_MAX_CHARS}`,
    );
  }

  function renderQuickHint(): void {
    if (!state.screen) return;
    hintGamepad = bridge.gamepad();
    const key = lobby.createElement('kbd', 'vs-input-key', hintGamepad ? 'R1' : 'Ctrl');
    part(state.screen.root, '.vs-quick-hint').replaceChildren(
      t('quickMessagesHintStart'),
      key,
      t('quickMessagesHintEnd'),
    );
  }

  function renderQuickMessages(): void {
    if (!state.screen) return;
    renderQuickHint();
    all<HTMLInputElement>(state.screen.root, '[data-quick-message]').forEach((field, index) => {
      field.placeholder = t('quickPlaceholder').replace('{number}', String(index + 1));
      setLabel(field, `${field.placeholder}, ${ARROWS[index]}`);
      showText(field, displayed(messages[index]));
    });
  }

  return {
    quickMessages: () => structuredClone([...inUse()]),
    renderQuickMessages,
    renderQuickHint,
    hintGamepad: () => hintGamepad,

    commit() {
      typedPlace = -1;
      bridge.onQuickMessagesChange(copy(), state.experienceMode);
    },

    reload() {
      typedPlace = -1;
      messages = stored();
    },

    refreshLanguage: () => takeOver(stored()),

    setQuickMessages(values, mode = state.experienceMode) {
      if (mode === state.experienceMode) {
        takeOver(normalizeVersusQuickMessageValues(values, bridge.language(), { defaults: false }));
        if (state.open) renderQuickMessages();
      }
      return copy();
    },

    edit(field) {
      const index = Number(field.dataset.quickMessage);
      if (messages[index] === undefined) return;
      const text = trimVersusQuickMessage(field.value);
      messages[index] = text;
      typedPlace = index;
      const { selectionStart: caret } = field;
      showText(field, text);
      // What was cut off stood at the end. The player may be typing elsewhere.
      if (field.selectionStart !== caret) field.setSelectionRange(caret, caret);
    },

    sendQuickMessage(index) {
      const text = inUse()[Number(index)];
      const round = scope();
      if (text === undefined || !displayed(text).trim() || !round || !isPlaying()) return false;
      return lobby.socket.send({ action: 'quick.message', id: crypto.randomUUID(), ...round, text });
    },

    receiveQuickMessage(packet) {
      // The sender's page knows it in the sender's language only.
      const text = translateStandardQuickMessage(displayed(packet.text).trim(), bridge.language());
      const round = scope();
      if (!text || !round || packet.challengeId !== round.challengeId || packet.round !== round.round) return;
      if (packet.from === lobby.user()?.sub || !inRoster(packet.from)) return;
      bridge.onQuickMessage({ ...packet, text, local: false });
    },

    receiveBotQuickMessage(packet) {
      const from = textOf(packet?.botId) || textOf(packet?.from);
      const targetId = textOf(packet?.targetId);
      const text = displayed(packet?.text).trim();
      const round = scope();
      if (!text || !round || !isBotId(from) || !inRoster(from) || targetId !== lobby.user()?.sub)
        return false;
      const category = textOf(packet?.category);
      bridge.onQuickMessage({
        id: crypto.randomUUID(),
        from,
        targetId,
        text,
        category,
        ...round,
        local: false,
      });
      return true;
    },
  };
}
