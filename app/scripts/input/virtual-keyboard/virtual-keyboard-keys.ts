/*
 * Supplies the texts of the on-screen keyboard in each language and builds its layout from them.
 * The layout is plain data made anew on each call: three rows of characters, a row of editing keys
 * and a row with cancel and accept. A key says by its action what pressing it means, and carrying
 * that out is left to the caller.
 */
import type { LanguageCode } from '../../i18n/languages';

export type VirtualKeyAction = 'character' | 'page' | 'shift' | 'space' | 'backspace' | 'cancel' | 'accept';

export interface VirtualKey {
  action: VirtualKeyAction;
  label: string;
  /** For whom the label says too little. */
  name?: string;
}

export interface VirtualKeyboardTexts {
  title: string;
  help: string;
  shift: string;
  space: string;
  delete: string;
  cancel: string;
  accept: string;
  /** What the field is called, where the page doesn't say. */
  levelName: string;
  creatorHint: string;
  recordName: string;
  publicName: string;
  worldName: string;
  worldDescription: string;
  search: string;
  text: string;
}

/**
 * Typed by LanguageCode, so a new language doesn't compile until it has all its texts here.
 */
const TEXTS: Readonly<Record<LanguageCode, VirtualKeyboardTexts>> = {
  en: {
    title: 'KEYBOARD',
    help: 'A TYPE · B CANCEL · X DELETE · Y SPACE · START ACCEPT',
    shift: 'SHIFT',
    space: 'SPACE',
    delete: 'DELETE',
    cancel: 'CANCEL',
    accept: 'ACCEPT',
    levelName: 'LEVEL NAME',
    creatorHint: 'CREATOR HINT',
    recordName: 'RECORD NAME',
    publicName: 'PUBLIC NAME',
    worldName: 'WORLD NAME',
    worldDescription: 'WORLD DESCRIPTION',
    search: 'SEARCH',
    text: 'EDIT TEXT',
  },
  es: {
    title: 'TECLADO',
    help: 'A ESCRIBE · B CANCELA · X BORRA · Y ESPACIO · START ACEPTA',
    shift: 'MAYÚS',
    space: 'ESPACIO',
    delete: 'BORRAR',
    cancel: 'CANCELAR',
    accept: 'ACEPTAR',
    levelName: 'NOMBRE DE NIVEL',
    creatorHint: 'CONSEJO DEL CREADOR',
    recordName: 'NOMBRE DEL RÉCORD',
    publicName: 'NOMBRE PÚBLICO',
    worldName: 'NOMBRE DEL MUNDO',
    worldDescription: 'DESCRIPCIÓN DEL MUNDO',
    search: 'BUSCAR',
    text: 'EDITAR TEXTO',
  },
  'zh-CN': {
    title: '虚拟键盘',
    help: 'A 输入 · B 取消 · X 删除 · Y 空格 · START 确认',
    shift: '大写',
    space: '空格',
    delete: '删除',
    cancel: '取消',
    accept: '确认',
    levelName: '关卡名称',
    creatorHint: '创作者提示',
    recordName: '纪录名称',
    publicName: '公开名称',
    worldName: '世界名称',
    worldDescription: '世界描述',
    search: '搜索',
    text: '编辑文本',
  },
};

/**
 * The code has to match exactly: "es" finds the Spanish texts, while "es-MX" or an unknown code
 * gets the English ones.
 */
export const virtualKeyboardTexts = (language: string): VirtualKeyboardTexts =>
  TEXTS[language as LanguageCode] ?? TEXTS.en;

const LETTERS = ['QWERTYUIOP', 'ASDFGHJKL', 'ZXCVBNM'];
const SPANISH_LETTERS = ['QWERTYUIOP', 'ASDFGHJKLÑ', 'ZXCVBNM'];
/**
 * The doubled backslash is one character, so each symbol row has ten keys.
 */
const SYMBOLS = ['1234567890', '-_.,:;!?@#', '+=/\\()[]&%'];

/** The keys, from the top row to the bottom one. */
export function virtualKeyRows(language: string, symbols: boolean): VirtualKey[][] {
  const texts = virtualKeyboardTexts(language);
  // The symbol page is the same for all languages; the language matters only for letters, where
  // "es" adds the Ñ.
  const characters = symbols ? SYMBOLS : language === 'es' ? SPANISH_LETTERS : LETTERS;
  // The label is also the only record of which character the key stands for. Letters are capitals
  // here whatever the shift state, which this function isn't told.
  const rows = characters.map((row) => [...row].map((label): VirtualKey => ({ action: 'character', label })));
  const shift: VirtualKey = { action: 'shift', label: texts.shift };
  // The fourth row changes its length with the page: backspace is at column 3 among the letters
  // but at column 2 among the symbols, where shift is left out. A selection kept across a page
  // change may therefore point past the end of the row.
  return [
    ...rows,
    [
      { action: 'page', label: symbols ? 'ABC' : '123' },
      ...(symbols ? [] : [shift]),
      { action: 'space', label: texts.space },
      { action: 'backspace', label: '⌫', name: texts.delete },
    ],
    [
      { action: 'cancel', label: texts.cancel },
      { action: 'accept', label: texts.accept },
    ],
  ];
}
