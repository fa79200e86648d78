/*
 * Asks `answerAppRequest` for files in a temporary folder and compares status and text. A `secret`
 * lies beside the two served folders, where a path that climbs out would find it.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { answerAppRequest } from './app-files';
import { folderWith } from './desktop.fixture';
import { APP_URL } from './settings';

// The encoded slashes keep the URL parser from resolving the dots, so these paths reach the folder
// check intact. `%a` is an incomplete escape, which can't be decoded.
it.each([
  [APP_URL, 200, 'page'],
  [`${APP_URL}/assets/a%20b.png?v=1`, 200, 'picture'],
  [`${APP_URL}%2e%2e%2fsecret`, 403, 'Forbidden'],
  [`${APP_URL}assets/..%2f..%2fsecret`, 403, 'Forbidden'],
  [`${APP_URL}%e0%a4%a`, 400, 'Bad request'],
  [`${APP_URL}missing.js`, 404, 'Not found'],
  ['https://other.quorravel.invalid/', 404, 'Not found'],
  ['no address', 400, 'Bad request'],
])('answers %s with %i', async (address, status, text) => {
  const root = folderWith({ 'dist/index.html': 'page', 'app/assets/a b.png': 'picture', secret: 'secret' });
  const answer = await answerAppRequest(address, {
    appFolder: join(root, 'app'),
    pageFolder: join(root, 'dist'),
  });
  expect([answer.status, String(answer.body)]).toEqual([status, text]);
});
