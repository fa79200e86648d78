/** Stands in for the desktop game's way to the backend: on the web, the page's own requests do. */
export const installDesktopApiFetchBridge = (_: object) => () => {};
