// node --import tsx server/realtime/relay.bench.ts [matches]: what one process carries. Takes about a minute.
import { availableParallelism, loadavg } from 'node:os';
import { measureRelay } from './relay-load.fixture';

const DURATION_MS = 10_000;
/**
 * The default makes 4000 players, who at two messages a second each should send about 80,000 in
 * the measured ten seconds.
 */
const matches = Number(process.argv[2] ?? 2000);
const load = await measureRelay(matches, DURATION_MS);

// The machine's load is the average of the last minute, so it includes the setup and this bench's
// own work.
console.log(`${matches} matches on one process, for ${DURATION_MS / 1000} s
  relay time: ${load.medianMs.toFixed(1)} ms, ${load.p99Ms.toFixed(1)} ms at the 99th percentile (goal: under 20)
  memory: ${load.peakMegabytes.toFixed(0)} MB at most (goal: under 400)
  processor: ${(load.processorShare * 100).toFixed(0)} % of one core; the machine's load is ${loadavg()[0].toFixed(1)} on ${availableParallelism()} cores
  ${load.messages} messages, ${load.lostMessages} lost; ${load.requests} requests, ${load.failedRequests} failed`);
