/*
 * Turns a press on a lobby control into a call on the part that handles it, guided by the
 * control's data attributes. What isn't a change of mode or view is looked up by action name in a
 * table. Handlers receive the lobby, the uid and the control; their results, promises included,
 * are not awaited here.
 */
import type { FriendAction } from '../../../rules/wire/social';
import type { LobbyContext } from '../lobby-context';
import type { RoomView } from '../lobby-types';
import { isSocialView } from '../player-rules';

const ROOM_VIEWS: readonly RoomView[] = ['guests', 'rules', 'quickMessages'];

type Action = (lobby: LobbyContext, uid: string, control: HTMLElement) => unknown;

const friend =
  (action: FriendAction): Action =>
  ({ players }, uid) =>
    uid && players.friendAction(uid, action);
/**
 * Works only on the signed-in player's own row; the direction is -1 for the previous piece and 1
 * for the next.
 */
const piece =
  (direction: number): Action =>
  (lobby, uid) =>
    uid === lobby.user()?.sub && lobby.challenges.changePiece(direction);

/** By the name that a control carries. */
const ACTIONS: Readonly<Record<string, Action>> = {
  'prepare-retry': ({ shell }) => shell.retryPreparation(),
  'duel-range-close': ({ popover, bridge }) => {
    popover.close(true);
    bridge.confirm();
  },
  back: ({ exit }) => exit.requestLobbyClose(),
  'exit-dismiss': ({ exit }) => exit.close(),
  'exit-confirm': ({ exit }) => exit.confirm(),

  retry: ({ list }) => list.search(),
  more: ({ list }) => list.page(),
  connect: ({ session }, _, control) => session.connect(control),
  email: ({ email }) => email.open(),
  cancel: ({ email }) => email.close(),

  'challenge-send': ({ room }) => room.sendInvitation(),
  'piece-previous': piece(-1),
  'piece-next': piece(1),
  'challenge-cancel': ({ ruleSync, challenges }) => {
    ruleSync.discard();
    return challenges.cancel();
  },
  'challenge-start': ({ ruleSync, challenges, rules }) => {
    ruleSync.discard();
    return challenges.start(rules.contentRules());
  },
  'challenge-remove': ({ challenges }, uid) => challenges.remove(uid),
  'match-add': ({ room }, uid) => room.add(uid),
  'match-remove': ({ room }, uid) => room.remove(uid),

  request: friend('request'),
  accept: friend('accept'),
  decline: friend('decline'),
  'cancel-request': friend('cancel'),
  remove: friend('remove'),
};

/**
 * Replaces the main table while capturePlayer is set, so an action missing here, such as
 * challenge-cancel, does nothing then.
 */
const CAPTURE_ACTIONS: Readonly<Record<string, Action>> = {
  'challenge-send': ({ capture }) => capture.start(),
  'challenge-start': ({ capture }) => capture.start(),
  'match-add': ({ capture }, uid) => capture.addBot(uid),
};

/**
 * The order of the checks matters: an email mode or a social view still works during a capture,
 * while room views and rule controls don't. The main table is asked last, only when rules.press
 * reports that it didn't take the control.
 */
export function pressControl(lobby: LobbyContext, control: HTMLElement): void {
  const { action = '', uid = '', emailMode, view, navDisabled } = control.dataset;
  // Matching against the list turns an unknown name into undefined, so the press falls through to
  // the later checks.
  const roomView = ROOM_VIEWS.find((name) => name === control.dataset.roomView);
  if (navDisabled === 'true' || control.matches(':disabled')) return;

  if (emailMode) lobby.email.setEmailMode(emailMode);
  else if (isSocialView(view)) lobby.list.showView(view);
  else if (lobby.state.capturePlayer) CAPTURE_ACTIONS[action]?.(lobby, uid, control);
  else if (roomView) {
    lobby.state.roomView = roomView;
    lobby.render();
    lobby.bridge.navigate();
  } else if (!lobby.rules.press(control)) ACTIONS[action]?.(lobby, uid, control);
}
