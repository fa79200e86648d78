/**
 * Holds the words of the audio dialog in three languages and picks one set by language code. The
 * shared interface makes the compiler demand every text in each language. Its keys serve as values
 * elsewhere: the view finds tab captions by them, and the browser keeps one as the state of its
 * file list.
 */
export interface AudioBrowserTexts {
  title: string;
  search: string;
  all: string;
  music: string;
  effects: string;
  files: string;
  play: string;
  stop: string;
  close: string;
  loading: string;
  loadError: string;
  empty: string;
  volume: string;
}

const es: AudioBrowserTexts = {
  title: 'PISTAS DE AUDIO',
  search: 'Buscar sonido, función o archivo…',
  all: 'Todos',
  music: 'Música',
  effects: 'Efectos',
  files: 'Archivos',
  play: 'Escuchar',
  stop: 'Detener',
  close: 'Cerrar',
  loading: 'Leyendo archivos…',
  loadError: 'No se ha podido cargar el índice de archivos.',
  empty: 'No hay resultados.',
  volume: 'Volumen',
};

const en: AudioBrowserTexts = {
  title: 'AUDIO TRACKS',
  search: 'Search sound, function or file…',
  all: 'All',
  music: 'Music',
  effects: 'Effects',
  files: 'Files',
  play: 'Listen',
  stop: 'Stop',
  close: 'Close',
  loading: 'Loading files…',
  loadError: 'Could not load the file index.',
  empty: 'No results.',
  volume: 'Volume',
};

const zh: AudioBrowserTexts = {
  title: '音频清单',
  search: '搜索音效、函数或文件…',
  all: '全部',
  music: '音乐',
  effects: '音效',
  files: '文件',
  play: '试听',
  stop: '停止',
  close: '关闭',
  loading: '正在加载文件…',
  loadError: '无法加载文件索引。',
  empty: '没有结果。',
  volume: '音量',
};

/**
 * Codes are matched whole: 'zh-CN' finds the Chinese texts, while 'zh' or 'en-US' would fall back
 * to Spanish.
 */
const TEXTS: ReadonlyMap<string, AudioBrowserTexts> = new Map([
  ['es', es],
  ['en', en],
  ['zh-CN', zh],
]);

export const audioBrowserTexts = (language: string): AudioBrowserTexts => TEXTS.get(language) ?? es;
