/**
 * Builds the list of official worlds, each a frozen record with its texts and six colours taken
 * from one string. The list's order carries meaning beyond display: the fallback level configs
 * compute level numbers, speed and time from a world's position in it, so moving an entry changes
 * the tuning of the worlds around it.
 */
export interface WorldDefinition {
  readonly id: number;
  /** The world's identity everywhere: art directory, music theme, translation keys. */
  readonly key: string;
  readonly name: string;
  readonly short: string;
  readonly sky: string;
  readonly far: string;
  readonly mid: string;
  readonly near: string;
  readonly ground: string;
  readonly accent: string;
}

function world(id: number, key: string, name: string, short: string, colors: string): WorldDefinition {
  // Position alone decides which colour is which, with single spaces between them. The cast hides
  // a wrong count from the type checker: a missing sixth colour would leave `accent` undefined.
  const [sky, far, mid, near, ground, accent] = colors.split(' ') as [
    string,
    string,
    string,
    string,
    string,
    string,
  ];
  return Object.freeze({ id, key, name, short, sky, far, mid, near, ground, accent });
}

/** The eight official worlds in campaign order. The colours: sky, far, mid, near, ground, accent. */
export const WORLD_DEFS: readonly WorldDefinition[] = Object.freeze([
  world(1, 'forest', 'Bosque encantado', 'Bosque', '#172A4A #1E3D47 #1FAA59 #2ED573 #245C3B #FFD166'),
  world(2, 'desert', 'Desierto', 'Desierto', '#5AC8FA #E1701A #FFB84D #FFD166 #C96F1C #00D2D3'),
  world(3, 'ice', 'Mundo helado', 'Hielo', '#102A43 #54A0FF #74DFFF #DFF9FF #7CC7D9 #A29BFE'),
  world(4, 'ocean', 'Océano / arrecifes', 'Océano', '#064E7A #087F8C #00D2D3 #A050FF #087F8C #FF6B81'),
  world(5, 'volcano', 'Volcán', 'Volcán', '#2A1018 #5A1F1F #EE5A24 #FF4757 #3A1C1C #FFD166'),
  world(6, 'ruins', 'Ruinas antiguas', 'Ruinas', '#25324A #5C6652 #8D7B68 #C8B88A #6B5E4A #00B894'),
  world(7, 'machine', 'Mecánico steampunk', 'Mecánico', '#1F2933 #4A3728 #B87333 #D6A84F #4A3728 #00D2D3'),
  world(8, 'cosmic', 'Espacio cristalino', 'Cósmico', '#050716 #211B4D #6C5CE7 #9980FA #211B4D #54A0FF'),
]);
