import type { WorldDefinition } from '../rules/worlds/world-defs';
import type { LocalizedContent } from './campaign-data-types';

/** A world as far as its name goes: an official definition or a world of the campaign data. */
export interface NamedWorld {
  key?: string;
  name?: LocalizedContent;
  short?: LocalizedContent;
  userId?: string;
  id?: number | string;
  worldId?: string;
}

export interface WorldNamesDeps {
  t(key: string): string;
  localizedContentText(content: unknown): string;
  /** The editor is open on the official campaign. */
  isCampaignEditor(): boolean;
  getCampaignWorldDef(world: NamedWorld): WorldDefinition | null | undefined;
}

export interface WorldNames {
  /** The translated text of an official world's field, else what the world itself stores. */
  worldText(world: NamedWorld | null | undefined, field?: string): string;
  /** The name that the editor shows: a community world keeps its stored name. */
  editorName(world: NamedWorld | null | undefined): string;
}

export function createWorldNames(deps: WorldNamesDeps): WorldNames {
  const { t, localizedContentText } = deps;

  function worldText(world: NamedWorld | null | undefined, field = 'name'): string {
    const key = String(world?.key ?? '').trim();
    if (key) {
      const translationKey = `world.${key}.${field}`;
      const translated = t(translationKey);
      if (translated && translated !== translationKey) return translated;
    }
    const stored = (world as Record<string, unknown> | null | undefined)?.[field];
    return localizedContentText(stored) || localizedContentText(world?.name) || '';
  }

  function editorName(world: NamedWorld | null | undefined): string {
    const name = world?.name;
    const storedName = localizedContentText(name);
    const ofCampaign = deps.isCampaignEditor() || world?.userId === 'campaign';
    const hasTranslations = typeof name === 'object' && name !== null && !Array.isArray(name);
    if (!world || !ofCampaign || hasTranslations) return storedName;
    return worldText(deps.getCampaignWorldDef(world) ?? world) || storedName;
  }

  return { worldText, editorName };
}
