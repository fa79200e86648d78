export * from '../runtime/lobby-window';
