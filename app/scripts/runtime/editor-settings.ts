import { API_ORIGIN } from './service-origins';

/** The account that may edit the official campaign, its address in lower case. Set at build time; nobody has it while they are empty. */
export const CAMPAIGN_EDITOR_EMAIL: string = (
  import.meta.env.QUORRAVEL_CAMPAIGN_EDITOR_EMAIL || ''
).toLowerCase();
export const CAMPAIGN_EDITOR_STEAM_ID: string = import.meta.env.QUORRAVEL_CAMPAIGN_EDITOR_STEAM_ID || '';

export const WORLDS_API = `${API_ORIGIN}/editor/worlds`;

export { LEVEL_HINT_MAX_LENGTH } from '../rules/worlds/world-limits';
