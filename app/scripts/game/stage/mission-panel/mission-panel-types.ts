import type { Mission } from '../../outcome/types';

/** A mission as the panel shows it: a level's, or the life of a deathmatch in the same clothes. */
export type PanelMission = Pick<Mission, 'count' | 'completed'> &
  Partial<Omit<Mission, 'kind' | 'count' | 'completed' | 'assignee' | 'blockIdx'>> & {
    kind: Mission['kind'] | 'deathmatch_health';
    blockIdx?: string | number;
    assignee?: string;
  };

/** A co-op player as the badges show them. */
export interface MissionPlayerCard {
  id?: string;
  name?: string;
  avatar?: string;
  picture?: string;
}
