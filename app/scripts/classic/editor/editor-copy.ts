/** The editor's own texts. Only administrators read them, so they stay out of the game's tables. */
import { LANGUAGE_STORE_KEY } from '../../i18n/languages';

/**
 * Both language tables hold this same array, so the world names read the same in Spanish. The
 * position is the world's index from 0: the drawing builds one card per name and then reads the
 * campaign's world at that index, so a fifth name without a fifth world would make the redraw
 * throw.
 */
const worldNames = ['The golden door', 'The skull door', 'The ice door', 'The brick door'];

/**
 * This table sets the shape for the other language. It has no "as const", so each text is typed as
 * plain string and a translation can differ from it.
 */
const ENGLISH = {
  worldNames,
  title: 'LEVEL EDITOR',
  world: 'World',
  level: 'Level',
  levels: 'Levels',
  add: 'Add level',
  remove: 'Delete',
  up: 'Move up',
  down: 'Move down',
  undo: 'Undo',
  redo: 'Redo',
  save: 'Save',
  levelActions: 'Level actions',
  boardActions: 'Board actions',
  discardChanges: 'Discard changes',
  confirmDiscard: 'Discard all changes to all four worlds since the last save?',
  play: 'Test level',
  playWorld: 'Test world',
  close: 'Back to Classic',
  export: 'Export levels',
  import: 'Import levels',
  restore: 'Restore world',
  confirmRestore: 'Restore this world to its original levels?',
  confirmRemove: 'Delete this level?',
  palette: 'BLOCKS',
  parameters: 'PARAMETERS',
  erase: 'Erase',
  random: 'Random',
  tile: 'Block',
  skull: 'Skull',
  bomb: 'Bomb',
  stone: 'Stone',
  ice: 'Ice',
  brick: 'Brick',
  potion: 'Potion',
  timer: 'Time',
  target: 'Links',
  pool: 'Variety',
  speed: 'Speed',
  spawn: 'Starting column',
  increase: 'Increase',
  decrease: 'Decrease',
  clear: 'Clear board',
  confirmClear: 'Clear this level’s board?',
  error: 'Could not load or save levels. Your open changes are still available.',
  saveError: 'Could not publish the levels. Your changes are still open; try again with a connection.',
  conflict:
    'The levels changed on the server. Export your changes before reopening the editor to review them.',
  invalid: 'The file does not contain four valid Classic worlds.',
  imported: 'Worlds imported. Press Save to keep them.',
  test: 'TESTING',
  restart: 'Restart',
  exitTitle: 'Unsaved changes',
  leave: 'You have unsaved changes. What do you want to do?',
  discard: 'Exit without saving',
  saveExit: 'Save and exit',
  cancel: 'Cancel',
  accept: 'Accept',
  errorTitle: 'Could not complete the action',
};

/**
 * Readonly bars assigning to a key. It doesn't reach into worldNames, whose entries can still be
 * written.
 */
export type ClassicEditorCopy = Readonly<typeof ENGLISH>;
/**
 * Without worldNames, every remaining key leads to one string, so looking up copy[key] gives text
 * that can be shown directly, as tileName does.
 */
export type EditorTextKey = Exclude<keyof ClassicEditorCopy, 'worldNames'>;

/**
 * The type annotation makes the compiler refuse this table when a key of the English one is
 * missing here or an unknown one is added.
 */
const SPANISH: ClassicEditorCopy = {
  worldNames,
  title: 'EDITOR DE NIVELES',
  world: 'Mundo',
  level: 'Nivel',
  levels: 'Niveles',
  add: 'Añadir nivel',
  remove: 'Eliminar',
  up: 'Subir',
  down: 'Bajar',
  undo: 'Deshacer',
  redo: 'Rehacer',
  save: 'Guardar',
  levelActions: 'Acciones de niveles',
  boardActions: 'Acciones del tablero',
  discardChanges: 'Descartar cambios',
  confirmDiscard: '¿Descartar todos los cambios de los cuatro mundos desde el último guardado?',
  play: 'Probar nivel',
  playWorld: 'Probar mundo',
  close: 'Volver a Classic',
  export: 'Exportar niveles',
  import: 'Importar niveles',
  restore: 'Restaurar mundo',
  confirmRestore: '¿Restaurar este mundo con sus niveles originales?',
  confirmRemove: '¿Eliminar este nivel?',
  palette: 'BLOQUES',
  parameters: 'PARÁMETROS',
  erase: 'Borrar',
  random: 'Aleatoria',
  tile: 'Bloque',
  skull: 'Calavera',
  bomb: 'Bomba',
  stone: 'Piedra',
  ice: 'Hielo',
  brick: 'Ladrillo',
  potion: 'Poción',
  timer: 'Tiempo',
  target: 'Enlaces',
  pool: 'Variedad',
  speed: 'Velocidad',
  spawn: 'Columna de salida',
  increase: 'Aumentar',
  decrease: 'Reducir',
  clear: 'Vaciar tablero',
  confirmClear: '¿Vaciar el tablero del nivel?',
  error: 'No se han podido cargar o guardar los niveles. Tus cambios abiertos siguen disponibles.',
  saveError:
    'No se han podido publicar los niveles. Tus cambios siguen abiertos; vuelve a intentarlo con conexión.',
  conflict:
    'Los niveles han cambiado en el servidor. Exporta tus cambios antes de volver a abrir el editor para revisarlos.',
  invalid: 'El archivo no contiene cuatro mundos Classic válidos.',
  imported: 'Mundos importados. Pulsa Guardar para conservarlos.',
  test: 'PROBANDO',
  restart: 'Reiniciar',
  exitTitle: 'Cambios sin guardar',
  leave: 'Tienes cambios sin guardar. ¿Qué quieres hacer?',
  discard: 'Salir sin guardar',
  saveExit: 'Guardar y salir',
  cancel: 'Cancelar',
  accept: 'Aceptar',
  errorTitle: 'No se ha podido completar la acción',
};

/**
 * Reading the localStorage property can itself throw when the browser blocks storage, so the
 * property access sits inside the try along with getItem. A blocked store and a key that was never
 * set both give null, and the caller falls back in the same way for each.
 */
function storedLanguage(window: Pick<Window, 'localStorage'>): string | null {
  try {
    return window.localStorage.getItem(LANGUAGE_STORE_KEY);
  } catch {
    return null;
  }
}

/**
 * The stored choice wins, then the lang attribute of the page, then Spanish. The || operator also
 * passes over an empty string, which is what lang gives when the attribute is absent. With nothing
 * stored and lang "en", the result is English; with both missing, it is Spanish.
 */
export function classicEditorCopy(window: Pick<Window, 'localStorage' | 'document'>): ClassicEditorCopy {
  const language = storedLanguage(window) || window.document.documentElement.lang || 'es';
  // The prefix test lets regional codes through, so "es-MX" gets Spanish. A language with no table
  // here, such as "fr", gets English.
  return language.startsWith('es') ? SPANISH : ENGLISH;
}
