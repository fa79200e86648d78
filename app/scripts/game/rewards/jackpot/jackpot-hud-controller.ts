/*
 * Keeps the display around the reels up to date: the cards in effect, the instruction and the reel
 * timer. Each call reads the current round, cards and stacks through the ports, works out what to
 * show and passes it to the view's render functions. The controller changes nothing in the round;
 * the only state of its own is the instruction it showed last, which spares the view a repeated
 * layout.
 */
import type { InputModeSession } from '../../../input/input-mode-session';
import { cardFamilyId } from '../../cards/card-families';
import { cardRarity } from '../../cards/card-rarities';
import type { ActiveCard, CardDefinition, LocalizedText } from '../../cards/types';
import type { JackpotActiveCard } from './jackpot-cards-view';
import type { JackpotTextKey } from './jackpot-copy';
import type { JackpotRound } from './jackpot-types';
import type { JackpotView } from './jackpot-view';

export interface JackpotHudControllerPorts
  extends Pick<
    JackpotView,
    'renderJackpotActiveCards' | 'renderJackpotInstruction' | 'renderJackpotReelTimer'
  > {
  document: Document;
  state(): JackpotRound | null;
  /** The cards of the player who has won the jackpot. */
  cardState(): { activeCards: readonly ActiveCard[]; luckCount: number };
  cardDefs(): readonly CardDefinition[];
  cardText(text: LocalizedText | null | undefined): string;
  /** A card's face as markup, with every text escaped. */
  cardInnerMarkup(def: CardDefinition): string;
  brakeStacks(): number;
  timeStacks(): number;
  /**
   * A fraction in spite of its name: 0.15 is shown as 15.
   */
  luckAssistPercent(): number;
  effectLabel(kind: 'speed' | 'precision', percent: number): string;
  timeEffectLabel(stacks: number): string;
  text(key: JackpotTextKey): string;
  inputSource(): ReturnType<InputModeSession['source']>;
  timerSegmentMs: number;
  playTimerSegmentSpentSound(): void;
  now(): number;
}

/** What the machine tells the player besides its reels. */
export interface JackpotHudController {
  renderActiveCards(): void;
  updateInstruction(): void;
  renderReelTimer(now?: number): void;
}

const INSTRUCTIONS = {
  gamepad: 'instructionGamepad',
  mouse: 'instructionMouse',
  keyboard: 'instructionKeyboard',
} as const;

/**
 * Per stack, for the label only: three brakes are shown as 30.
 */
const BRAKE_PERCENT = 10;

/**
 * The order matters. A preview shows the goal even though input is not ready yet, but a paused
 * preview falls through to the input test. A null means that the instruction is cleared, as it is
 * for a round that stops by itself.
 */
export function instructionKey(
  round: JackpotRound | null,
  source: keyof typeof INSTRUCTIONS,
): JackpotTextKey | null {
  if (!round?.active || round.resolved) return null;
  if (round.introPreview && !round.paused) return 'spinning';
  return round.autoPerfect || !round.inputReady ? null : INSTRUCTIONS[source];
}

export function createJackpotHudController(ports: JackpotHudControllerPorts): JackpotHudController {
  const { document } = ports;
  /** As told last: the same words need no new layout. */
  let shown: { round: JackpotRound | null; text: string } = { round: null, text: '' };

  /** The rarest card of the family that is in effect. */
  function cardOf(family: string, fallbackId: string): CardDefinition | undefined {
    const defs = ports.cardDefs();
    // Cards that still wait for activation do not count, and ids without a definition drop out in
    // flatMap. That step also makes a new array, so sorting leaves the player's cards in their
    // order.
    const own = ports
      .cardState()
      .activeCards.filter(({ id, pendingActivation }) => !pendingActivation && cardFamilyId(id) === family)
      .flatMap(({ id }) => defs.find((def) => def.id === id) ?? [])
      .sort((a, b) => cardRarity(b).rank - cardRarity(a).rank);
    // Stacks may be counted while no card of the family is active; the fallback card then stands
    // for them.
    return own[0] ?? defs.find(({ id }) => id === fallbackId);
  }

  // Gives a list of one or none, so that the caller can spread it into the row. The effect is a
  // function because its label is needed only once there is a card to show.
  function entry(
    family: string,
    fallbackId: string,
    fallbackLabel: string,
    stacks: number,
    effect: () => string,
  ): JackpotActiveCard[] {
    const def = stacks > 0 ? cardOf(family, fallbackId) : undefined;
    if (!def) return [];
    return [{ def, label: ports.cardText(def.label) || fallbackLabel, stacks, effect: effect() }];
  }

  return {
    renderActiveCards() {
      const brakes = ports.brakeStacks();
      const times = ports.timeStacks();
      const luck = Math.round(100 * ports.luckAssistPercent());
      ports.renderJackpotActiveCards(
        document,
        [
          ...entry('jackpot_brake', 'jackpot_brake_1', 'Jackpot Brake', brakes, () =>
            ports.effectLabel('speed', BRAKE_PERCENT * brakes),
          ),
          ...entry('jackpot_time', 'jackpot_time_1', 'Jackpot Time', times, () =>
            ports.timeEffectLabel(times),
          ),
          ...entry('luck', 'luck_1', 'Luck', ports.cardState().luckCount, () =>
            ports.effectLabel('precision', luck),
          ),
        ],
        ports.cardInnerMarkup,
      );
    },
    updateInstruction() {
      const round = ports.state();
      const key = instructionKey(round, ports.inputSource());
      const text = key ? ports.text(key) : '';
      // The round is compared by identity along with the text, so a new round draws its
      // instruction even if the words are the same.
      if (shown.round === round && shown.text === text) return;
      shown = { round, text };
      ports.renderJackpotInstruction(document, text);
    },
    // Without an active round the timer is still passed on, with whatever state() gives, so the
    // view decides what to do with a null.
    renderReelTimer(now = ports.now()) {
      ports.renderJackpotReelTimer(document, ports.state(), now, {
        segmentMs: ports.timerSegmentMs,
        onConsumed: ports.playTimerSegmentSpentSound,
      });
    },
  };
}
