import { z } from 'zod';
import { normalizeVersusQuickMessageValues } from '../../app/scripts/rules/versus/quick-messages';
import { normalizeVersusRules } from '../../app/scripts/rules/versus/versus-rules';

const LANGUAGES = ['en', 'es', 'zh-CN'] as const;

const volume = z.number().min(0).max(100);
const quickMessages = z
  .array(z.union([z.string(), z.partialRecord(z.enum(LANGUAGES), z.string())]))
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
  language: ifValid(z.enum(LANGUAGES)),
  tipsEnabled: ifValid(z.boolean()),
  displayMode: ifValid(z.enum(['fullscreen', 'window'])),
  onlineVisibility: ifValid(z.enum(['everyone', 'friends', 'invisible'])),
  invitationPolicy: ifValid(z.enum(['always', 'idle', 'never'])),
  versusRules: ifValid(versusRules),
  versusQuickMessages: ifValid(quickMessages),
  coopQuickMessages: ifValid(quickMessages),
});

export type PlayerSettings = z.output<typeof playerSettingsSchema>;
