/** Whether a level with this time has no clock to lose to. */
export const isUnlimitedTimeMs = (timeMs: number | null | undefined): boolean => !(Number(timeMs) > 0);
