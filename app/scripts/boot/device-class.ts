export interface DeviceFacts {
  userAgent: string;
  touchPoints: number;
  /** The page is embedded in a presentation, which always counts as a large screen. */
  presentation: boolean;
}

export interface DeviceClass {
  touchTablet: boolean;
  phone: boolean;
}

export function classifyDevice({ userAgent, touchPoints, presentation }: DeviceFacts): DeviceClass {
  // An iPad likes to pass for a Macintosh, but no Macintosh has a touch screen.
  const iPad = /ipad/i.test(userAgent) || (userAgent.includes('Macintosh') && touchPoints > 1);
  const androidTablet = userAgent.includes('Android') && !userAgent.includes('Mobi');
  const touchTablet = iPad || androidTablet;
  const phone = !touchTablet && !presentation && /mobi|android|iphone|ipod/i.test(userAgent);
  return { touchTablet, phone };
}
