import { isRecord } from '../../../rules/is-record';
import type { StreamKind } from '../../../rules/wire/socket';
import { STUN_URL } from '../../../runtime/service-origins';
import type { VersusStreamBridge } from '../stream-types';
import { parseJson, textOf } from '../wire-values';

const CHANNEL_LABEL = 'board';
/** With this much waiting, a channel is given up rather than queued further. */
const CONGESTION_BYTES = 65_536;
const MAX_QUEUED_CANDIDATES = 128;
const LOST_STATES: readonly RTCPeerConnectionState[] = ['disconnected', 'failed', 'closed'];

export type ChannelKind = 'board' | 'intel' | 'attack' | 'attack_result' | 'resync';

export interface PeerLinkDeps {
  window: VersusStreamBridge['environment']['window'];
  /** To the other side, through the socket. */
  signal(kind: StreamKind, payload: unknown): void;
  onOpen(): void;
  onMessage(kind: unknown, payload: unknown): void;
  /** The negotiation, the connection or the channel failed. */
  onUnusable?(): void;
}

/** One end of the data channel between a watched player and a watcher. After `close` it calls nobody. */
export interface PeerLink {
  /** The watched side begins, or begins again: an offer that is `renewed` says so to the other side. */
  offer(renewed?: boolean): void;
  acceptOffer(description: unknown): void;
  acceptAnswer(description: unknown): void;
  addCandidate(candidate: unknown): void;
  isOpen(): boolean;
  /** False when the channel isn't open, is congested or refuses. */
  send(kind: ChannelKind, payload?: unknown): boolean;
  close(): void;
}

const descriptionOf = (type: RTCSdpType, payload: unknown): RTCSessionDescriptionInit => ({
  type,
  sdp: isRecord(payload) ? textOf(payload.sdp) : '',
});

export function createPeerLink(deps: PeerLinkDeps): PeerLink {
  let connection: RTCPeerConnection | null = null;
  let channel: RTCDataChannel | null = null;
  const candidates: RTCIceCandidateInit[] = [];

  const isOpen = () => channel?.readyState === 'open';

  function hangUp(): void {
    const ends = [channel, connection];
    channel = connection = null;
    for (const end of ends) end?.close();
  }

  function adopt(adopted: RTCDataChannel): void {
    channel = adopted;
    adopted.onopen = () => {
      if (channel === adopted) deps.onOpen();
    };
    adopted.onclose = adopted.onerror = () => {
      if (channel === adopted) deps.onUnusable?.();
    };
    adopted.onmessage = ({ data }) => {
      // A closed channel may still deliver what was queued.
      const message = channel === adopted && parseJson(data);
      if (isRecord(message)) deps.onMessage(message.k, message.p);
    };
  }

  /** Null where the page has no peer connections, or refuses another one. */
  function dial(): RTCPeerConnection | null {
    hangUp();
    if (!deps.window.RTCPeerConnection) return null;
    try {
      connection = new deps.window.RTCPeerConnection({ iceServers: STUN_URL ? [{ urls: STUN_URL }] : [] });
    } catch {
      return null;
    }
    const peer = connection;
    peer.onicecandidate = ({ candidate }) => {
      if (candidate && connection === peer) deps.signal('candidate', candidate.toJSON());
    };
    peer.onconnectionstatechange = () => {
      if (connection === peer && LOST_STATES.includes(peer.connectionState)) deps.onUnusable?.();
    };
    return peer;
  }

  function negotiate(peer: RTCPeerConnection, steps: () => Promise<void>): void {
    steps().catch(() => {
      if (connection === peer) deps.onUnusable?.();
    });
  }

  async function describe(
    peer: RTCPeerConnection,
    description: RTCSessionDescriptionInit,
    kind: 'offer' | 'answer',
    mark?: object,
  ): Promise<void> {
    await peer.setLocalDescription(description);
    if (connection === peer) deps.signal(kind, { ...descriptionOf(kind, peer.localDescription), ...mark });
  }

  function applyCandidates(): void {
    if (!connection?.remoteDescription) return;
    // One way that can't be used says nothing of the others; the connection tells when none is left.
    for (const candidate of candidates.splice(0)) connection.addIceCandidate(candidate).catch(() => {});
  }

  return {
    offer(renewed) {
      const peer = dial();
      if (!peer) return;
      negotiate(peer, async () => {
        adopt(peer.createDataChannel(CHANNEL_LABEL, { ordered: true }));
        await describe(peer, await peer.createOffer(), 'offer', renewed ? { renewed } : undefined);
      });
    },
    acceptOffer(description) {
      const peer = dial();
      if (!peer) {
        deps.signal('resync', null);
        return;
      }
      peer.ondatachannel = (event) => {
        if (connection === peer && !channel) adopt(event.channel);
      };
      negotiate(peer, async () => {
        await peer.setRemoteDescription(descriptionOf('offer', description));
        await describe(peer, await peer.createAnswer(), 'answer');
        applyCandidates();
      });
    },
    acceptAnswer(description) {
      const peer = connection;
      // The socket may deliver a message twice.
      if (!peer || peer.remoteDescription) return;
      negotiate(peer, async () => {
        await peer.setRemoteDescription(descriptionOf('answer', description));
        applyCandidates();
      });
    },
    addCandidate(candidate) {
      if (isRecord(candidate) && candidates.length < MAX_QUEUED_CANDIDATES) candidates.push(candidate);
      applyCandidates();
    },
    isOpen,
    send(kind, payload) {
      if (!channel || !isOpen() || channel.bufferedAmount >= CONGESTION_BYTES) return false;
      try {
        channel.send(JSON.stringify({ k: kind, p: payload }));
        return true;
      } catch {
        deps.onUnusable?.();
        return false;
      }
    },
    close() {
      candidates.length = 0;
      hangUp();
    },
  };
}
