/** The tour that administrators film. */
export const createTrailerShowcase = (_: object) => ({
  prepare: async () => {},
  play: async () => {},
  cancel() {},
  openLobby: () => false,
});
