/*
 * Saves classic campaigns as the administrator and reads them back as a guest, to check both the
 * validation and the revision count.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startTestService } from '../service.fixture';

function campaign(target: number) {
  const board = Array.from({ length: 10 }, () => Array(8).fill(0));
  const level = { timer: 60, target, spawnColumn: 3, pool: 4, boards: [board, board] };
  return { version: 1, worlds: [1, 2, 3, 4].map((id) => ({ id, levels: [level] })) };
}

it('stores only a valid campaign that was edited from the present revision', async () => {
  const service = await startTestService();
  onTestFinished(service.close);
  const save = async (target: number, revision: number) =>
    (await service.as('admin').put('/admin/classic/levels', { data: campaign(target), revision })).status;

  expect((await service.guest.get('/classic/levels')).body).toEqual({ ok: true, revision: 0, found: false });
  // The first save makes revision 1, so the second, still based on 0, conflicts. A target of 100
  // is invalid and leaves the revision alone, which is why the last save from 1 succeeds and makes
  // 2.
  expect([await save(5, 0), await save(6, 0), await save(100, 1), await save(7, 1)]).toEqual([
    200, 409, 400, 200,
  ]);
  expect((await service.guest.get('/classic/levels')).body).toEqual({
    ok: true,
    revision: 2,
    found: true,
    data: campaign(7),
  });
});
