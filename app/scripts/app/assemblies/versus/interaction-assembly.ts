/*
 * Builds the rival's view, the quick messages and the combat, and flattens them into one object of
 * named members. The view and the combat need each other, so the view is built first and reaches
 * the combat through getters, while the combat receives finished members of the view and the
 * messages. The order of the three therefore matters, and so does the moment at which the view
 * reads its ports.
 */
import * as tuning from '../../../rules/versus/attack-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import { pickMembers } from '../../../runtime/pick-members';
import { createVersusBoardViewComposition } from '../../../versus/rival/board-view-composition';
import {
  attackTuningPortNames,
  combatPortNames,
  rivalViewPortNames,
  type VersusInteractionAssembly,
  type VersusInteractionAssemblyPorts,
} from '../../ports/versus-interaction';
import {
  type CombatRuntimeComposition,
  createCombatRuntimeComposition,
} from './combat/combat-runtime-composition';
import { wireQuickMessages } from './quick-messages';

/**
 * What a match does on the player's own screen: the view of the rival, the quick messages and the combat. Every
 * game builds it, since survival and the boss attack through the same combat.
 */
export function createVersusInteractionAssembly(
  api: VersusInteractionAssemblyPorts,
): VersusInteractionAssembly {
  const rivalView = createVersusBoardViewComposition(
    extendPorts(api, {
      // Getters, because `combat` is a `const` declared further down: reading it before that line
      // has run throws. The view may use these ports once the assembly is built, not while it is
      // being built.
      get _opponentAttackNotices() {
        return combat._opponentAttackNotices;
      },
      get _versusAttackState() {
        return combat._versusAttackState;
      },
      get _versusInvasionState() {
        return combat._versusInvasionState;
      },
      get _versusInventoryTransferEffects() {
        return combat._versusInventoryTransferEffects;
      },
      get _versusParasiteSession() {
        return combat._versusParasiteSession;
      },
      // Deferred for the same reason, as `messages` doesn't exist yet either.
      _restoreVersusQuickMessageBubbles: () => messages.bubbles.restore(),
    }),
  );

  const messages = wireQuickMessages(api);
  const { input: wheel, bubbles } = messages;

  // Comes last because its ports are read on the spot. The written type spares the compiler from
  // inferring `combat` through `rivalView`, whose own ports mention `combat`.
  const combat: CombatRuntimeComposition = createCombatRuntimeComposition(
    extendPorts(api, {
      _clearVersusOpponentAttackNotices: rivalView._clearVersusOpponentAttackNotices,
      _versusLocalBoardActivity: rivalView._versusLocalBoardActivity,
      _opponentAvatarBubbleQueue: messages.bubbleQueue,
      _versusPlayerDisplayName: messages.playerDisplayName,
      _versusQuickMessageAnchor: bubbles.anchor,
    }),
  );

  // If a name stood in two of these lists, the later spread would win without a word.
  return {
    ...pickMembers(tuning, attackTuningPortNames),
    ...pickMembers(rivalView, rivalViewPortNames),
    ...pickMembers(combat, combatPortNames),
    _versusQuickMessageInput: wheel,
    _closeVersusQuickMessageWheel: wheel.close,
    _handleVersusQuickMessageKeyDown: wheel.handleKeyDown,
    _handleVersusQuickMessageKeyUp: wheel.handleKeyUp,
    _handleGamepadVersusQuickMessages: wheel.handleGamepad,
    _handleGamepadVersusOpponentItems: (pad) => rivalView._versusOpponentUiSession.handleGamepadItems(pad),
    _showVersusQuickMessageBubble: bubbles.show,
    _clearVersusQuickMessagesUI: messages.clear,
    _versusQuickMessageAnchor: bubbles.anchor,
    _versusPlayerDisplayName: messages.playerDisplayName,
  };
}
