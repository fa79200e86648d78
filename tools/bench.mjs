// npm run bench [name]: measures what the *.bench.ts files describe.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { ensureInstalled, project } from './install.mjs';
import { fail } from './say.mjs';

try {
  await ensureInstalled();
  const vitest = join(project, 'node_modules', 'vitest', 'vitest.mjs');
  const child = spawn(process.execPath, [vitest, 'bench', '--run', ...process.argv.slice(2)], {
    cwd: project,
    stdio: 'inherit',
  });
  child.on('close', (code) => process.exit(code ?? 1));
} catch (error) {
  fail(error);
}
