/*
 * Fills the error log to its rate limit, then reads it back page by page while deleting from it,
 * so that a cursor which skips or repeats reports would show.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startTestService } from '../service.fixture';

it('takes sixty reports a minute, and pages them newest first while some are deleted', async () => {
  const service = await startTestService();
  onTestFinished(service.close);
  const report = (score: number) => service.guest.post('/errors', { eventType: 'client_error', score });
  for (let score = 0; score < 60; score++) {
    await report(score);
    // Gives each report a receivedAt of its own; reports of one millisecond would be ordered by
    // their random ids.
    service.advance(1);
  }
  expect((await report(60)).status).toBe(503);

  const admin = service.as('admin');
  const seen: number[] = [];
  let nextToken = '';
  do {
    const { body } = await admin.get(`/admin/client-errors?nextToken=${nextToken}`);
    seen.push(...body.errors.map((error: { score: number }) => error.score));
    expect((await admin.delete(`/admin/client-errors/${body.errors[0].id}`)).status).toBe(200);
    nextToken = body.nextToken;
  } while (nextToken);
  expect(seen).toEqual(Array.from({ length: 60 }, (_, index) => 59 - index));
});
