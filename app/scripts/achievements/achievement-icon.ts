/*
 * Puts an achievement's picture into an image element and draws an SVG medal in its place when the
 * address fails to load. The medal's parts come from the entry: the colour from its group, the
 * sign from its id or its group, the label from the number that ends the id. Failed addresses are
 * kept for as long as the module lives, so a later call for the same one goes straight to the
 * drawing. Locked and unlocked pictures have their own addresses and fail separately.
 */
import type { AchievementEntry } from './achievement-catalogue';
import { type AchievementGroup, groupOf } from './achievement-list';

/** A group's colour and its sign, drawn in a field of 100 × 100. */
const EMBLEMS: Readonly<Record<AchievementGroup, readonly [colour: string, path: string]>> = {
  base: ['#8d4bff', 'M50 14 84 42 50 88 16 42ZM16 42H84M50 14 36 42 50 88 64 42Z'],
  campaign: ['#2fa866', 'M28 90V12M28 16C46 4 58 30 80 16V52C58 66 46 40 28 52'],
  versus: ['#e0475b', 'M18 14 70 74M82 14 30 74M60 82 80 62M40 82 20 62M72 74 84 88M28 74 16 88'],
  coop: ['#2e9be0', 'M38 28a22 22 0 1 0 .1 0M62 28a22 22 0 1 0 .1 0'],
  survival: ['#ee7a2e', 'M50 10 84 22V48C84 70 68 82 50 90 32 82 16 70 16 48V22ZM50 30V52M50 66V68'],
  community: ['#1fb3a6', 'M50 12a38 38 0 1 0 .1 0M12 50H88M50 12C26 34 26 66 50 88 74 66 74 34 50 12'],
  classic: ['#d14fc2', 'M16 84H84V66H16ZM50 66V38M50 12a13 13 0 1 0 .1 0'],
};

/** The signs of those that have no number to be told by. */
const SIGNS: Readonly<Record<string, string>> = {
  TRIPLE_MATCH: 'M22 34 36 50 22 66 8 50ZM50 34 64 50 50 66 36 50ZM78 34 92 50 78 66 64 50Z',
  BOMB_BLAST: 'M44 32a28 28 0 1 0 .1 0M62 40 74 26C80 18 88 22 90 12M32 54a14 14 0 0 1 12-10',
  HOURGLASS:
    'M26 10H74M26 90H74M32 10C32 40 46 42 46 50 46 58 32 60 32 90M68 10C68 40 54 42 54 50 54 58 68 60 68 90M42 80H58',
  USE_POTION: 'M40 10H60M43 10V36L20 76C16 84 20 90 28 90H72C80 90 84 84 80 76L57 36V10M30 62H70',
  USE_EARTHQUAKE: 'M6 56H24L34 26 46 80 58 38 66 62 72 50H94',
  SKULL_POTION:
    'M30 70C8 54 14 12 50 12 86 12 92 54 70 70V88H30ZM36 40a7 7 0 1 0 .1 0M64 40a7 7 0 1 0 .1 0M43 76V88M57 76V88',
  SECRET_MATCH: 'M50 14a20 20 0 0 1 11 37L70 88H30L39 51A20 20 0 0 1 50 14',
  FIRST_LEVEL: 'M10 86H34V64H56V42H78V20H92',
  RETRO_NOSTALGIC:
    'M20 40H80C96 40 96 78 80 78 70 78 68 66 60 66H40C32 66 30 78 20 78 4 78 4 40 20 40M30 48V60M24 54H36M70 54H71',
};
/** The head of a creature. */
const CREATURE =
  'M30 34C16 30 12 18 14 8 22 22 34 22 42 24H58C66 22 78 22 86 8 88 18 84 30 70 34L74 56 50 90 26 56ZM36 48 44 54M64 48 56 54';

/**
 * World 1 stands at index 0. Past VIII there is no numeral, and numberOf then gives no label.
 */
const NUMERALS = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII'];

/** What tells one from the others of its kind: the world, the level, the score. */
function numberOf(id: string): string {
  // Only digits at the very end count, with K or M after them: SCORE_100K gives 100 and K,
  // HOURGLASS gives no match and so no label.
  const number = /_(\d+)([KM]?)$/.exec(id);
  if (!number) return '';
  const value = Number(number[1]);
  // Open at the front, so VERSUS_WORLD_3 and COOP_WORLD_3 become III just as WORLD_3 does.
  if (/(?:WORLD|PORTAL)_\d$/.test(id)) return NUMERALS[value - 1] ?? '';
  // GAMES_10000 is cut to 10K, while VERSUS_ELO_1000 keeps its four digits and SCORE_1M its
  // letter.
  return value >= 1000 && id.startsWith('GAMES') ? `${value / 1000}K` : number[1]! + number[2]!;
}

function drawing(entry: AchievementEntry, isUnlocked: boolean): string {
  const [colour, groupSign] = EMBLEMS[groupOf(entry)];
  // A sign of its own goes first, then the creature, then the group's sign. groupOf falls back to
  // base, so there is always something to draw.
  const path = SIGNS[entry.id] ?? (entry.id.startsWith('LEGENDARY') ? CREATURE : groupSign);
  // A hidden entry that is still locked gives away neither sign nor number: the path stays empty
  // and a large question mark takes the label's place.
  const isSecret = Boolean(entry.hidden) && !isUnlocked;
  const number = isSecret ? '?' : numberOf(entry.id);
  const ring = isUnlocked ? ['#fff3c4', '#f0bd4e', '#8f5a1c'] : ['#8d84a8', '#564d72', '#2a2340'];
  const field = isUnlocked ? colour : '#3a3154';
  const sign = isUnlocked ? '#fff' : '#a69cc4';
  // Both keep the sign centred at 128 in the 256 wide medal: 92 + 72 / 2 and 70 + 116 / 2. With a
  // number it is smaller and higher, which leaves room for the text.
  const place = number ? 'translate(92 38) scale(.72)' : 'translate(70 70) scale(1.16)';
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">
<defs>
<linearGradient id="r" x1="0" y1="0" x2=".6" y2="1"><stop offset="0" stop-color="${ring[0]}"/><stop offset=".5" stop-color="${ring[1]}"/><stop offset="1" stop-color="${ring[2]}"/></linearGradient>
<radialGradient id="f" cx=".36" cy=".26" r=".9"><stop offset="0" stop-color="#fff" stop-opacity="${isUnlocked ? 0.5 : 0.2}"/><stop offset=".45" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#08031a" stop-opacity=".72"/></radialGradient>
</defs>
<path d="M128 8 232 68V188L128 248 24 188V68Z" fill="url(#r)" stroke="#120826" stroke-width="6" stroke-linejoin="round"/>
<path d="M128 30 213 79V177L128 226 43 177V79Z" fill="${field}"/>
<path d="M128 30 213 79V177L128 226 43 177V79Z" fill="url(#f)" stroke="#120826" stroke-opacity=".55" stroke-width="5" stroke-linejoin="round"/>
<path d="${isSecret ? '' : path}" transform="${place}" fill="none" stroke="${sign}" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>
<text x="128" y="178" text-anchor="middle" font-family="Cinzel, serif" font-weight="800" font-size="${isSecret ? 150 : number.length > 3 ? 46 : 58}" fill="${sign}">${number}</text>
</svg>`;
}

/** Addresses that have failed, so that nobody asks for them again. */
const missing = new Set<string>();

/** Shows the achievement's picture, or a drawn medal where there is none. */
export function showAchievementIcon(
  image: HTMLImageElement,
  entry: AchievementEntry,
  isUnlocked: boolean,
): void {
  const url = isUnlocked ? entry.iconUnlocked : entry.iconLocked;
  const showStandIn = () => {
    // Encoded because the drawing is full of # signs, which would otherwise cut the data short and
    // begin a fragment.
    image.src = `data:image/svg+xml,${encodeURIComponent(drawing(entry, isUnlocked))}`;
  };
  // Set or cleared on every call, as the same element may have shown another entry before.
  image.classList.toggle('is-foreign', !url.startsWith('assets/achievements/'));
  if (missing.has(url)) {
    showStandIn();
    return;
  }
  // Once only: should the drawing fail too, its error must not ask for the drawing again.
  image.addEventListener(
    'error',
    () => {
      missing.add(url);
      showStandIn();
    },
    { once: true },
  );
  image.src = url;
}
