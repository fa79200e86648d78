import { createVersusHallucinationSession } from '../../versus/attacks/hallucinations';
import { createVersusCardAttackSender } from '../../versus/attacks/sending/card-attack-sender';
import { createSimpleVersusCardAttacks } from '../../versus/attacks/sending/simple-attacks';
import type { VersusCardAttackParts } from '../../versus/card-attack-types';
import { createVersusWorldShiftRuntime } from '../../versus/exchanges/world-shift/world-shift-runtime';

/** The cards stand below the matches, so they are handed what acts between players. */
export const CARD_ATTACK_PARTS: VersusCardAttackParts = {
  createVersusCardAttackSender,
  createSimpleVersusCardAttacks,
  createVersusWorldShiftRuntime,
  createVersusHallucinationSession,
};
