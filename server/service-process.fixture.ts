// A service in a process of its own, for tests that kill it. It tells its parent where it listens.
import { startService } from './service';
import { readSettings } from './settings';

const service = await startService(readSettings(process.env));
const token = await service.services.outside.localIdentity?.issueToken({
  sub: 'ana',
  name: 'Ana',
  email: '',
});
process.on('disconnect', () => process.exit());
process.send?.({ origin: service.origin, authorization: `Bearer ${token}` });
