// Draft -> published and pending -> approved. Withdrawing and rejecting lead back to the draft.
import type { Caller } from '../accounts/callers';
import type { Db } from '../database/database';
import { Refusal } from '../http/refusal';
import { forgetContent } from '../scores/boards';
import { requireRight } from './rights';
import { readCreator, type WorldChanges, type WorldRow } from './world-rows';

export interface Visibility {
  isPublic?: boolean;
  approved?: boolean;
}

/** Takes a held world out of the catalogue, with its scores and votes. */
export async function retireWorld(tx: Db, worldId: string): Promise<void> {
  if (
    await tx
      .selectFrom('campaign_world')
      .select('campaignId')
      .where('worldId', '=', worldId)
      .limit(1)
      .executeTakeFirst()
  ) {
    throw new Refusal(409, 'WORLD_IN_CAMPAIGN', 'This world is part of a campaign.');
  }
  await forgetContent(tx, worldId);
}

export async function changeVisibility(
  tx: Db,
  caller: Caller,
  world: WorldRow,
  { isPublic, approved }: Visibility,
  now: number,
): Promise<WorldChanges> {
  if (approved) {
    requireRight('judge', caller, world);
    if (!world.isPublic) throw new Refusal(409, 'EDITOR_CHANGED', 'This world is not handed in for review.');
    return { approved: 1, approvedAt: world.approvedAt || now };
  }
  if (approved === false || isPublic === false) {
    requireRight(approved === false ? 'judge' : 'withdraw', caller, world);
    await retireWorld(tx, world.worldId);
    return { isPublic: 0, approved: 0, approvedAt: 0 };
  }
  if (!isPublic) return {};
  requireRight('publish', caller, world);
  // The name under which a world appears is reviewed with it.
  return world.isPublic ? {} : { isPublic: 1, ...(await readCreator(tx, caller.sub)) };
}
