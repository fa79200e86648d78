/*
 * Ties one import controller to a visit of the level screen. Starting loads the view and
 * controller modules together, builds both from the same dependencies and binds the controller;
 * releasing takes it down and resets the parser. A shared run number lets a start that is still
 * loading find out that it has been overtaken. The parser resource outlives single controllers,
 * which receive its load and reset functions.
 */
import { createLazyRuntimeResource } from '../../runtime/lazy-runtime-resource';
import type { EditorJsonImportController, EditorJsonImportPorts } from './controller';
import type { EditorJsonImportDialogViewDeps } from './dialog-view';
import type { EditorPackageParserDeps } from './parser';

export interface EditorJsonImportLifecycleDeps extends EditorJsonImportPorts, EditorJsonImportDialogViewDeps {
  editorIsMounted(): boolean;
  loadParserModule(): Promise<typeof import('./parser')>;
  parserDependencies(): EditorPackageParserDeps;
}

/** Loads the import for each visit of the level screen, and its parser for the visit's first file. */
export interface EditorJsonImportLifecycle {
  /** False when the visit ended, or another began, while the modules loaded. */
  init(): Promise<boolean>;
  release(): void;
  close(): void;
  loaded(): boolean;
  /** The controller listens. */
  ready(): boolean;
}

export function createEditorJsonImportLifecycle(
  deps: EditorJsonImportLifecycleDeps,
): EditorJsonImportLifecycle {
  let run = 0;
  let controller: EditorJsonImportController | null = null;
  const parser = createLazyRuntimeResource({
    loadModule: () => deps.loadParserModule(),
    create: (module) => module.createEditorPackageParser(deps.parserDependencies()),
  });

  return Object.freeze({
    async init() {
      // With two starts at once the first holds 1 and finds run at 2 after loading, so it returns
      // false before it touches the controller.
      const ownRun = ++run;
      const sequence = deps.sessionSequence();
      const [{ createEditorJsonImportDialogView }, { createEditorJsonImportController }] = await Promise.all([
        import('./dialog-view'),
        import('./controller'),
      ]);
      if (ownRun !== run || sequence !== deps.sessionSequence() || !deps.editorIsMounted()) return false;
      controller?.release();
      controller = createEditorJsonImportController({
        ...deps,
        view: createEditorJsonImportDialogView(deps),
        loadParser: parser.load,
        resetParser: parser.reset,
      });
      controller.bind();
      return true;
    },
    release() {
      // Counting up here makes a start that is still loading give up, so it can't bind after the
      // release.
      run += 1;
      controller?.release();
      controller = null;
      parser.reset();
    },
    close: () => controller?.close(),
    loaded: () => controller !== null,
    ready: () => controller?.ready ?? false,
  });
}
