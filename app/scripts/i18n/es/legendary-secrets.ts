/**
 * Explains in Spanish that owning a creature reveals a world's secrets. Both `creature` and
 * `world` must be filled, or their braces stay visible.
 */
export const legendarySecrets = {
  'legendarySecrets.kicker': 'Secretos revelados',
  'legendarySecrets.body':
    'Con {creature} en tu colección puedes percibir los secretos de este mundo: {world}. Al entrar en un nivel, un doble tintineo y un breve destello te mostrarán las posiciones ocultas. Coloca allí las piezas adecuadas para descubrir sus recompensas.',
  'legendarySecrets.ok': 'Entendido',
} as const;
