/**
 * Holds the wording of the error log in three languages and picks one by its code. Each table has
 * the full interface as its type, so a text added here must be added to every language before the
 * code compiles. The texts are plain strings without placeholders; the card adds colons, values
 * and units itself.
 */
export interface ErrorLogTexts {
  button: string;
  title: string;
  close: string;
  loading: string;
  empty: string;
  failed: string;
  user: string;
  world: string;
  level: string;
  play: string;
  score: string;
  stack: string;
  copy: string;
  copied: string;
  delete: string;
  confirmDelete: string;
  deleteFailed: string;
  legacy: string;
}

const en: ErrorLogTexts = {
  button: 'View LOG',
  title: 'Error LOG',
  close: 'Close',
  loading: 'Loading errors…',
  empty: 'No errors recorded.',
  failed: 'Could not load the LOG.',
  user: 'User',
  world: 'World',
  level: 'Level',
  play: 'Play time',
  score: 'Score',
  stack: 'Stack trace',
  copy: 'Copy',
  copied: 'Copied',
  delete: 'Delete',
  confirmDelete: 'Delete?',
  deleteFailed: 'Could not delete the error.',
  legacy: 'This older entry cannot be deleted individually from CloudWatch.',
};

const es: ErrorLogTexts = {
  button: 'Ver LOG',
  title: 'LOG de errores',
  close: 'Cerrar',
  loading: 'Cargando errores…',
  empty: 'No hay errores registrados.',
  failed: 'No se ha podido consultar el LOG.',
  user: 'Usuario',
  world: 'Mundo',
  level: 'Nivel',
  play: 'Tiempo de juego',
  score: 'Puntuación',
  stack: 'Stack trace',
  copy: 'Copiar',
  copied: 'Copiado',
  delete: 'Eliminar',
  confirmDelete: '¿Eliminar?',
  deleteFailed: 'No se ha podido eliminar el error.',
  legacy: 'Este registro antiguo no se puede eliminar individualmente de CloudWatch.',
};

const zh: ErrorLogTexts = {
  button: '查看日志',
  title: '错误日志',
  close: '关闭',
  loading: '正在加载错误…',
  empty: '没有错误记录。',
  failed: '无法加载错误日志。',
  user: '用户',
  world: '世界',
  level: '关卡',
  play: '游戏时间',
  score: '分数',
  stack: '堆栈跟踪',
  copy: '复制',
  copied: '已复制',
  delete: '删除',
  confirmDelete: '确认删除？',
  deleteFailed: '无法删除错误。',
  legacy: '无法从 CloudWatch 单独删除此旧记录。',
};

/**
 * The keys have to match the language codes exactly as the rest of the program passes them.
 */
const TEXTS: ReadonlyMap<string, ErrorLogTexts> = new Map([
  ['en', en],
  ['es', es],
  ['zh-CN', zh],
]);

/**
 * There is no fallback from a regional code to its base: 'zh-CN' finds Chinese, while 'zh' or
 * 'es-MX' gets English.
 */
export const errorLogTexts = (language: string): ErrorLogTexts => TEXTS.get(language) ?? en;
