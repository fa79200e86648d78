/*
 * Serves a player's own account: profile, settings, seen helpers, collected cards and the
 * acceptance of the editor terms. Each route first identifies the caller, then checks the input
 * with a schema, and then writes. Changes that depend on stored values run in `withAccount`, which
 * holds the row between reading and writing. The profile and terms routes answer with the full
 * state, read anew after the write, while the others return just their own part.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { LEGENDARY_COLLECTION_CARD_IDS } from '../../app/scripts/rules/legendary-collection-ids';
import { foldForSearch } from '../../app/scripts/rules/search-text';
import { raiseSocialRevision } from '../database/stored-settings';
import { readableText } from '../database/text';
import { identifier, text } from '../http/fields';
import { parse, Refusal } from '../http/refusal';
import type { Services } from '../services';
import {
  type Account,
  readAccount,
  showablePicture,
  shownName,
  updateAccount,
  withAccount,
} from './accounts';
import type { Caller } from './callers';
import { EDITOR_TERMS, editorTermsStatus, readEditorAccess, termsAcceptedAt } from './editor-standing';
import { readGameStats } from './game-stats';
import { playerSettingsSchema, withChanges } from './player-settings';

const MAX_HELPERS = 2000;
const MAX_PICTURE_LENGTH = 64 * 1024;

/**
 * The name is tidied first and measured afterwards, so padding can't reach the minimum: spaces
 * around "A", a line break and "B" shrink to "A B", which has 3 characters. Spreading the string
 * counts code points, so an emoji made of a surrogate pair counts as one.
 */
const publicNameSchema = z
  .string()
  .transform((name) =>
    readableText(name)
      .replace(/[\s\p{Cc}]+/gu, ' ')
      .trim(),
  )
  .refine((name) => [...name].length >= 3 && [...name].length <= 24, 'must have 3 to 24 characters');

/**
 * A picture or country code that doesn't fit becomes an empty string, which the route takes as
 * "keep the stored one". A bad public name has no such fallback and fails the whole request.
 */
const profileSchema = z.object({
  name: text(100),
  picture: z.string().max(MAX_PICTURE_LENGTH).transform(showablePicture).catch(''),
  countryCode: z
    .string()
    .regex(/^[a-z]{2}$/i)
    .toUpperCase()
    .catch(''),
  publicName: publicNameSchema.nullish(),
});
/**
 * `changed` names the settings that the player altered on this device. Leaving it out has a
 * meaning of its own, see the route.
 */
const settingsSchema = z.object({
  settings: playerSettingsSchema,
  changed: z.array(z.string().max(100)).max(100).optional(),
});
const helpersSchema = z.object({
  seenHelpers: z
    .record(identifier(200), z.int().min(1).max(99))
    .refine((helpers) => Object.keys(helpers).length <= MAX_HELPERS, 'holds too many entries'),
});
const collectibleSchema = z.object({ cardId: z.enum(LEGENDARY_COLLECTION_CARD_IDS) });
const termsSchema = z.object({ version: z.string() });

/** Always complete: the client replaces its copy with it. */
function stateOf(account: Account) {
  // An empty `avatarJpeg` and missing terms become undefined, which JSON leaves out of the answer.
  // The empty `worlds` and `levels` come before the stored progress, so they only fill gaps.
  const { publicName, name, picture, avatarJpeg, elo, eloUpdatedAt } = account;
  return {
    profile: { publicName, name, picture, avatarJpeg: avatarJpeg || undefined, elo, eloUpdatedAt },
    settings: JSON.parse(account.settings),
    progress: { worlds: {}, levels: {}, ...JSON.parse(account.progress) },
    gameStats: readGameStats(account.gameStats),
    ownedCards: JSON.parse(account.ownedCards),
    seenHelpers: JSON.parse(account.seenHelpers),
    favoriteWorldIds: JSON.parse(account.favoriteWorldIds),
    favoriteCampaignIds: JSON.parse(account.favoriteCampaignIds),
    editorTerms: account.editorTerms ? JSON.parse(account.editorTerms) : undefined,
  };
}

export function registerProfileRoutes(
  api: FastifyInstance,
  { database, db, callers, clock }: Services,
): void {
  // Reads the account outside any transaction, so the routes that write call it after their
  // transaction has ended.
  async function profileAnswer(caller: Caller) {
    const account = await readAccount(db, caller.sub);
    return {
      ok: true,
      state: stateOf(account),
      editorAccess: await readEditorAccess(db, caller, clock()),
      editorTermsStatus: editorTermsStatus(account),
    };
  }

  api.get('/user/profile', async (request) => profileAnswer(await callers.player(request)));

  api.put('/user/profile', async (request) => {
    const caller = await callers.player(request);
    const sent = parse(profileSchema, request.body);
    await withAccount(database, caller.sub, async (account, tx) => {
      // An empty name keeps the stored one, and so does a public name that is null or absent. This
      // route can therefore replace a public name but not remove it.
      const names = { name: sent.name || account.name, publicName: sent.publicName ?? account.publicName };
      await updateAccount(tx, caller.sub, {
        ...names,
        searchText: foldForSearch(shownName(names)),
        picture: sent.picture || account.picture,
        countryCode: sent.countryCode || account.countryCode,
      });
      // Raised only if the name that others see is a different one. For a player with a public
      // name, a new account name alone changes nothing here. It runs in the same transaction as
      // the new name.
      if (shownName(names) !== shownName(account)) await raiseSocialRevision(tx);
    });
    return profileAnswer(caller);
  });

  api.put('/user/settings', async (request) => {
    const { sub } = await callers.player(request);
    const { settings: sent, changed } = parse(settingsSchema, request.body);
    return withAccount(database, sub, async (account, tx) => {
      // Without `changed` the sent settings replace everything. With it they are merged: if 20 and
      // 30 are stored for `musicVol` and `fxVol`, and 50 and 70 arrive with only `musicVol` named,
      // the result is 50 and 30. Had `fxVol` not been stored, its 70 would be taken.
      const settings = changed ? withChanges(JSON.parse(account.settings), sent, changed) : sent;
      await updateAccount(tx, sub, { settings: JSON.stringify(settings) });
      return { ok: true, settings };
    });
  });

  api.put('/user/helpers', async (request) => {
    const { sub } = await callers.player(request);
    const { seenHelpers } = parse(helpersSchema, request.body);
    // Needs no hold on the row, because the column is overwritten whole without being read first.
    await updateAccount(db, sub, { seenHelpers: JSON.stringify(seenHelpers) });
    return { ok: true };
  });

  api.post('/user/collectibles', async (request) => {
    const { sub } = await callers.player(request);
    const { cardId } = parse(collectibleSchema, request.body);
    return withAccount(database, sub, async (account, tx) => {
      // A card that is already owned leaves the list and its order as they were, so the request
      // can be repeated.
      const ownedCards = [...new Set<string>([...JSON.parse(account.ownedCards), cardId])];
      await updateAccount(tx, sub, { ownedCards: JSON.stringify(ownedCards) });
      return { ok: true, ownedCards };
    });
  });

  api.post('/user/editor-terms/accept', async (request) => {
    const caller = await callers.player(request);
    // The client has to name the version it showed. For any other the refusal carries the current
    // status, so the client learns which version is required.
    if (parse(termsSchema, request.body).version !== EDITOR_TERMS.version) {
      throw new Refusal(409, 'EDITOR_TERMS_REQUIRED', 'These are not the present terms.', {
        editorTermsStatus: editorTermsStatus(await readAccount(db, caller.sub)),
      });
    }
    await withAccount(database, caller.sub, async (account, tx) => {
      // Repeating the request keeps the time of the first acceptance. The check stands inside the
      // transaction, so the second of two simultaneous requests waits for the row and then finds
      // the terms accepted.
      if (editorTermsStatus(account).accepted) return;
      await updateAccount(tx, caller.sub, { editorTerms: JSON.stringify(termsAcceptedAt(clock())) });
    });
    return profileAnswer(caller);
  });
}
