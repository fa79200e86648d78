import type { ClassicScreen, ClassicScreenDeps } from '../../menu/start-carousel-types';

/** Stands in for the classic game until its screen is built: it never opens. */
export const createClassicScreen = (_: ClassicScreenDeps): ClassicScreen => ({
  open() {},
  close() {},
  isOpen: () => false,
});
