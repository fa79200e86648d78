/*
 * Shows the players of a campaign race as pawns on the open map. Each sync reads the worlds from
 * the map's own elements, works out each player's level, and puts the pawns on the platforms
 * there, reusing those that exist. Pawns that nobody claimed are then removed, and each platform's
 * pawns are arranged together, since their places depend on how many share it. Outside a race the
 * other players' pawns go and the player's own loses its death marks and its place.
 */
import { fillText } from '../../../i18n/fill-text';
import { playerPieceAsset } from '../../../rules/versus/player-pieces';
import { cardsIn, MAP_CLASS, mapViewport, stepOfLevel, stepsIn } from '../map-hooks';
import {
  findRacePlayer,
  isCampaignRace,
  isDeadRacePlayer,
  pawnDepths,
  pawnNameOffsets,
  pawnPositions,
  type RaceChallenge,
  raceMapGlobalLevel,
  type SteppedWorld,
} from './race-pawn-rule';

export interface RacePawnOptions {
  /** The level on which the map shows the player's own pawn. */
  visualCurrentGlobalLevel?: number | null;
  /** The player's own pawn may be moved. A dead player's is, in any case. */
  relocateLocal?: boolean;
}

const SKULL_ART = 'assets/blocks/special/skull.png';
const NAME = 'campaign-pawn-name';
const SKULL = 'campaign-pawn-skull';
const PAWNS = `.${MAP_CLASS.pawn}, .${MAP_CLASS.peerPawn}`;
/**
 * The order must match the list of values in arrangePawns, because the two are paired by index.
 */
const PLACE_PROPERTIES = ['x', 'y', 'size', 'layer', 'depth', 'name-offset'].map((name) => `--pawn-${name}`);
const FIRST_LAYER = 3;

const DEATH_TEXTS: Readonly<Record<string, string>> = {
  en: '{name} died on level {level}',
  es: '{name} murió en el nivel {level}',
  zh: '{name} 在第 {level} 关死亡',
};

const deathText = (document: Document, name: string, level: number | null): string => {
  // Only the first two letters count, so "zh-CN" finds the Chinese text. Languages without a text
  // get the English one.
  const language = (document.documentElement.lang || 'en').slice(0, 2).toLowerCase();
  // A level of null leaves its place in the sentence empty.
  return fillText(DEATH_TEXTS[language] ?? DEATH_TEXTS.en!, { name, level: level ?? '' });
};

function playerName({ host, participants = [] }: RaceChallenge, playerId: string): string {
  // Ids may be numbers or text, so both sides are compared as text. An empty or missing name falls
  // back to the id.
  const member = [host, ...participants].find((player) => player && String(player.id) === String(playerId));
  return member?.name || String(playerId);
}

function picture(document: Document, className: string, source = ''): HTMLImageElement {
  const image = document.createElement('img');
  image.className = className;
  image.alt = '';
  image.draggable = false;
  if (source) image.src = source;
  return image;
}

function nameLabel(document: Document, name: string, isDead: boolean): HTMLElement {
  const label = document.createElement('span');
  label.className = isDead ? `${NAME} is-dead` : NAME;
  const text = document.createElement('span');
  text.className = `${NAME}-text`;
  text.textContent = name;
  label.append(text);
  return label;
}

const showAvatar = (image: HTMLImageElement | null, source: string): void => {
  // Reads the attribute, because the src property answers with the full address and would never
  // equal a relative path. An unchanged picture isn't set again.
  if (image && image.getAttribute('src') !== source) image.src = source;
};

const stopHere = (event: Event): void => event.stopPropagation();

/** A dead player's pawn tells of its end, and is no way to the level beneath it. */
function setPawnDeathStatus(pawn: HTMLElement, isDead: boolean, description = ''): void {
  pawn.classList.toggle('is-dead', isDead);
  const skull = pawn.querySelector<HTMLElement>(`.${SKULL}`);
  // Undoes everything that the dead state sets below, as the same element may be used again for a
  // living player.
  if (!isDead) {
    skull?.remove();
    for (const name of ['title', 'aria-label', 'role', 'tabindex']) pawn.removeAttribute(name);
    pawn.onpointerdown = pawn.onclick = pawn.onkeydown = null;
    return;
  }
  // Appending a skull that is already there only moves it to the end, so repeated calls don't pile
  // up skulls.
  pawn.append(skull ?? picture(pawn.ownerDocument, SKULL, SKULL_ART));
  pawn.title = description;
  pawn.setAttribute('aria-label', description);
  pawn.setAttribute('role', 'img');
  pawn.tabIndex = 0;
  // The pawn lies inside a level's step, so a press that bubbled on would reach the level.
  pawn.onpointerdown = stopHere;
  pawn.onclick = (event) => {
    event.stopPropagation();
    pawn.focus({ preventScroll: true });
  };
  pawn.onkeydown = (event) => {
    // Other keys pass through, so that Tab, for example, can still leave the pawn.
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    event.stopPropagation();
  };
}

function arrangePawns(map: HTMLElement): void {
  // The style sheet must have seen the former sizes, or a pawn can't grow or shrink from them.
  map.getBoundingClientRect();
  for (const platform of map.querySelectorAll(`.${MAP_CLASS.platform}`)) {
    // The document order decides which place of the formation a pawn gets, and the own pawn counts
    // like the others.
    const pawns = [...platform.querySelectorAll<HTMLElement>(PAWNS)];
    if (pawns.length === 0) continue;
    const places = pawnPositions(pawns.length);
    const depths = pawnDepths(places);
    const offsets = pawnNameOffsets(
      places,
      pawns.some((pawn) => pawn.classList.contains('is-dead')),
    );
    pawns.forEach(({ style }, index) => {
      const [x, rise, size] = places[index]!;
      const values = [
        `${x}%`,
        `${rise}px`,
        `${size}%`,
        String(FIRST_LAYER + index),
        String(FIRST_LAYER + depths[index]!),
        `${offsets[index]}px`,
      ];
      PLACE_PROPERTIES.forEach((property, at) => {
        style.setProperty(property, values[at]!);
      });
    });
  }
}

/** The worlds as the map shows them, which may be a community campaign's. */
function worldsOn(map: HTMLElement): SteppedWorld[] {
  const steps = stepsIn(map);
  return cardsIn(map).map(({ dataset: { worldId } }) => ({
    id: Number(worldId),
    levelCount: steps.filter((step) => step.dataset.worldId === worldId).length,
  }));
}

const platformOf = (map: HTMLElement, level: number | null | undefined): HTMLElement | null =>
  (level != null && stepOfLevel(map, level)?.querySelector<HTMLElement>(`.${MAP_CLASS.platform}`)) || null;

function moveOwnPawn(pawn: HTMLElement, platform: HTMLElement | null): void {
  // Without a platform the pawn stays where it is, and its step keeps the mark.
  if (!platform || platform === pawn.parentElement) return;
  // The old step is looked up before the move, because afterwards the pawn's closest step is the
  // new one.
  pawn.closest(`.${MAP_CLASS.step}`)?.classList.remove('is-player-level');
  platform.append(pawn);
  platform.closest(`.${MAP_CLASS.step}`)?.classList.add('is-player-level');
}

/** Puts the players of a campaign race onto the open map. Without a race, the player's own pawn stands alone. */
export function syncVersusCampaignMapPawns(
  document: Document,
  challenge: RaceChallenge | null | undefined,
  ownId: string | undefined,
  { visualCurrentGlobalLevel, relocateLocal = false }: RacePawnOptions = {},
): void {
  const map = mapViewport(document);
  if (!map) return;
  // Keyed by player id. Each pawn used again is taken out of this map, so what remains at the end
  // belongs to nobody on show.
  const former = new Map(
    [...map.querySelectorAll<HTMLElement>(`.${MAP_CLASS.peerPawn}`)].map((peer) => [
      peer.dataset.playerId,
      peer,
    ]),
  );
  const dropFormer = () => {
    for (const peer of former.values()) peer.remove();
  };
  const ownPawn = map.querySelector<HTMLElement>(`.${MAP_CLASS.pawn}`);
  // Removed in every case; a race adds a fresh label further down.
  ownPawn?.querySelector(`.${NAME}`)?.remove();

  const matchWorld = challenge?.match?.world;
  if (!challenge || !isCampaignRace(matchWorld) || !ownPawn) {
    dropFormer();
    if (!ownPawn) return;
    setPawnDeathStatus(ownPawn, false);
    for (const property of PLACE_PROPERTIES) ownPawn.style.removeProperty(property);
    return;
  }

  const worlds = worldsOn(map);
  const own = findRacePlayer(challenge, ownId);
  if (own) {
    const isDead = isDeadRacePlayer(own);
    const level = raceMapGlobalLevel(matchWorld, own, worlds);
    // A living player's pawn may be shown on another level than the race count says, for instance
    // while the map still presents an earlier one. A dead player's stands where the race ended for
    // him.
    const shown = !isDead && Number.isFinite(visualCurrentGlobalLevel) ? visualCurrentGlobalLevel : level;
    if (relocateLocal || isDead) moveOwnPawn(ownPawn, platformOf(map, shown));
    const name = playerName(challenge, own.id);
    showAvatar(ownPawn.querySelector('img'), playerPieceAsset(challenge, own.id));
    setPawnDeathStatus(ownPawn, isDead, deathText(document, name, level));
    ownPawn.append(nameLabel(document, name, isDead));
  }

  for (const rival of challenge.match?.players ?? []) {
    const isDead = isDeadRacePlayer(rival);
    // Players who are neither alive nor dead by the race's rule, such as those who left, get no
    // pawn. Their former one stays in the map of leftovers and is dropped.
    if (rival === own || (rival.status !== 'alive' && !isDead)) continue;
    const level = raceMapGlobalLevel(matchWorld, rival, worlds);
    const platform = platformOf(map, level);
    if (!platform) continue;
    const id = String(rival.id);
    const pawn = former.get(id) ?? document.createElement('span');
    former.delete(id);
    pawn.classList.add(MAP_CLASS.peerPawn);
    pawn.dataset.playerId = id;
    // The skull is an image too, so it must be left out when looking for the avatar.
    const avatar = pawn.querySelector<HTMLImageElement>(`img:not(.${SKULL})`) ?? picture(document, '');
    showAvatar(avatar, playerPieceAsset(challenge, id));
    const name = playerName(challenge, id);
    // This also takes away a former skull, so the death status has to be set after it.
    pawn.replaceChildren(avatar, nameLabel(document, name, isDead));
    setPawnDeathStatus(pawn, isDead, deathText(document, name, level));
    // Appending it again on the same platform would move it to the end and change its place in the
    // formation.
    if (pawn.parentElement !== platform) platform.append(pawn);
  }
  dropFormer();
  // Comes last, since the places depend on the final number of pawns on each platform.
  arrangePawns(map);
}
