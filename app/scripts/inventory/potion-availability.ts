export interface PotionRun {
  survival?: boolean;
  versus?: boolean;
  /** What decides a versus game: "campaign", "duel" or "deathmatch". */
  missionsMode?: string;
  inferno?: boolean;
}

/** A potion completes a level's missions, so it exists only where levels are won by missions. */
export const potionAvailable = ({
  survival = false,
  versus = false,
  missionsMode = '',
  inferno = false,
}: PotionRun): boolean => !survival && !inferno && (!versus || missionsMode === 'campaign');
