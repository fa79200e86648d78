/** "1" marks the desktop app's sign-in page. */
const DESKTOP_SIGN_IN_PARAMETER = 'desktopSignIn';

/** The page was opened in the system's browser to sign in to the desktop game. */
export const isDesktopSignInAddress = ({ search }: Pick<Location, 'search'>): boolean =>
  new URLSearchParams(search).get(DESKTOP_SIGN_IN_PARAMETER) === '1';
