/** What a menu item does when it is activated. */
export type MenuAction =
  | 'play'
  | 'comenzar'
  | 'survival'
  | 'practice'
  | 'coop'
  | 'versus'
  | 'online'
  | 'classic'
  | 'inventario'
  | 'logros'
  | 'clasificaciones'
  | 'ajustes'
  | 'editor'
  | 'editor-campaign';

/** Why an item can't be used as it is; each has a text of its own. */
export type ItemTooltip = 'sign-in' | 'editor-sign-in' | 'offline' | 'locked';

export interface MainMenuItem {
  action: MenuAction;
  id?: string;
  /** The file's name under assets/mainmenu/. */
  icon: string;
  label: string;
  /** The layer that opens behind PLAY; the others stand in the menu's first row. */
  layer?: 'play';
  /** Row and column in that layer. CLASSIC stands beside the grid. */
  place?: readonly [row: number, column: number];
  badge?: string;
  tooltips?: readonly ItemTooltip[];
  /** Shown and hidden while the menu stands. */
  isDynamic?: boolean;
}

/** "rows" sets the modes in two rows of three, "single" all in one row. */
export const PLAY_MENU_LAYOUT: 'rows' | 'single' = 'rows';

/** In the order in which they stand. */
export const MAIN_MENU_ITEMS: readonly MainMenuItem[] = [
  { action: 'play', icon: 'play', label: 'start.play', badge: 'play-notification-badge' },
  {
    action: 'comenzar',
    icon: 'play_campaign',
    label: 'start.modeCampaign',
    layer: 'play',
    place: [0, 0],
  },
  { action: 'survival', icon: 'play_survival', label: 'start.modeSurvival', layer: 'play', place: [0, 1] },
  {
    action: 'practice',
    id: 'btn-practice-mode',
    icon: 'play_practice',
    label: 'start.modePractice',
    layer: 'play',
    place: [0, 2],
  },
  {
    action: 'coop',
    icon: 'play_coop',
    label: 'start.modeCoop',
    layer: 'play',
    place: [1, 0],
    tooltips: ['sign-in', 'offline'],
  },
  {
    action: 'versus',
    icon: 'play_versus',
    label: 'start.versus',
    layer: 'play',
    place: [1, 1],
    badge: 'versus-friend-request-badge',
    tooltips: ['sign-in', 'offline'],
  },
  {
    action: 'online',
    icon: 'play_community',
    label: 'start.modeCommunity',
    layer: 'play',
    place: [1, 2],
    badge: 'community-moderation-badge',
    tooltips: ['offline'],
  },
  {
    action: 'classic',
    icon: 'play_classic',
    label: 'start.modeClassic',
    layer: 'play',
    tooltips: ['locked', 'offline'],
  },
  { action: 'inventario', icon: 'inventory', label: 'start.inventory' },
  { action: 'logros', icon: 'achievements', label: 'start.achievements' },
  { action: 'clasificaciones', icon: 'hall_of_fame', label: 'start.rankings' },
  { action: 'ajustes', icon: 'settings', label: 'start.settings' },
  {
    action: 'editor',
    id: 'btn-level-editor',
    icon: 'level_editor',
    label: 'start.levelEditor',
    badge: 'level-editor-moderation-badge',
    tooltips: ['editor-sign-in', 'offline'],
    isDynamic: true,
  },
  {
    action: 'editor-campaign',
    id: 'btn-campaign-editor',
    icon: 'campaign_editor',
    label: 'start.campaignEditor',
    isDynamic: true,
  },
];

export const menuIconUrl = (icon: string): string => `assets/mainmenu/${icon}.png`;
