/*
 * Keeps one rival selected and turns what arrives about that rival into the preview. Boards of
 * humans and of bots elsewhere come through a viewer and are decoded against the last state, while
 * bots that run here hand their frames in directly. Both ways end in `show`, which sets the state
 * and informs the bridge together. At most one viewer is current, and it is closed before another
 * takes its place.
 */
import { isRecord } from '../../rules/is-record';
import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../rules/versus/board-activity';
import { isBotId } from '../../rules/versus/versus-bots';
import type { PlayerCard } from '../../rules/wire/challenge';
import { decodeBoard, encodeBoard } from './board-codec';
import { type BoardSample, type BoardStreamState, META } from './board-frame';
import type { IntelPayload } from './intel-types';
import { type BoardViewer, createBoardViewer } from './peers/board-viewer';
import type { StreamMatch } from './stream-match';
import type { VersusStream, VersusStreamBridge } from './stream-types';
import { isFiniteNumber } from './wire-values';

interface BotSample extends BoardSample {
  intel: IntelPayload | null;
}

export interface WatchedRivalDeps {
  bridge: VersusStreamBridge;
  match: StreamMatch;
  onResult(from: string, payload: unknown): void;
  /** A channel has been given up, and what was on its way may be lost. */
  onChannelGone(): void;
}

/** The selected rival, and that rival's board: from a viewer, or straight from a bot that runs here. */
export interface WatchedRival
  extends Pick<
    VersusStream,
    'watch' | 'selected' | 'state' | 'selectedIsActive' | 'receiveBotFrame' | 'reconnect' | 'refresh' | 'tick'
  > {
  viewer(): BoardViewer | null;
  /** Closes the viewer, clears the preview and selects nobody. */
  deselect(): void;
  forgetFallenBots(): void;
}

export function createWatchedRival({
  bridge,
  match,
  onResult,
  onChannelGone,
}: WatchedRivalDeps): WatchedRival {
  const { environment } = bridge;
  const newWatchId = (): string => environment.crypto.randomUUID();
  // The latest sample by bot. It outlives the selection, so returning to a bot shows its last
  // known board at once.
  const botSamples = new Map<string, BotSample>();
  let selected: string | null = null;
  let card: PlayerCard | null = null;
  let viewer: BoardViewer | null = null;
  // Besides being the board on show, this is the base that the next packet from a viewer is
  // decoded against.
  let state: BoardStreamState | null = null;

  function show(sample: BoardSample | null): void {
    state = sample?.current ?? null;
    bridge.onBoard(sample, card);
  }

  // Reports with the current card, so it has to run before the card is dropped.
  function clearPreview(): void {
    show(null);
    bridge.onIntel(null, card);
  }

  function closeViewer(): void {
    viewer?.close();
    viewer = null;
  }

  // A packet that can't be decoded but is newer than the state means that something was missed, so
  // a whole frame is asked for. With the state at 7, a failing 9 asks for one, while a failing 7
  // or 6 is late or a duplicate and is ignored.
  function receiveBoard(packet: unknown): boolean {
    const current = decodeBoard(packet, state);
    if (current) show({ previous: state, current, receivedAt: environment.performance.now() });
    else if (isRecord(packet) && isFiniteNumber(packet.s) && packet.s > (state?.sequence ?? 0))
      viewer?.tell('resync');
    return current !== null;
  }

  /** One that goes on under its watch id leaves the last picture until the next one comes. */
  function startViewer(targetId: string, failures = 0, watchId?: string): void {
    closeViewer();
    viewer = createBoardViewer({
      environment,
      match,
      targetId,
      watchId: watchId ?? newWatchId(),
      failures,
      onBoard: receiveBoard,
      onIntel: (payload) => bridge.onIntel(payload, card),
      onResult: (payload) => onResult(targetId, payload),
      onRenewed: onChannelGone,
    });
    // The first frame is a whole one.
    if (watchId) state = null;
    else clearPreview();
    // Comes last, when the viewer is in place and the state is reset, so that an answer finds both
    // ready.
    viewer?.subscribe();
  }

  function observeBot(botId: string): void {
    bridge.botTransport?.observe(botId);
    const sample = botSamples.get(botId) ?? null;
    show(sample);
    bridge.onIntel(sample?.intel ?? null, card);
  }

  // Sends the rival nothing; a caller that wants the watch ended at the other side has to say so
  // first.
  function deselect(): void {
    closeViewer();
    if (selected !== null) clearPreview();
    selected = card = null;
  }

  return {
    watch(id) {
      if (!match.active() || !match.isRival(id) || id === selected) return false;
      // Must come before `deselect`, which drops the viewer that carries the message.
      viewer?.tell('close');
      deselect();
      // Ends the observation of the previous bot before another may begin.
      bridge.botTransport?.observe('');
      selected = id;
      card = bridge.cards().find((player) => player.id === id) ?? null;
      // A bot that runs on another machine is watched through a viewer, just as a human is.
      if (isBotId(id) && bridge.botTransport?.authoritative()) observeBot(id);
      else startViewer(id);
      return true;
    },
    receiveBotFrame(botId, frame, intel, rank) {
      if (!match.active() || !isBotId(botId) || !match.isAlive(botId) || !frame) return false;
      // Ranks are passed on for bots that aren't selected too; their frames are accepted but not
      // kept.
      if (rank) bridge.onBotRank(botId, rank);
      if (botId !== selected) return true;

      // Through the codec, so that the preview gets of a bot just what it would get of anybody.
      const previous = botSamples.get(botId)?.current ?? null;
      // Encoded and decoded without a base, so each frame is whole and stands alone. The sequence
      // continues from the last sample: 1 for the first frame, 5 after a 4.
      const current = decodeBoard(encodeBoard(frame, null, (previous?.sequence ?? 0) + 1)?.packet, null);
      if (!current) return false;
      const sample = { previous, current, receivedAt: environment.performance.now(), intel: intel ?? null };
      botSamples.set(botId, sample);
      show(sample);
      if (intel) bridge.onIntel(intel, card);
      return true;
    },
    tick(now) {
      viewer?.repeatSubscriptionIfDue(now);
      // A bot observed here has no viewer and so never goes stale.
      if (selected === null || !viewer?.isStale(now)) return;
      viewer.tell('close');
      // Without a watch id this counts as a new watch, which also clears the preview. The failure
      // count is carried over and raised, and it lengthens the wait before the next attempt.
      startViewer(selected, viewer.failures + 1);
      onChannelGone();
    },
    reconnect() {
      if (!viewer || selected === null || !match.active()) return;
      // Sockets are renewed in the middle of a match.
      startViewer(selected, viewer.failures, viewer.watchId);
      onChannelGone();
    },
    // Forgetting the state lets the next whole frame in whatever its sequence is. Until it comes,
    // `state()` gives null while the preview keeps its picture.
    refresh() {
      state = null;
      viewer?.tell('resync');
    },
    selected: () => selected,
    state: () => state,
    // In a campaign race being alive isn't enough: the last board must say that the rival is
    // playing, so without a board the answer is false.
    selectedIsActive: () =>
      match.active() &&
      selected !== null &&
      match.isAlive(selected) &&
      (!match.isCampaignRace() || state?.meta[META.activity] === VERSUS_BOARD_ACTIVITY_PLAYING),
    viewer: () => viewer,
    deselect,
    forgetFallenBots() {
      // Deleting from a map while going through its keys is well defined and skips none of the
      // others.
      for (const botId of botSamples.keys()) if (!match.isAlive(botId)) botSamples.delete(botId);
    },
  };
}
