import { z } from 'zod';
import { PLAYER_CHOICES, type PlayerChoices } from '../../app/scripts/rules/player-choices';
import { normalizeVersusQuickMessageValues } from '../../app/scripts/rules/versus/quick-messages';
import { normalizeVersusRules } from '../../app/scripts/rules/versus/versus-rules';

const volume = z.number().min(0).max(100);
const quickMessages = z
  .array(z.union([z.string(), z.partialRecord(z.enum(PLAYER_CHOICES.language), z.string())]))
  .length(4)
  .transform((messages) => normalizeVersusQuickMessageValues(messages));
const versusRules = z
  .record(z.string(), z.union([z.string(), z.number(), z.boolean(), z.null()]))
  .transform(normalizeVersusRules);

const ifValid = <Field extends z.ZodType>(field: Field) => field.optional().catch(undefined);

/** What is stored overwrites the player's own settings at each start: a wrong field is dropped, and none is made up. */
export const playerSettingsSchema = z.object({
  musicVol: ifValid(volume),
  fxVol: ifValid(volume),
  language: ifValid(z.enum(PLAYER_CHOICES.language)),
  tipsEnabled: ifValid(z.boolean()),
  displayMode: ifValid(z.enum(PLAYER_CHOICES.displayMode)),
  onlineVisibility: ifValid(z.enum(PLAYER_CHOICES.onlineVisibility)),
  invitationPolicy: ifValid(z.enum(PLAYER_CHOICES.invitationPolicy)),
  versusRules: ifValid(versusRules),
  versusQuickMessages: ifValid(quickMessages),
  coopQuickMessages: ifValid(quickMessages),
} satisfies Record<string, z.ZodType> & Record<keyof PlayerChoices, z.ZodType>);

export type PlayerSettings = z.output<typeof playerSettingsSchema>;

/** A device sends all its settings, and names those that its player has changed there: another may know the rest better. */
export function withChanges(
  stored: PlayerSettings,
  sent: PlayerSettings,
  changed: readonly string[],
): PlayerSettings {
  const isTaken = ([name, value]: [string, unknown]) =>
    value !== undefined && (changed.includes(name) || !(name in stored));
  return { ...stored, ...Object.fromEntries(Object.entries(sent).filter(isTaken)) };
}
