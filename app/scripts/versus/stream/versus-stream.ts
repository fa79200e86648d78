/*
 * Joins the parts of the stream and decides which of them gets each message and in which order
 * they run. `ingest` follows the match and starts or ends rounds, `handle` sorts what comes from
 * the socket, and `tick` does the regular work of an active match. Attacks lean on both the
 * watched rival and the publishers, as either may hold a channel to the other player. All parts
 * share one match and one set of captures, so a capture set later takes effect without rebuilding
 * anything.
 */
import { isBotId } from '../../rules/versus/versus-bots';
import type { StreamMessage } from '../../rules/wire/socket';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { type AttackTraffic, createAttackTraffic } from './attack-traffic';
import { captureSetters } from './capture-setters';
import { createBoardPublishers } from './peers/board-publishers';
import { createRankTelemetry } from './rank-telemetry';
import { createStreamMatch } from './stream-match';
import type { StreamCaptures, VersusStream, VersusStreamBridge } from './stream-types';
import { createWatchedRival } from './watched-rival';

const FIRST_WATCH_DELAY_MS = 150;

/** A result counts in whichever round of the match it arrives. */
const isResult = (message: StreamMessage): boolean =>
  message.type === 'bot.attack_result' ||
  (message.type === 'match.event' && message.kind === 'attack_result');

/**
 * A human's frames travel only over data channels, so a missing channel costs the preview. Attacks, results, notices
 * and ranks always have a way through the socket.
 */
export function createVersusStream(bridge: VersusStreamBridge): VersusStream {
  const { environment } = bridge;
  const captures: StreamCaptures = {};
  const match = createStreamMatch(bridge);
  const rival = createWatchedRival({
    bridge,
    match,
    // Wrapped in a function because `attacks` doesn't exist yet: it needs the rival and the
    // publishers first. Passing its method directly would throw here.
    onResult: (from, payload) => attacks.receiveResult(from, payload),
    onChannelGone: () => attacks.repeatAwaited(),
  });
  const publishers = createBoardPublishers({
    environment,
    match,
    captures,
    onAttack: (from, payload) => attacks.receiveAttack(from, payload),
  });
  const attacks: AttackTraffic = createAttackTraffic({ bridge, match, rival, publishers });
  const telemetry = createRankTelemetry({ match, captures, connected: () => bridge.connected() });
  let firstWatch: TimerHandle | null = null;

  // With the rivals ann and bob, a round that follows one spent watching bob goes on with bob;
  // without a preference it starts with ann. While a timer is pending, further calls change
  // nothing, not even the preference.
  function watchSoon(preferred: string | null): void {
    firstWatch ??= environment.startTimeout(() => {
      firstWatch = null;
      const [first] = match.livingRivals();
      // Whoever was chosen during the delay stays chosen.
      if (first && rival.selected() === null)
        rival.watch(preferred && match.isRival(preferred) ? preferred : first);
    }, FIRST_WATCH_DELAY_MS);
  }

  // The timer goes first, or a choice prepared for the old round could be made in the next one.
  // Attacks are left alone, since a result may still arrive after the round.
  function endRound(): void {
    environment.cancelTimeout(firstWatch);
    firstWatch = null;
    telemetry.clear();
    rival.deselect();
    publishers.closeAll();
  }

  const ingest: VersusStream['ingest'] = (challenge) => {
    // Both are read before the new snapshot is held, because ending the round deselects the rival.
    const round = match.key();
    const watched = rival.selected();
    match.hold(challenge);
    rival.forgetFallenBots();
    if (match.key() !== round) {
      endRound();
      if (match.key()) watchSoon(watched);
    }
    // A world keeps its round when it turns from prepared to playable, and only then can it be watched.
    if (match.active() && rival.selected() === null) watchSoon(null);
  };

  function handle(message: StreamMessage): void {
    const scope = match.scope();
    const isOfThisRound = scope !== null && message.round === scope.round;
    if (message.challengeId !== match.id() || !(isOfThisRound || isResult(message))) return;
    // A bot transport that claims a message ends its way here, so its bots' traffic doesn't reach
    // the human paths below.
    if (bridge.botTransport?.handleNetworkMessage(message)) return;

    switch (message.type) {
      case 'bot.attack':
        attacks.receiveRemoteBotAttack(message.from, message.payload);
        break;
      case 'bot.attack_result':
        attacks.receiveResult(message.from, message.payload);
        break;
      case 'attack.notice':
        attacks.receiveNotice(message);
        break;
      case 'match.event':
        // Meant for a bot that doesn't run here.
        if (message.botId) break;
        if (message.kind === 'attack') attacks.receiveAttack(message.from, message.payload);
        else if (message.kind === 'attack_result') attacks.receiveResult(message.from, message.payload);
        break;
      case 'stream.watch':
        publishers.admit(message);
        break;
      case 'stream.message':
        // The same message type serves both directions. Watchers of the own board are asked first,
        // and what isn't theirs goes to the viewer of the rival.
        if (publishers.signal(message)) break;
        rival.viewer()?.signal(message);
        // The signal may have changed the way to the rival, so waiting attacks get their chance
        // now instead of at the next tick.
        attacks.flush();
        break;
    }
  }

  function tick(now: number): void {
    if (!match.active()) return;
    telemetry.tick(now);
    const bots = bridge.botTransport;
    if (bots?.needsLocalState(now))
      bots.sendLocalState(captures.summary?.() ?? null, captures.rank?.() ?? null, now);
    // Runs before the flush, so that attacks are sent with a stale viewer already replaced.
    rival.tick(now);
    attacks.flush();
    publishers.publish(now);
  }

  return {
    ingest,
    watch: rival.watch,
    handle,
    tick,
    // Holding no match ends the round by the usual path; the attacks need clearing on top of that.
    reset() {
      ingest(null);
      attacks.clear();
    },
    // The empty id stands for nobody being selected.
    sendAttack: (payload) => attacks.sendAttackTo(rival.selected() ?? '', payload),
    sendAttackTo: attacks.sendAttackTo,
    sendAttackResultTo: attacks.sendAttackResultTo,
    sendDirectResultTo: attacks.sendDirectResultTo,
    consumeSentAttack: attacks.consumeSentAttack,
    // Tells whether a match is active, not whether a frame went out.
    captureNow(now) {
      if (match.active()) publishers.publish(now, true);
      return match.active();
    },
    captureFullNow: (now) => match.active() && publishers.publishFull(now),
    receiveBotFrame: rival.receiveBotFrame,
    // Only ids of bots may enter this way; for a human's id the answer is false and nothing is
    // received.
    receiveBotAttack: (botId, packet) => isBotId(botId) && attacks.receiveAttack(botId, packet),
    receiveBotAttackResult: (botId, result) => isBotId(botId) && attacks.receiveResult(botId, result),
    selected: rival.selected,
    state: rival.state,
    selectedIsActive: rival.selectedIsActive,
    ...captureSetters(captures),
    reconnect() {
      publishers.reconnect();
      rival.reconnect();
    },
    refresh: rival.refresh,
  };
}
