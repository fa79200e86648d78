// A service in a process of its own, for tests that kill it. It starts when its parent says so, and tells where it listens.
import { once } from 'node:events';
import { startService } from './service';
import { readSettings } from './settings';

process.on('disconnect', () => process.exit());
await once(process, 'message');
const service = await startService(readSettings(process.env));
const token = await service.services.outside.localIdentity?.issueToken({
  sub: 'ana',
  name: 'Ana',
  email: '',
});
process.send?.({ origin: service.origin, authorization: `Bearer ${token}` });
