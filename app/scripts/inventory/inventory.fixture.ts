/*
 * Builds a gameplay inventory runtime on doubles, so a test can drive it without a page. One
 * mutable `game` object holds the state that the option callbacks read, and they read it at the
 * moment they are called, so a test may change a field between two steps. Effects on the game go
 * through `note`, which appends a line of text to one shared list. A test sets up `game`, acts
 * through `runtime`, then takes the list with `calls()`, which also empties it for the next step.
 */
import type { CardDefinition } from '../game/cards/types';
import type { ActiveLevelConfig } from '../game/launch/types';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { AutoPotionRescueOptions } from './auto-potion-rescue';
import type { CardUseOptions } from './card-use';
import type { GameplayInventoryOptions } from './gameplay-inventory-runtime';
import { createGameplayInventoryRuntime } from './gameplay-inventory-runtime';
import type { PotionGates } from './item-use';

interface InventoryBenchOptions {
  cardDefinitions?: CardDefinition[];
  /**
   * Spread over the bench's own members last, so a member given here replaces the default one, and
   * the line that default would have noted is no longer written. The same holds for `rescue`.
   */
  cardUse?: Partial<CardUseOptions>;
  rescue?: Partial<AutoPotionRescueOptions>;
}

/** A running game's inventory without a page, with everything it does to the game written down. */
export function inventoryBench({ cardDefinitions = [], cardUse, rescue }: InventoryBenchOptions = {}) {
  const calls: string[] = [];
  // Makes a callback that writes its name and then its string arguments, parted by spaces.
  // Numbers, objects and null are dropped: `note('finish')` called with 'potion-item' writes
  // "finish potion-item". The answer is true because some of these callbacks report whether they
  // worked.
  const note =
    (call: string) =>
    (...values: unknown[]): true => {
      calls.push([call, ...values.filter((value) => typeof value === 'string')].join(' '));
      return true;
    };
  const game = {
    running: true,
    deathmatch: false,
    versus: false,
    potions: true,
    potionPending: false,
    exchange: false,
    won: false,
    wallRise: false,
    demo: false,
    cards: [] as string[],
    /** What of the slots' activations answers false. */
    refused: [] as string[],
    /** What the board has. */
    targets: {} as Record<string, boolean>,
    iceBoot: false,
    hookShield: false,
  };
  // A refused name answers false and writes nothing. With 'board clear' in `refused`,
  // `useBoardClear` gives false, which item-use answers with the empty-slot sound and a shake, not
  // with spending the item.
  const activate = (name: string) => () => !game.refused.includes(name) && note(name)();

  const gates: PotionGates = {
    isDeathmatch: () => game.deathmatch,
    isPotionAvailable: () => game.potions,
    potionUsePending: () => game.potionPending,
    objectExchangeActive: () => game.exchange,
    pendingCascade: () => false,
    pendingAdvance: () => false,
    missionsComplete: () => game.won,
    completeFinishedMissions: note('finish'),
    itemSlotImageAt: () => ({}) as Element,
    potionUseSource: (element) => (element ? { x: 1, y: 1 } : { x: 0, y: 0 }),
    // Leaves `potionPending` set, as a potion at work would. `useItem` returns early from then on,
    // until the test clears the flag.
    completeLevelWithPotion(source, { auto = false } = {}) {
      game.potionPending = true;
      return note(`${auto ? 'auto ' : ''}potion from ${source && 'x' in source ? source.x : 'nowhere'}`)();
    },
  };
  // `runtime` is declared further down, so it may be read only inside functions that run after it
  // has been assigned. Reading it while `options` is being built would throw.
  const environmental = () => runtime.environmental;

  const options: GameplayInventoryOptions = {
    document: { getElementById: () => null, querySelector: () => null } as unknown as Document,
    window: {} as RuntimeWindow,
    getAutoPotionCard: () => undefined,
    cardMarkup: () => '',
    playAutoPotionAppearSound() {},
    cardDefinitions: () => cardDefinitions,
    cardText: String,
    cardDescriptionText: () => '',
    cardDurationLabel: () => '',
    translate: (key: string) => key,
    ownsAnyLegendaryCreature: () => false,
    onAward: note('won'),
    awardOptions: {
      isDeathmatch: gates.isDeathmatch,
      isVersus: () => game.versus,
      isPotionAvailable: gates.isPotionAvailable,
      // A target that was never set counts as no parasites: the answer is false and no line is
      // written.
      releaseParasites: () => game.targets.parasites === true && note('parasites go')(),
      updatePanel: () => runtime.panel.update(),
      // A card is noted by its `cardId`, a plain item by its own text, so a potion that grows in
      // place becomes "pickup in place potion".
      showPickup: (item, _, pickup) =>
        note(`pickup${pickup?.stationary ? ' in place' : ''}`)(typeof item === 'string' ? item : item.cardId),
      playEarnedSound: note('earned'),
      translate: (key) => key,
      showFloatingText: (text) => note('notice')(text),
    },
    panelOptions: {
      opponentViewActive: () => false,
      opponentItems: () => [],
      opponentLabel: () => '',
      hasRevealAccess: () => false,
      hasAutoPotion: () => false,
      isUnavailable: (item) => environmental().isUnavailable(item),
      isControllerConnected: () => false,
    },
    cardUseOptions: {
      stream: () => null,
      launchFlight: () => null,
      settleMirroredAttack: note('settle'),
      isVersusRunning: () => game.versus,
      onDenied: note('denied'),
      ...cardUse,
    },
    itemUseOptions: {
      ...gates,
      isRunning: () => game.running,
      isDemo: () => game.demo,
      isCardLaunching: () => runtime.cardUse.isLaunching(),
      isWallRising: () => game.wallRise,
      playEmptySlotSound: note('empty'),
      shakeSlot: (slot) => note(`shake ${slot}`)(),
      activateIceBoot: () => environmental().activateIceBoot(),
      activateHookShield: () => environmental().activateHookShield(),
      useBoardClear: activate('board clear'),
      useUpgradeCard: activate('upgrade'),
      useSecretGoggles: activate('goggles'),
      awardAchievement: note('achievement'),
      showPickup: note('flight'),
      triggerEarthquake: note('earthquake'),
      onUsed: note('used'),
    },
    environmentalOptions: {
      activeLevelConfig: () => ({ allowedSpecials: game.targets }) as unknown as ActiveLevelConfig,
      currentPiece: () => null,
      grid: () => [],
      iceBootActive: () => game.iceBoot,
      setIceBootActive(active) {
        game.iceBoot = active;
      },
      hookShieldActive: () => game.hookShield,
      setHookShieldActive(active) {
        game.hookShield = active;
      },
      boardCols: () => 12,
      expandZoneMaxCols: () => 12,
      syncVisuals() {},
    },
    autoPotionRescueOptions: {
      ...gates,
      hasCard: (id) => game.cards.includes(id),
      isDemo: () => game.demo,
      // Takes one copy of the card, even if there are several, and runs `onConsumed` only after
      // the removal. A card that isn't held gives false, and the callback doesn't run.
      consumeCard(id, onConsumed) {
        const index = game.cards.indexOf(id);
        if (index < 0) return false;
        game.cards.splice(index, 1);
        onConsumed();
        return true;
      },
      reportError: note('error'),
      ...rescue,
    },
  };
  const runtime = createGameplayInventoryRuntime(options);

  return {
    runtime,
    game,
    /** What has happened since the last question. */
    calls: () => calls.splice(0),
  };
}
