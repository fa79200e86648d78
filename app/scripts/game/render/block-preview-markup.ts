/*
 * Turns block types and definitions into HTML strings, using the artwork tables, the picture
 * caches and the getters passed in. A type enters through `blockPreviewMarkupForType`, which
 * settles the name and then tries hidden content, editor placeholder, fixed obstacle and plain
 * definition in that order, taking the first that gives markup. These routes end in a few small
 * string builders that escape names and addresses. Hidden content goes through one hole builder,
 * which asks for the drawing before it looks in the cache. No markup is kept between calls, so a
 * later call can show art that an earlier one didn't have.
 */
import {
  BLOCK_BASE_ASSET,
  CARD_UPGRADE_BACK_ASSET,
  CARD_UPGRADE_FRONT_ASSET,
  CURSED_STATUE_ASSET,
  CURSED_STATUE_AWAKENED_ASSET,
  HIDDEN_REWARD_CONTAINER_ASSETS,
  LAVA_ASSET,
  STEAMPUNK_GEAR_ASSET,
  STEEL_ASSET,
  WOODEN_CRATE_ASSET,
} from '../../rules/block-assets';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  type BlockDef,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  blockIndexToId,
  CARD_UPGRADE_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  isBrickBlockType,
  isBrickHiddenRewardType,
  isRandomEditorBlockType,
  isValidMysteryTarget,
  LAVA_BLOCK_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import { brickAssetForColor, brickRewardContainerId } from '../../rules/brick-colors';
import { boardFlipInterval } from '../blocks/board-flip/timing';
import { type BlockTexts, createBlockTexts, type Translate } from '../board/block-info';
import type { BlockType } from '../board/types';
import {
  BLACK_HOLE_ART_SIZE,
  BLACK_HOLE_LAYERS,
  type BlackHoleLayer,
} from '../effects/obstacles/black-hole-art';
import type { PieceDetails } from '../piece/types';
import { BOARD_FLIP_FULL_MS } from './board-flip-clock';
import { boardFlipClockMarkup } from './board-flip-clock-markup';
import {
  editorRandomBlockTranslationStem,
  editorRandomPlaceholderKind,
  editorRandomPlaceholderTypeForKind,
  editorRandomTypePool,
} from './editor-placeholders';
import { activeBlockAsset, blockAssetUrl, hiddenRewardHoleKey } from './textures/block-artwork';
import type { BlockTextureCaches } from './textures/block-texture-caches';

/**
 * Options that don't suit a type are ignored: `oriented`, for example, does nothing for a bomb.
 * `splitStandard` wins over `oriented`, because a composed face is one picture and can't be styled
 * in parts.
 */
export interface BlockPreviewOptions {
  /** The accessible name; absent, the block's own. */
  label?: string;
  /** Show what cards do to a bomb or skull at the moment. */
  active?: boolean;
  /** Show the notch of a turned block. */
  oriented?: boolean;
  /** Keep a standard block's tile and symbol apart, so that each can be styled. */
  splitStandard?: boolean;
  /** Show what a container or mystery block hides. */
  revealHidden?: boolean;
  /**
   * Gives the brick colour, the hidden content and the board flip interval. Null counts as no
   * details.
   */
  details?: PieceDetails | null;
}

/**
 * The picture tables must be the live ones and be filled in place: they are looked up at each
 * call, which is how a face composed later gets into the next preview.
 */
export interface BlockPreviewMarkupDeps {
  translate: Translate;
  escapeHtml(text: string): string;
  /**
   * Both counts are getters because cards change them during a game; a number taken at creation
   * would go stale.
   */
  getSkullShieldCount(): number;
  getBombRadiusBonus(): number;
  blockPreviewURLs: BlockTextureCaches['blockPreviewURLs'];
  blockOrientationPreviewURLs: BlockTextureCaches['blockOrientationPreviewURLs'];
  hiddenRewardHolePreviewURLs: BlockTextureCaches['hiddenRewardHolePreviewURLs'];
  /** Draws a container with its content if that can be done. */
  ensureHiddenRewardHole?(containerId: string, rewardType: BlockType): unknown;
  /** The black hole's picture, one data address a layer. */
  blackHoleArtUrls(): Readonly<Record<BlackHoleLayer, string>>;
}

/**
 * A reward in a container settled beforehand. Bricks need the second form, since their container
 * id depends on the colour as well.
 */
type RewardPreview = (reward: BlockType, alt: string) => string;
type ColoredRewardPreview = (reward: BlockType, alt: string, brickColor?: string | null) => string;

/**
 * Blocks as markup, for everything outside the 3D board. A preview shows the newest art there is at the moment
 * of the call and always shows something. `alt` is the accessible name.
 */
export interface BlockPreviewMarkup extends BlockTexts {
  blockAssetUrl: typeof blockAssetUrl;
  /** The artwork as cards change it at the moment. */
  activeBlockAssetUrl(def: BlockDef | null | undefined): string;
  /**
   * Empty for a type that is no fixed obstacle, which `nameOf` uses to move on to the next source
   * of names.
   */
  fixedObstacleLabel(type: BlockType): string;
  editorRandomBlockTranslationStem: typeof editorRandomBlockTranslationStem;
  editorRandomBlockLabel(type: BlockType): string;
  editorRandomPlaceholderKind: typeof editorRandomPlaceholderKind;
  editorRandomPlaceholderTypeForKind: typeof editorRandomPlaceholderTypeForKind;
  editorRandomTypePool: typeof editorRandomTypePool;
  hiddenRewardHoleKey: typeof hiddenRewardHoleKey;
  /** Any type; empty for one that nobody knows. */
  blockPreviewMarkupForType(type: BlockType, options?: BlockPreviewOptions): string;
  /**
   * Starts from a definition and so skips placeholders, obstacles and hidden content; of `details`
   * it uses just the flip interval.
   */
  blockPreviewMarkup(def: BlockDef, alt?: string, options?: BlockPreviewOptions): string;
  /** Turns over for ever. */
  upgradeCardFlipMarkup(alt: string, className?: string): string;
  randomEditorPreviewMarkup(type: BlockType, alt: string): string;
  /**
   * Expects a container id from the artwork table and doesn't check whether the reward may hide
   * there; `revealedMarkup` does that before it calls.
   */
  hiddenRewardHolePreviewMarkup(containerId: string, rewardType: BlockType, alt: string): string;
  mysteryTargetPreviewMarkup(target: BlockType | null | undefined, alt: string): string;
  cursedStatuePreviewMarkup(alt: string, animate?: boolean): string;
  steampunkGearPreviewMarkup(alt: string, animate?: boolean): string;
  blackHolePreviewMarkup(alt: string): string;
  brickPreviewMarkup(alt: string, brickColor?: string | null): string;
  brickDamagedPreviewMarkup(alt: string, brickColor?: string | null): string;
  steelPreviewMarkup(alt: string): string;
  lavaPreviewMarkup(alt: string): string;
  woodenCratePreviewMarkup(alt: string): string;
  brickRewardPreviewMarkup: ColoredRewardPreview;
  brickDamagedRewardPreviewMarkup: ColoredRewardPreview;
  iceRewardPreviewMarkup: RewardPreview;
  lavaRewardPreviewMarkup: RewardPreview;
  woodenCrateRewardPreviewMarkup: RewardPreview;
  steampunkGearRewardPreviewMarkup: RewardPreview;
  cursedStatueRewardPreviewMarkup: RewardPreview;
}

/**
 * Holds the same eight types as the switch in `obstacleMarkup`. A new obstacle belongs in both, or
 * it gets a picture without its own name or the reverse.
 */
const OBSTACLE_LABEL_KEYS: ReadonlyMap<BlockType, string> = new Map([
  [BRICK_BLOCK_TYPE, 'block.brick.label'],
  [BRICK_DAMAGED_BLOCK_TYPE, 'block.brickDamaged.label'],
  [STEEL_BLOCK_TYPE, 'block.steel.label'],
  [LAVA_BLOCK_TYPE, 'block.lava.label'],
  [WOODEN_CRATE_BLOCK_TYPE, 'block.woodencrate.label'],
  [CURSED_STATUE_BLOCK_TYPE, 'block.cursed_statue.label'],
  [STEAMPUNK_GEAR_BLOCK_TYPE, 'block.steampunk_gear.label'],
  [BLACK_HOLE_BLOCK_TYPE, 'block.black_hole.label'],
]);

/** The container's name in the artwork table; a brick's goes by its colour. */
const containerIdOf = (type: BlockType, brickColor: string | undefined): string =>
  isBrickBlockType(type)
    ? brickRewardContainerId(brickColor, type === BRICK_DAMAGED_BLOCK_TYPE)
    : blockIndexToId(type);

/**
 * The returned functions work through this closure and not through `this`, so callers may take
 * them out of the object and pass them on singly.
 */
export function createBlockPreviewMarkup(deps: BlockPreviewMarkupDeps): BlockPreviewMarkup {
  const { translate, escapeHtml } = deps;
  const texts = createBlockTexts(translate);

  // Escapes the address and the name, but inserts `className` and `attributes` as they are: pass
  // fixed class names and finished attribute text there. `attributes` has to begin with a space,
  // as it follows the closing quote of `alt`.
  const image = (className: string, src: string, alt = '', attributes = ''): string =>
    `<img class="${className}" src="${escapeHtml(src)}" alt="${escapeHtml(alt)}"${attributes}>`;

  const picture = (src: string, alt: string): string => image('block-preview-img', src, alt);

  /** Several pictures under one name. */
  const stack = (className: string, alt: string, content: string, attributes = ' role="img"'): string =>
    `<span class="${escapeHtml(className)}"${attributes} aria-label="${escapeHtml(alt)}">${content}</span>`;

  const fixedObstacleLabel = (type: BlockType): string => {
    const key = OBSTACLE_LABEL_KEYS.get(type);
    return key ? translate(key) : '';
  };

  // The key is built only when there is a stem; otherwise a type that is no placeholder would ask
  // for a translation of a meaningless key.
  function editorRandomBlockLabel(type: BlockType): string {
    const stem = editorRandomBlockTranslationStem(type);
    return stem ? translate(`${stem}.label`) : '';
  }

  // Each source gives an empty string for types it doesn't know, and `||` moves on. An unknown
  // type reaches `tLabel` as undefined, so that function has to put up with it.
  const nameOf = (type: BlockType): string =>
    fixedObstacleLabel(type) || editorRandomBlockLabel(type) || texts.tLabel(BLOCK_DEFS[type]);

  // Asks both getters anew each time, so the address fits the cards held at the moment of the
  // call.
  const activeBlockAssetUrl = (def: BlockDef | null | undefined): string =>
    activeBlockAsset(def, {
      skullShieldCount: deps.getSkullShieldCount(),
      bombRadiusBonus: deps.getBombRadiusBonus(),
    });

  // The two sides have empty names because the surrounding element carries the name for both.
  function upgradeCardFlipMarkup(alt: string, className = 'block-preview'): string {
    return stack(
      `${className} upgrade-card-flip`,
      alt,
      image('upgrade-card-flip-frame upgrade-card-flip-front', CARD_UPGRADE_FRONT_ASSET) +
        image('upgrade-card-flip-frame upgrade-card-flip-back', CARD_UPGRADE_BACK_ASSET),
    );
  }

  function boardFlipMarkup(artwork: string, alt: string, { active, details }: BlockPreviewOptions): string {
    // An accepted interval from the details wins, whether or not the preview is active. Without
    // one, an active preview shows the full time and any other gets null.
    const interval = boardFlipInterval(details?.boardFlipIntervalMs) ?? (active ? BOARD_FLIP_FULL_MS : null);
    // Milliseconds to seconds: 60000 becomes 60. The `&&` keeps null as null, where dividing it
    // would give 0 and turn "no time" into a time that has run out.
    const clock = boardFlipClockMarkup(interval && interval / 1000);
    return stack('block-preview board-flip-preview', alt, picture(artwork, '') + clock);
  }

  function stackedMarkup(def: BlockDef, symbol: string, alt: string): string {
    // The padding grows with the definition's fraction: 0.1 gives 5 + 10, that is 15%. With 0 or
    // no value the style is left out and the style sheet decides.
    const style = def.symbolPadding ? ` style="padding: ${5 + def.symbolPadding * 100}%"` : '';
    return stack(
      'block-preview',
      alt,
      image('block-preview-base', BLOCK_BASE_ASSET) + image('block-preview-symbol', symbol, '', style),
      '',
    );
  }

  // An empty `alt` counts as none and is replaced by the block's own name, so the preview stays
  // named even when a caller passes ''.
  function blockPreviewMarkup(def: BlockDef, alt = '', options: BlockPreviewOptions = {}): string {
    const name = alt || texts.tLabel(def);
    const artwork = options.active ? activeBlockAssetUrl(def) : blockAssetUrl(def);
    // Must come before the general test for specials below, which would turn the card into a
    // single still picture. The same holds for the board flip, whose clock is laid over its
    // artwork.
    if (def.special === 'card_upgrade') return upgradeCardFlipMarkup(name);
    if (def.special === 'board_flip') return boardFlipMarkup(artwork, name, options);
    // Specials and hazards have finished artwork of their own, so the tile and the composed faces
    // are for standard blocks alone.
    if (def.special || def.hazard) return picture(artwork, name);
    const faces = options.oriented ? deps.blockOrientationPreviewURLs : deps.blockPreviewURLs;
    const face = faces[def.id];
    // Until a face has been composed, or when the parts are wanted singly, tile and symbol are
    // laid over each other. For the notched view this means that the notch doesn't show before its
    // face is in the cache.
    return face && !options.splitStandard ? picture(face, name) : stackedMarkup(def, artwork, name);
  }

  /** A placeholder and one of the things that it may become; the editor changes them in turn. */
  function placeholderMarkup(
    type: BlockType,
    shownType: BlockType,
    alt: string,
    content: string,
    attributes = '',
  ): string {
    // The kind goes into both the class and the data attribute, so styling and the editor's search
    // go by the same word.
    const kind = editorRandomPlaceholderKind(type);
    return stack(
      `block-preview editor-random-preview editor-random-${kind}-preview`,
      alt,
      `<span class="editor-random-preview-content">${content}</span>`,
      ` data-random-kind="${kind}" data-current-type="${shownType}"${attributes}`,
    );
  }

  function randomEditorPreviewMarkup(type: BlockType, alt: string): string {
    // The first entry of the pool is shown, and block 0 if the pool is empty. A pool must not
    // begin with its own placeholder, or this call and `blockPreviewMarkupForType` would call each
    // other without end.
    const shown = editorRandomTypePool(type)[0] ?? 0;
    return placeholderMarkup(type, shown, alt, blockPreviewMarkupForType(shown));
  }

  function hiddenRewardHolePreviewMarkup(containerId: string, rewardType: BlockType, alt: string): string {
    const container = ` data-hidden-reward-container="${escapeHtml(containerId)}"`;
    // A random item has no hole picture of its own. The first item of its pool is drawn in the
    // hole and wrapped as a placeholder that also names the container, so whoever changes the item
    // knows where it is hidden.
    if (rewardType === RANDOM_ITEM_BLOCK_TYPE) {
      const shown = editorRandomTypePool(rewardType)[0] ?? 0;
      // The inner picture gets no name, as the wrapper already carries it.
      const content = hiddenRewardHolePreviewMarkup(containerId, shown, '');
      return placeholderMarkup(rewardType, shown, alt, content, container);
    }
    // Has to run before the cache is read: if the drawing is done at once, this same call already
    // shows it. The result is not awaited, so a drawing that takes longer turns up in a later
    // preview.
    deps.ensureHiddenRewardHole?.(containerId, rewardType);
    // These two move in their hole: what animates them on the board also paints these canvases.
    if (rewardType === CARD_UPGRADE_TYPE || rewardType === PORTAL_TYPE) {
      const moving = rewardType === PORTAL_TYPE ? 'portal-hidden-canvas' : 'upgrade-card-hidden-canvas';
      return (
        `<canvas class="block-preview-img ${moving}" width="256" height="256" role="img"` +
        ` aria-label="${escapeHtml(alt)}"${container}></canvas>`
      );
    }
    // Falls back from the composed hole to the closed container, and to an empty address for a
    // container that the table doesn't know.
    const hole = deps.hiddenRewardHolePreviewURLs[hiddenRewardHoleKey(containerId, rewardType)];
    return picture(hole ?? HIDDEN_REWARD_CONTAINER_ASSETS[containerId] ?? '', alt);
  }

  function mysteryTargetPreviewMarkup(target: BlockType | null | undefined, alt: string): string {
    const mystery = BLOCK_DEFS[MISTERY_TYPE];
    if (!mystery) return '';
    // A target that is absent or not allowed shows the closed block, so callers can pass on
    // unchecked details.
    if (!isValidMysteryTarget(target)) return blockPreviewMarkup(mystery, alt);
    return hiddenRewardHolePreviewMarkup(mystery.id, target as BlockType, alt);
  }

  function cursedStatuePreviewMarkup(alt: string, animate = false): string {
    if (!animate) return picture(CURSED_STATUE_ASSET, alt);
    // Both states are in the markup at once, under one name, with classes that let the style sheet
    // show them in turn.
    return stack(
      'block-preview inventory-cursed-statue-preview',
      alt,
      image('block-preview-img inventory-cursed-statue-dormant', CURSED_STATUE_ASSET) +
        image('block-preview-img inventory-cursed-statue-awakened', CURSED_STATUE_AWAKENED_ASSET),
    );
  }

  // One picture either way; `animate` merely adds the class by which the style sheet can move it.
  function steampunkGearPreviewMarkup(alt: string, animate = false): string {
    const className = animate ? 'block-preview-img inventory-steampunk-gear-preview' : 'block-preview-img';
    return image(className, STEAMPUNK_GEAR_ASSET, alt);
  }

  function blackHolePreviewMarkup(alt: string): string {
    // Fetched once for the whole picture, then read by layer name. The layers go into the markup
    // in the order of `BLACK_HOLE_LAYERS`, so with ordinary stacking the last one lies on top.
    const urls = deps.blackHoleArtUrls();
    return stack(
      'block-preview block-preview-img black-hole-preview',
      alt,
      BLACK_HOLE_LAYERS.map((layer) =>
        image(`black-hole-art-layer black-hole-art-${layer}`, urls[layer]),
      ).join(''),
      ` role="img" style="--black-hole-art-size: ${BLACK_HOLE_ART_SIZE}"`,
    );
  }

  // A colour that is null or left out is passed on as it is; which picture stands for it is up to
  // `brickAssetForColor`.
  const brickPreviewMarkup = (alt: string, brickColor?: string | null): string =>
    picture(brickAssetForColor(brickColor), alt);
  const brickDamagedPreviewMarkup = (alt: string, brickColor?: string | null): string =>
    picture(brickAssetForColor(brickColor, true), alt);
  const steelPreviewMarkup = (alt: string): string => picture(STEEL_ASSET, alt);
  const lavaPreviewMarkup = (alt: string): string => picture(LAVA_ASSET, alt);
  const woodenCratePreviewMarkup = (alt: string): string => picture(WOODEN_CRATE_ASSET, alt);

  /** The obstacle's preview, empty for a type that is none. */
  function obstacleMarkup(type: BlockType, alt: string, brickColor: string | undefined): string {
    // Obstacles appear here at rest: the statue and the gear are called without `animate`, which
    // callers who want movement have to request directly.
    switch (type) {
      case BRICK_BLOCK_TYPE:
        return brickPreviewMarkup(alt, brickColor);
      case BRICK_DAMAGED_BLOCK_TYPE:
        return brickDamagedPreviewMarkup(alt, brickColor);
      case STEEL_BLOCK_TYPE:
        return steelPreviewMarkup(alt);
      case LAVA_BLOCK_TYPE:
        return lavaPreviewMarkup(alt);
      case WOODEN_CRATE_BLOCK_TYPE:
        return woodenCratePreviewMarkup(alt);
      case CURSED_STATUE_BLOCK_TYPE:
        return cursedStatuePreviewMarkup(alt);
      case STEAMPUNK_GEAR_BLOCK_TYPE:
        return steampunkGearPreviewMarkup(alt);
      case BLACK_HOLE_BLOCK_TYPE:
        return blackHolePreviewMarkup(alt);
      default:
        return '';
    }
  }

  /** The preview of a block with its content showing, empty when it hides nothing. */
  function revealedMarkup(type: BlockType, alt: string, details: PieceDetails): string {
    const { mysteryTargetType, hiddenRewardType } = details;
    // The mystery block keeps its content under another name than containers do. One without a
    // valid target goes on to the tests below, which normally end in an empty string and so in the
    // closed block.
    if (type === MISTERY_TYPE && isValidMysteryTarget(mysteryTargetType)) {
      return mysteryTargetPreviewMarkup(mysteryTargetType, alt);
    }
    const containerId = containerIdOf(type, details.brickColor);
    // Looks at the table's own entries only, so an inherited name such as `constructor` can't pass
    // for a container.
    if (!Object.hasOwn(HIDDEN_REWARD_CONTAINER_ASSETS, containerId)) return '';
    // Tests for a number and not for truth, because 0 is a block type too and must reach
    // `isBrickHiddenRewardType`.
    if (typeof hiddenRewardType !== 'number' || !isBrickHiddenRewardType(hiddenRewardType)) return '';
    return hiddenRewardHolePreviewMarkup(containerId, hiddenRewardType, alt);
  }

  function blockPreviewMarkupForType(type: BlockType, options: BlockPreviewOptions = {}): string {
    // An empty label falls back to the block's own name, as an absent one does.
    const alt = options.label || nameOf(type);
    // Hidden content comes first, since a container is itself an obstacle and would otherwise be
    // drawn closed further down. An empty string here means "nothing to reveal" and lets the
    // ordinary routes go on.
    const revealed = options.revealHidden ? revealedMarkup(type, alt, options.details ?? {}) : '';
    if (revealed) return revealed;
    // Placeholders must be dealt with before the definitions are looked up: their type numbers can
    // be negative, as -10 is, and then index nothing.
    if (isRandomEditorBlockType(type)) return randomEditorPreviewMarkup(type, alt);
    const obstacle = obstacleMarkup(type, alt, options.details?.brickColor);
    if (obstacle) return obstacle;
    const def = BLOCK_DEFS[type];
    // A type without a definition gives an empty string and no error, so a stale or foreign number
    // leaves a gap in the page.
    return def ? blockPreviewMarkup(def, alt, options) : '';
  }

  // Fixes the container once, when the result is put together; what remains takes the reward and
  // its name.
  const rewardIn =
    (containerId: string): RewardPreview =>
    (reward, alt) =>
      hiddenRewardHolePreviewMarkup(containerId, reward, alt);
  // Here only the damage is fixed beforehand. The id is worked out at each call, because the
  // colour comes with it.
  const rewardInBrick =
    (damaged: boolean): ColoredRewardPreview =>
    (reward, alt, brickColor) =>
      hiddenRewardHolePreviewMarkup(brickRewardContainerId(brickColor, damaged), reward, alt);

  // The texts are spread first, so a function listed below would replace one of the same name.
  return {
    ...texts,
    blockAssetUrl,
    activeBlockAssetUrl,
    fixedObstacleLabel,
    editorRandomBlockTranslationStem,
    editorRandomBlockLabel,
    editorRandomPlaceholderKind,
    editorRandomPlaceholderTypeForKind,
    editorRandomTypePool,
    hiddenRewardHoleKey,
    blockPreviewMarkupForType,
    blockPreviewMarkup,
    upgradeCardFlipMarkup,
    randomEditorPreviewMarkup,
    hiddenRewardHolePreviewMarkup,
    mysteryTargetPreviewMarkup,
    cursedStatuePreviewMarkup,
    steampunkGearPreviewMarkup,
    blackHolePreviewMarkup,
    brickPreviewMarkup,
    brickDamagedPreviewMarkup,
    steelPreviewMarkup,
    lavaPreviewMarkup,
    woodenCratePreviewMarkup,
    brickRewardPreviewMarkup: rewardInBrick(false),
    brickDamagedRewardPreviewMarkup: rewardInBrick(true),
    iceRewardPreviewMarkup: rewardIn('ice'),
    lavaRewardPreviewMarkup: rewardIn('lava'),
    woodenCrateRewardPreviewMarkup: rewardIn('woodencrate'),
    steampunkGearRewardPreviewMarkup: rewardIn('steampunk_gear'),
    cursedStatueRewardPreviewMarkup: rewardIn('cursed_statue'),
  };
}
