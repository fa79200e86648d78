/*
 * Forks the service into a child process, fills it with matches of two and measures how it relays
 * rank updates between their sockets. The child first reports its origin and a token for each
 * player; the setups then open the sockets while paced timers already send HTTP requests. After a
 * warm-up the measuring window opens, and sends and arrivals count by the same timestamp test. The
 * `players` array ties this together: setups push into it while the timers draw from it.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { WebSocket } from 'ws';
import { comeOnline, launchMatch, openSocket } from '../online-play.fixture';
import { createTestClient } from '../service.fixture';

const PARALLEL_SETUPS = 16;
const TICK_MS = 5;
const WARM_UP_MS = 3000;
const RANK = {
  action: 'rank.update',
  level: 3,
  score: 12_000,
  health: 9000,
  effects: [],
  iceBootActive: false,
};

export interface RelayLoad {
  /** From the sender's call to the receiver's, so with the delays of the process that makes the load. */
  medianMs: number;
  p99Ms: number;
  messages: number;
  lostMessages: number;
  requests: number;
  failedRequests: number;
  peakMegabytes: number;
  /** Of one core. */
  processorShare: number;
}

interface LoadPlayer {
  authorization: string;
  challengeId: string;
  socket: WebSocket;
}

/** Has every player take a turn once in a period, evenly spread. */
function inTurns(
  players: LoadPlayer[],
  periodMs: number,
  take: (player: LoadPlayer) => void,
): NodeJS.Timeout {
  // `owed` holds turns that are due, fractions included, so a late tick is made up for. With 4000
  // players and a period of 500 ms, a 5 ms tick owes 40 turns and a 20 ms one 160. While there are
  // no players nothing is owed, so the loop never indexes the empty array.
  let [last, owed, next] = [performance.now(), 0, 0];
  return setInterval(() => {
    const now = performance.now();
    owed += (players.length * (now - last)) / periodMs;
    last = now;
    for (; owed >= 1; owed -= 1) {
      next = (next + 1) % players.length;
      take(players[next]);
    }
  }, TICK_MS);
}

/**
 * The child answers any message with its resource usage: processor times in microseconds, peak
 * memory in kilobytes. The next message is taken for the answer, so calls must not overlap.
 */
async function usageOf(host: ChildProcess): Promise<{ processorMs: number; peakMegabytes: number }> {
  host.send('usage');
  const [{ userCPUTime, systemCPUTime, maxRSS }] = await once(host, 'message');
  return { processorMs: (userCPUTime + systemCPUTime) / 1000, peakMegabytes: maxRSS / 1024 };
}

/** Matches of two on one process and an SQLite file: two messages a second each, with heartbeats, polls and presence. */
export async function measureRelay(matchCount: number, durationMs: number): Promise<RelayLoad> {
  const folder = mkdtempSync(join(tmpdir(), 'quorravel-relay-'));
  const host = fork(
    join(import.meta.dirname, 'relay-host.fixture.ts'),
    [join(folder, 'service.db'), `${2 * matchCount}`],
    {
      execArgv: ['--import', 'tsx'],
    },
  );
  const agent = new Agent({ keepAlive: true, maxSockets: 64 });
  const players: LoadPlayer[] = [];
  const timers: NodeJS.Timeout[] = [];
  const delays: number[] = [];
  const counts = { messages: 0, requests: 0, failedRequests: 0 };
  // No timestamp reaches infinity, so nothing sent during setup or warm-up is counted.
  let measuredFrom = Infinity;

  try {
    const [{ origin, tokens }] = await once(host, 'message', { signal: AbortSignal.timeout(60_000) });

    const ask = ({ authorization }: LoadPlayer, path: string, body?: object): void => {
      const headers = { authorization, 'content-type': 'application/json' };
      counts.requests += 1;
      request(origin + path, { agent, headers, method: body ? 'POST' : 'GET' }, (answer) => {
        // An unread body would keep its connection from going back to the agent, which has only
        // 64.
        if (answer.resume().statusCode !== 200) counts.failedRequests += 1;
      })
        .on('error', () => counts.failedRequests++)
        .end(JSON.stringify(body));
    };
    timers.push(
      inTurns(players, 10_000, (player) => ask(player, '/social/challenges')),
      inTurns(players, 10_000, (player) =>
        ask(player, '/social/challenges', { action: 'heartbeat', challengeId: player.challengeId }),
      ),
      inTurns(players, 35_000, (player) =>
        ask(player, '/social/presence', { sessionId: 'session', activity: 'available' }),
      ),
    );

    const receive = (data: Buffer): void => {
      const { sentAt } = JSON.parse(data.toString());
      // Sender and receiver share this process's clock, so the difference is a true delay.
      // Messages without `sentAt` fail the comparison and are skipped.
      if (sentAt >= measuredFrom) delays.push(performance.now() - sentAt);
    };
    const setUp = async (first: number): Promise<void> => {
      // The 16 setups start at 0 to 15 and step by 16, so each match is made exactly once.
      for (let index = first; index < matchCount; index += PARALLEL_SETUPS) {
        const pair = [2 * index, 2 * index + 1].map((player) => `Bearer ${tokens[player]}`);
        const clients = pair.map((authorization) => createTestClient(origin, authorization));
        await comeOnline(clients[0]);
        const { id } = await launchMatch(clients[0], clients[1], `p${2 * index + 1}`);
        for (const [seat, authorization] of pair.entries()) {
          const { socket } = await openSocket(clients[seat]);
          socket.removeAllListeners('message').on('message', receive);
          players.push({ authorization, challengeId: id, socket });
        }
      }
    };
    await Promise.all(Array.from({ length: PARALLEL_SETUPS }, (_, first) => setUp(first)));

    const talking = inTurns(players, 500, ({ socket, challengeId }) => {
      const sentAt = performance.now();
      if (sentAt >= measuredFrom) counts.messages += 1;
      // `routeMessage` passes on fields it doesn't know, which is how `sentAt` reaches the
      // partner. A round other than the match's would get the message dropped.
      socket.send(JSON.stringify({ ...RANK, challengeId, round: 1, sentAt }));
    });
    timers.push(talking);
    await sleep(WARM_UP_MS);
    const before = await usageOf(host);
    counts.requests = 0;
    measuredFrom = performance.now();
    await sleep(durationMs);
    clearInterval(talking);
    const { processorMs, peakMegabytes } = await usageOf(host);
    // Messages still under way get a second to arrive before the rest count as lost. The usage is
    // read before that, so this second adds no processor time.
    await sleep(1000);

    delays.sort((first, second) => first - second);
    return {
      ...counts,
      medianMs: delays[Math.floor(delays.length / 2)],
      p99Ms: delays[Math.floor(delays.length * 0.99)],
      lostMessages: counts.messages - delays.length,
      peakMegabytes,
      processorShare: (processorMs - before.processorMs) / durationMs,
    };
  } finally {
    for (const timer of timers) clearInterval(timer);
    for (const { socket } of players) socket.terminate();
    agent.destroy();
    // The folder may go only after the child has exited, since its database lies there. `kill`
    // returns false for a child already gone, whose exit event would never come.
    if (host.kill()) await once(host, 'exit');
    rmSync(folder, { recursive: true, force: true });
  }
}
