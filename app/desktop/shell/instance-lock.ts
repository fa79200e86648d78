import { createHash } from 'node:crypto';
import { mkdirSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { json } from 'node:stream/consumers';

/** The shortest limit that a system sets for the path of a socket. */
const LONGEST_SOCKET_PATH = 103;

function socketPath(profileFolder: string): string {
  const name = `quorravel-${createHash('sha256').update(profileFolder).digest('hex').slice(0, 16)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  const own = join(profileFolder, 'instance.sock');
  return Buffer.byteLength(own) <= LONGEST_SOCKET_PATH
    ? own
    : join(process.env.XDG_RUNTIME_DIR || tmpdir(), name);
}

const listen = (server: Server, path: string) =>
  new Promise<void>((resolve, reject) => server.once('error', reject).listen(path, resolve));

const handOver = (path: string, commandLine: readonly string[]) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(path, () => socket.end(JSON.stringify(commandLine), () => resolve(true)));
    socket.on('error', () => resolve(false));
  });

/**
 * One game for each profile. Answers what releases the lock, or null when another instance holds it;
 * that one has then been given the command line.
 */
export async function takeInstanceLock(
  profileFolder: string,
  commandLine: readonly string[],
  onSecondInstance: (commandLine: unknown[]) => void,
): Promise<(() => void) | null> {
  mkdirSync(profileFolder, { recursive: true, mode: 0o700 });
  const path = socketPath(profileFolder);
  const server = createServer((socket) => {
    json(socket).then(
      (given) => onSecondInstance(Array.isArray(given) ? given : []),
      () => {},
    );
  });
  try {
    await listen(server, path);
  } catch {
    if (await handOver(path, commandLine)) return null;
    // Left behind by a game that was killed.
    rmSync(path, { force: true });
    await listen(server, path);
  }
  return () => void server.close();
}
