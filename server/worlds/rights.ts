import type { FastifyRequest } from 'fastify';
import { readAccount } from '../accounts/accounts';
import type { Caller } from '../accounts/callers';
import { editorTermsStatus, readEditorAccess } from '../accounts/editor-standing';
import { forbidden, Refusal } from '../http/refusal';
import type { Services } from '../services';
import type { WorldRow } from './world-rows';

/** The gate before everything under `/editor`. */
export async function admitDesigner(
  { callers, db, clock }: Services,
  request: FastifyRequest,
): Promise<Caller> {
  const caller = await callers.player(request);
  if (caller.isAdmin) return caller;
  const access = await readEditorAccess(db, caller, clock());
  if (!access.canAccessEditor) {
    throw new Refusal(403, 'EDITOR_STRIKES_BLOCKED', 'The editor is locked for this account.', access);
  }
  const terms = editorTermsStatus(await readAccount(db, caller.sub));
  if (!terms.accepted) {
    throw new Refusal(403, 'EDITOR_TERMS_REQUIRED', 'Accept the terms of the editor first.', {
      editorTermsStatus: terms,
    });
  }
  return caller;
}

/** For a route of the editor that takes a large body. */
export const roomForDesigners = (services: Services, bodyLimit: number) => ({
  bodyLimit,
  config: { admit: (request: FastifyRequest) => admitDesigner(services, request) },
});

/** The official worlds are the administrator's. */
const owns = (caller: Caller, world: WorldRow) =>
  world.official ? caller.isAdmin : world.userId === caller.sub;
/** A draft is its designer's secret, also from the administrator. */
const moderates = (caller: Caller, world: WorldRow) => caller.isAdmin && world.isPublic === 1;
const edits = (caller: Caller, world: WorldRow) => owns(caller, world) && !world.isPublic;

const RIGHTS = {
  read: (caller, world) => owns(caller, world) || moderates(caller, world),
  reorder: (caller, world) => !world.official && owns(caller, world),
  edit: edits,
  editAsModerator: (caller, world) => edits(caller, world) || moderates(caller, world),
  publish: (caller, world) => !world.official && owns(caller, world),
  withdraw: (caller, world) => !world.official && (owns(caller, world) || moderates(caller, world)),
  judge: (caller, world) => !world.official && caller.isAdmin,
  delete: (caller, world) => !world.official && (edits(caller, world) || moderates(caller, world)),
} satisfies Record<string, (caller: Caller, world: WorldRow) => boolean>;

export type Right = keyof typeof RIGHTS;

export function requireRight(right: Right, caller: Caller, world: WorldRow): void {
  if (RIGHTS[right](caller, world)) return;
  // Its designer may have published it in another window.
  if (right === 'edit' && owns(caller, world))
    throw new Refusal(403, 'WORLD_PUBLISHED', 'A published world must be retired before it is edited.');
  // Its designer may have taken it back during the review.
  if (caller.isAdmin && !world.official && !world.isPublic)
    throw new Refusal(403, 'EDITOR_CHANGED', 'This world is not handed in for review.');
  throw forbidden();
}

/** `adminModeration` only tells what the caller means to do; whether he may is decided as ever. */
export const editRight = (adminModeration: boolean): Right => (adminModeration ? 'editAsModerator' : 'edit');
