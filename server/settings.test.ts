import { expect, it } from 'vitest';
import { readSettings } from './settings';

it.each([
  ['QUORRAVEL_API_PORT', { QUORRAVEL_API_PORT: 'eighty' }],
  ['DATABASE_URL', { DATABASE_URL: 'mysql://me:secret@host/db' }],
  ['QUORRAVEL_WEB_ORIGIN', { QUORRAVEL_WEB_ORIGIN: 'example.org' }],
  ['QUORRAVEL_API_ORIGIN', { QUORRAVEL_HOST: '0.0.0.0' }],
  ['QUORRAVEL_STEAM_APP_ID', { QUORRAVEL_STEAM_API_KEY: 'secret' }],
])('names a wrong %s in one line, without its value', (name, environment) => {
  expect(() => readSettings(environment)).toThrow(new RegExp(`^${name}: (?!.*secret).+$`));
});

it('has a built-in administrator only while the local sign-in serves', () => {
  expect(readSettings({})).toMatchObject({ isLocal: true, administratorEmail: 'admin@quorravel.local' });
  expect(readSettings({ QUORRAVEL_GOOGLE_CLIENT_ID: 'id' }).administratorEmail).toBe('');
  const behindProxy = readSettings({ QUORRAVEL_API_ORIGIN: 'https://api.example.org' });
  expect(behindProxy).toMatchObject({ isLocal: false, administratorEmail: '' });
});
