// The service that the bench puts under load, in a process of its own, so that its memory is its own.
import { startService } from '../service';
import { readSettings } from '../settings';

const [database, playerCount] = process.argv.slice(2);
const { origin, services } = await startService({ ...readSettings({}), port: 0, database });
const tokens: (string | undefined)[] = [];
for (let index = 0; index < Number(playerCount); index += 1) {
  tokens.push(
    await services.outside.localIdentity?.issueToken({ sub: `p${index}`, name: `P${index}`, email: '' }),
  );
}
process.on('disconnect', () => process.exit());
process.on('message', () => process.send?.(process.resourceUsage()));
process.send?.({ origin, tokens });
