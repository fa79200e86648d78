import type {
  AuthoredBoard,
  AuthoredCell,
  AuthoredSecret,
  LevelEntry,
  LevelSettings,
  LocalizedContent,
  WorldEntry,
} from '../../campaign/campaign-data-types';

/** Ids of worlds and levels come as texts and as numbers, and are always compared as texts. */
export type EditorId = string | number;

export type EditorCell = AuthoredCell;
/** Cells by "row,col"; row 0 is the top row. */
export type EditorBoard = AuthoredBoard;
/** Single-player boards by level id. Ids come from outside: go through `boardOf` and `storeBoard`. */
export type EditorCells = Record<string, EditorBoard>;
export type EditorSecret = AuthoredSecret;

export type DesignMode = 'single' | 'coop';
export type EditScope = DesignMode | 'all';

export type TextLanguage = 'en' | 'es' | 'zh-CN';
export type TextField = 'name' | 'description' | 'title' | 'label' | 'hint';

/** What was typed into one field since the last save. */
export interface PendingTextEdit {
  /** The language of the latest edit. */
  sourceLanguage: TextLanguage;
  values: Partial<Record<TextLanguage, string>>;
}

export interface HasTextEdits {
  _textEdits?: Partial<Record<TextField, PendingTextEdit>>;
}

/** What an edit writes to: a level, or its co-op variant (whose board is its `cells`). */
export interface EditorLevelSettings extends LevelSettings, HasTextEdits {}

export interface EditorLevel extends LevelEntry, HasTextEdits {
  id: EditorId;
  coopConfig?: EditorLevelSettings | null;
}

/** A world as the service sends it. Members that the editor doesn't know travel along unchanged. */
export interface EditorWorld extends WorldEntry, HasTextEdits {
  description?: LocalizedContent;
  assetPack?: string;
  isPublic?: boolean;
  approved?: boolean;
  order?: number;
  updatedAt?: number | string;
  contentRevision?: number;
  levelCount?: number;
  creatorName?: string;
  creatorPicture?: string;
  creatorCountry?: string;
  /** A record of a list, without levels and cells. */
  isSummary?: boolean;
  /** In play order. */
  levels?: EditorLevel[];
  /** Number of an official world. */
  world?: number;
}

/** All that a designer can change. */
export interface EditorDesign {
  world: EditorWorld | null;
  cells: EditorCells;
}

/** A design, and where the designer stood in it. */
export interface EditorSnapshot extends EditorDesign {
  levelId: EditorId | null;
  secretMode: boolean;
}

/** The level that the level screen shows. */
export interface EditorLevelSelection {
  worldId: EditorId | null;
  levelId: EditorId;
}

export type MissionReader = (level: EditorLevel, mode: DesignMode) => NonNullable<EditorLevel['missions']>;
