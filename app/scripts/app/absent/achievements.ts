import type { AchievementRuntime } from '../../achievements/coop-completion';
import type { RuntimeWindow } from '../runtime-environment-types';

/** Nobody counts achievements yet. */
export const getAchievementRuntime = (_: RuntimeWindow): AchievementRuntime => ({ award: () => false });
