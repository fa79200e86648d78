/**
 * Explains in Spanish that upgrade cards join the active upgrades by themselves and can be looked
 * up in the pause menu.
 */
export const upgradeTip = {
  'upgradeTip.kicker': 'AYUDA',
  'upgradeTip.title': 'Cartas de mejora',
  'upgradeTip.body':
    'Las cartas de mejora se añaden solas a tus mejoras activas y dan efectos temporales o permanentes. Puedes consultarlas en el menú de pausa.',
} as const;
