/*
 * Joins the edition's version and date to the wording in each language, giving one frozen object
 * that holds everything about the current terms.
 */
import { EDITOR_TERMS_EDITION } from '../rules/worlds/editor-terms-edition';
import { en } from './editor-terms-en';
import { es } from './editor-terms-es';
import { zhCN } from './editor-terms-zh-cn';

export interface EditorTermsSection {
  title: string;
  paragraphs: readonly string[];
  /**
   * Left out where a section is prose only, so a reader of it must allow for undefined.
   */
  bullets?: readonly string[];
}

/** The terms and the labels of their dialog, in one language. */
export interface EditorTermsCopy {
  title: string;
  subtitle: string;
  updatedLabel: string;
  intro: readonly string[];
  sections: readonly EditorTermsSection[];
  /** Stands above the buttons. */
  confirmation: string;
  accept: string;
  decline: string;
  scrollHint: string;
}

export interface EditorTerms {
  version: string;
  /** Year-month-day. */
  updatedAt: string;
  /**
   * Partial makes a lookup by language code possibly undefined, so the caller has to choose a
   * fallback. Keys match exactly: "zh-CN" is found, "zh" is not.
   */
  languages: Readonly<Partial<Record<string, EditorTermsCopy>>>;
}

/**
 * Each freeze covers one level, so the copies inside are protected by their readonly types at
 * most.
 */
export const QV_EDITOR_TERMS: Readonly<EditorTerms> = Object.freeze({
  ...EDITOR_TERMS_EDITION,
  languages: Object.freeze({ es, en, 'zh-CN': zhCN }),
});
