/**
 * Where the game lays its texts on the panels. Every world has them a few pixels higher or lower, and its panels have
 * their calm fields there. In pixels of the game; the pictures are twice as large.
 */
import type { Point } from '../place';
export interface TextPlaces {
  /** How far a text's middle lies below the middle of the panel's rim. */
  hud: Record<'score' | 'level' | 'next' | 'time' | 'exp', number>;
  /** The middle of the mission panel's title. */
  title: number;
  /** The upper and lower end of the list of missions. */
  list: Point;
  /** How far the items' places lie to the right and down. */
  slots: Point;
}

const places: (
  hud: [number, number, number, number, number],
  title: number,
  list: Point,
  slots?: Point,
) => TextPlaces = ([score, level, next, time, exp], title, [top, bottom], slots = [0, 2]) => ({
  hud: { score, level, next, time, exp },
  title,
  list: [top * 6.4, (100 - bottom) * 6.4],
  slots,
});

const community = places([1.5, 2.5, 0, 3.5, 1.5], 78.7, [16.5, 15.3], [0, 0]);

/** By folder; the players' worlds have one in common. */
const BY_FOLDER: Record<string, TextPlaces> = {
  'campaign/forest': places([11.5, 4.5, 4, 7.5, 3.5], 78.5, [17.4, 14.6], [0, 0]),
  'campaign/desert': places([-1.5, -1, -4, -2.5, -2.5], 78.7, [17.1, 15.6]),
  'campaign/ice': places([10.5, -0.5, -8, -0.5, -1.5], 82.5, [17.6, 13.9]),
  'campaign/ocean': places([-0.5, -6.5, -8, -0.5, -1.5], 77.5, [15.8, 15.8]),
  'campaign/volcano': places([6, 1.5, 0, -0.5, 1.5], 69, [16.1, 14.1]),
  'campaign/ruins': places([6, 1, 0, -0.5, -2.5], 88, [18, 14]),
  'campaign/machine': places([3, -1.5, 0, -0.5, -3.5], 72.5, [16.3, 15.1]),
  'campaign/cosmic': places([-1, -1.5, -6, -2.5, -2.5], 76.5, [17.2, 14.5]),
  'campaign/inferno': places([7.5, -1.5, 0, -0.5, -1.5], 87.4, [19.5, 12], [2, 1]),
  deathmatch: places([-2.5, -1.5, 0, -0.5, -2.5], 74.5, [17.4, 14.6], [0, 0]),
  survival: places([1.5, 2.5, 4, 3.5, 1.5], 77.7, [16.5, 15.3], [0, 0]),
};

/** @param folder under levels/ */
export const textPlaces = (folder: string) => BY_FOLDER[folder] ?? community;
