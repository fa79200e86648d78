/** The one piece of screen through which challenges talk to the player, wherever the player is. */
import '../../../../styles/versus/challenge-notice.css';
import type { Challenge, ChallengeGameMode } from '../../../rules/wire/challenge';
import { node } from '../../../runtime/node';
import { createControlPress } from '../../control-press';
import { versusControlsGuidePending } from '../../match/controls-guide';
import type { ChallengeMutations } from '../challenge-mutations';
import { awaitsReply, statusOf, waitsInRoom } from '../challenge-rules';
import type { ChallengeContext } from '../challenge-state';
import type { ChallengeTextKey } from '../challenge-text';
import type { VersusChallenges } from '../challenge-types';
import { createFriendPrompt } from './friend-prompt';
import { createInvitationViews } from './invitation-views';
import { createLaunchView } from './launch-view';
import { createNoticeMessage, type NoticeMessage } from './message';
import { createNoticeFocus } from './notice-focus';
import { createNoticeInput } from './notice-input';
import { createNoticeParts, isFriendView, type NoticeView } from './notice-parts';
import { createReplyCountdown } from './reply-countdown';
import { buildRoomView } from './room-view';

/**
 * Milliseconds between two runs of followGame, so the notice looks at the game four times a
 * second.
 */
const FOLLOW_MS = 250;
/**
 * In these views the notice is a modal dialog with the backdrop behind it; in the others it is a
 * small card beside the game. render opens and closes the room by this list alone.
 */
const ROOM_VIEWS: readonly NoticeView[] = ['launching', 'preparing', 'selecting', 'room'];

/**
 * A view that is missing here gets its label elsewhere: label() words the message and friend views
 * itself and falls back to the invitation titles for the rest.
 */
const LABELS: Partial<Record<NoticeView, ChallengeTextKey>> = {
  launching: 'startingTitle',
  preparing: 'preparingWorld',
  selecting: 'selectingTitle',
  room: 'roomTitle',
  outgoing: 'inviteSent',
  'friend-mode': 'chooseInviteMode',
};

export interface ChallengeNoticePorts extends Pick<ChallengeMutations, 'mutate' | 'changePiece'> {
  /** The world picker or a running match has the keyboard. */
  keysAreTaken(): boolean;
}

export interface ChallengeNotice extends Pick<VersusChallenges, 'friendOnline' | 'handleGamepad'> {
  render(): void;
  /** Whose wording the texts take; null when the notice belongs to neither mode. */
  mode(): ChallengeGameMode | null;
  current(): Challenge | null;
  roomOpen(): boolean;
  focused(): boolean;
  /** Brings an invitation forward, unless the player is busy with the notice or a newer one shows. */
  offer(invitation: Challenge): void;
  openRoom(challenge: Challenge): void;
  closeRoom(): void;
  /** Says how a match ended that has no result. Whatever asks for an answer comes first. */
  tell: NoticeMessage['show'];
  forgetCountdown(challengeId: string): void;
  forgetCurrent(): void;
  /** Forgets all that belongs to the account. */
  reset(): void;
  release(): void;
}

/**
 * What the last render chose to show. The challenge is null for the message and friend views, and
 * onClick relies on that to tell an answer to a challenge from an answer about a friend.
 */
interface Scene {
  view: NoticeView;
  challenge: Challenge | null;
}

/**
 * Everything on screen comes from render: it asks chooseScene for the scene, brings the room,
 * timers and marks into line with it, and redraws the content if it may. The handlers below change
 * state or send an action and leave the picture to a later render. The helpers get functions
 * rather than values, because scene, hovered and roomOpen change after they are built.
 */
export function createChallengeNotice(
  context: ChallengeContext,
  ports: ChallengeNoticePorts,
): ChallengeNotice {
  const { bridge, t } = context;
  const { environment } = bridge;
  const { document, window } = environment;
  // One signal serves all the listeners added here. Once aborted, it also turns render into a
  // no-op, so an answer that arrives after release draws nothing.
  const listeners = new window.AbortController();

  const backdrop = node(document, 'div');
  backdrop.id = 'versus-challenge-backdrop';
  backdrop.hidden = true;
  backdrop.setAttribute('aria-hidden', 'true');
  const notice = node(document, 'aside');
  notice.id = 'versus-challenge-notice';
  notice.hidden = true;
  notice.setAttribute('role', 'region');
  document.body.append(backdrop, notice);

  let scene: Scene = { view: 'none', challenge: null };
  let mode: ChallengeGameMode | null = null;
  let roomOpen = false;
  let currentId: string | null = null;
  // Position of the current challenge among the notices. It outlives the challenge, so that
  // chooseScene can show the one that has moved into its place.
  let pageIndex = 0;
  let hovered = false;
  /** The challenge that the player last decided on here. */
  let decidedId: string | null = null;
  let drawnSubject = '';
  /** The button that Tab has reached is greyed out while its answer is on its way, and can't have the focus. */
  let awaitsButton = false;

  const view = () => scene.view;
  const showsFriend = () => isFriendView(scene.view);
  const hasFocus = () => notice.querySelector('button:focus') !== null;
  // Looks the id up in the account's records each time, so an id whose record has gone yields null
  // instead of an old copy.
  const current = () => (currentId && context.account().records.get(currentId)) || null;

  const parts = createNoticeParts(context);
  const cards = createInvitationViews(context, parts);
  const launchView = createLaunchView(context, parts, notice);
  const focus = createNoticeFocus(context, { notice, view, roomOpen: () => roomOpen });
  const friend = createFriendPrompt(context, { focus, render, shown: showsFriend, hovered: () => hovered });
  const message = createNoticeMessage(context, render);
  const press = createControlPress(environment, listeners.signal, render);
  const input = createNoticeInput({ notice, view, focus, friend, isPressUsed: bridge.isPressUsed });
  // The countdown declines through the same port as the button, but with silent set and without
  // noting decidedId.
  const replyCountdown = createReplyCountdown({
    environment,
    render,
    replying: (id) => context.account().lanes.has(id),
    decline: (id) => ports.mutate(id, { action: 'decline' }, { silent: true }),
  });

  function setRoom(open: boolean): void {
    // Set before the early return, because render hides the backdrop behind the controls guide
    // while the room stays open. The next call with the same value has to bring it back.
    backdrop.hidden = !open;
    if (open === roomOpen) return;
    roomOpen = open;
    // Whoever sits down for the next match has moved on.
    if (open) message.reset();
    notice.setAttribute('role', open ? 'dialog' : 'region');
    if (open) notice.setAttribute('aria-modal', 'true');
    else notice.removeAttribute('aria-modal');
    // Called on a real change and not on each render, and after roomOpen is set, so a callback
    // that asks roomOpen() gets the new answer.
    bridge.onRoomActive(open, current());
  }

  // Leaves the scene as it is. If chooseScene still finds a room at the next render, the room
  // opens again.
  function closeRoom(): void {
    setRoom(false);
    focus.giveUp(true);
  }

  // The order of the checks is the order of importance: a starting match, a room to wait in, an
  // invitation received, one sent, a word to the player, and last the friend who is online. A
  // lower one keeps its state and shows when those above it are gone.
  function chooseScene(notices: Challenge[]): Scene {
    const starting = context.starting();
    if (starting) return { view: starting.stage, challenge: starting.challenge };
    const room = notices.find((challenge) => waitsInRoom(challenge, context.account().playerId));
    if (room) return { view: 'room', challenge: room };
    // Stays with the challenge on screen while it is in the list. If it has gone, the index is cut
    // to the list: with pageIndex 2 and two notices left, min(2, 1) shows the last one. An empty
    // list gives index -1, hence undefined, and the search goes on below.
    const invitation =
      notices.find(({ id }) => id === currentId) ?? notices[Math.min(pageIndex, notices.length - 1)];
    if (invitation) return { view: 'invitation', challenge: invitation };
    const hosted = context.hosted();
    // Once nobody is pending any more, the card for the sent invitation gives way to whatever
    // comes next.
    if (hosted?.preflight && hosted.participants.some(({ status }) => status === 'pending')) {
      return { view: 'outgoing', challenge: hosted };
    }
    if (message.words()) return { view: 'message', challenge: null };
    const offer = friend.held();
    if (!offer) return { view: 'none', challenge: null };
    return { view: offer.step === 'mode' ? 'friend-mode' : 'friend', challenge: null };
  }

  /** What a press on the notice is about. */
  const subject = () => [scene.view, scene.challenge?.id, friend.held()?.friend.id].join();

  function label(): string {
    if (scene.view === 'message') return message.words()?.title ?? '';
    if (scene.view === 'friend') return `${friend.held()?.friend.name} ${t('onlineNow')}`;
    return t(LABELS[scene.view] ?? (scene.challenge?.preflight ? 'playInviteTitle' : 'title'));
  }

  // A mark without a value is deleted, not left alone, or the data attributes would still tell of
  // the previous scene.
  function markScene(): void {
    const marks = { view: scene.view, gameMode: mode, challengeId: scene.challenge?.id };
    for (const [name, value] of Object.entries(marks)) {
      if (value) notice.dataset[name] = value;
      else delete notice.dataset[name];
    }
    notice.classList.toggle('is-room', ROOM_VIEWS.includes(scene.view));
    notice.setAttribute('aria-label', label());
  }

  function buildView(pageCount: number): HTMLElement[] {
    const { view, challenge } = scene;
    const offer = friend.held();
    const words = message.words();
    if (view === 'message' && words) return cards.message(words);
    if (!challenge) {
      if (!offer) return [];
      return view === 'friend' ? cards.friend(offer.friend) : cards.modeChoice(offer.friend, offer.preparing);
    }
    if (view === 'launching') return launchView.countdown(challenge);
    if (view === 'preparing') return launchView.preparation(challenge);
    if (view === 'outgoing') return cards.outgoing(challenge);
    if (view === 'invitation') return cards.received(challenge, { index: pageIndex, count: pageCount });
    // Two views arrive here, 'room' and 'selecting'; the last argument tells them apart.
    return buildRoomView(context, parts, challenge, view === 'selecting');
  }

  function draw(pageCount: number): void {
    launchView.clear();
    const nodes = buildView(pageCount);
    const { error } = context.account();
    // An error is shown to a player who is dealing with the notice: it has the focus, it shows a
    // friend, or the challenge in view is the one last decided on. An invitation that merely turns
    // up doesn't carry the error of another action.
    if (error && (focus.held() || showsFriend() || (decidedId && decidedId === scene.challenge?.id))) {
      const line = parts.text('challenge-error', error);
      line.setAttribute('role', 'alert');
      nodes.push(line);
    }
    // Must come before replaceChildren, while the old nodes are still inside the notice to be
    // compared with the new ones.
    context.pieces.reconcile(notice, nodes);
    notice.replaceChildren(...nodes);
    focus.refreshHint();
  }

  // Safe to call at any time and often. The state around the content is updated on every call,
  // while the content itself may be left alone by the early returns further down.
  function render(): void {
    if (listeners.signal.aborted) return;
    // Whoever is in a match invites nobody, and after it the news is old.
    if (bridge.inMatch()) friend.reset();
    const notices = context.notices();
    scene = chooseScene(notices);
    const { view, challenge } = scene;
    // The friend cards belong to neither mode. Otherwise the challenge's own mode goes before the
    // one that the bridge reports.
    mode = showsFriend() ? null : (challenge?.gameMode ?? bridge.mode() ?? null);
    // A sent invitation doesn't count as the current one, so current() answers null while it
    // shows.
    currentId = view === 'outgoing' ? null : (challenge?.id ?? null);
    // findIndex gives -1 for an id that isn't in the list; the index then starts again at 0.
    pageIndex = Math.max(
      0,
      notices.findIndex(({ id }) => id === currentId),
    );

    // While the guide to the controls is still pending, notice and backdrop stay hidden although
    // the room counts as open.
    const behindGuide = view === 'preparing' && versusControlsGuidePending(challenge);
    const inRoom = ROOM_VIEWS.includes(view);
    // Has to be read before setRoom, which overwrites roomOpen.
    const leftRoom = roomOpen && !inRoom;
    notice.hidden = view === 'none' || behindGuide;
    // A hidden notice can't be under the pointer. If hovered stayed true, the friend's timer would
    // stand still the next time the card shows.
    if (notice.hidden) hovered = false;
    markScene();
    replyCountdown.run(view === 'invitation' ? currentId : null);
    friend.syncTimer();
    setRoom(inRoom);
    // After setRoom, since that has just uncovered the backdrop.
    if (behindGuide) backdrop.hidden = true;
    if (notice.hidden || leftRoom) focus.giveUp(true);

    // When the countdown could be updated in place, the nodes on screen are kept and nothing is
    // rebuilt.
    if (view === 'launching' && challenge && launchView.updateCountdown(challenge)) return;
    const isSameSubject = subject() === drawnSubject;
    // Redrawing replaces the buttons, and a button replaced between press and release gets no
    // click. While a press is held, the same subject therefore keeps its nodes; a new subject is
    // drawn regardless.
    if (isSameSubject && press.holdsDrawing()) return;
    drawnSubject = subject();
    // Both questions about the focus must be asked before draw, which removes the focused button
    // from the document. The focus then falls back to the body; if it is anywhere else, the player
    // has moved on and it isn't fetched back.
    const isAwaited = awaitsButton && document.activeElement === document.body;
    const isReached = isSameSubject && (hasFocus() || isAwaited);
    draw(notices.length);
    if (scene.view === 'room') focus.take();
    else if (focus.held() || isReached) focus.reselect();
    // Example: the player tabs to "Accept" and presses it. The redrawn button is disabled and
    // can't be focused, so this becomes true, and the first later draw of the same subject with an
    // enabled button restores the focus.
    awaitsButton = isReached && !hasFocus();
  }

  function turnPage(step: number): void {
    // Read before render replaces the buttons. The new page is another subject, so render itself
    // wouldn't restore a focus that was reached by Tab.
    const isReached = hasFocus();
    const notices = context.notices();
    // Wraps at both ends: of three notices, going back from 0 gives at(-1), the last, and going on
    // from 2 gives 3 % 3 = 0, the first. An empty list yields null.
    currentId = notices.at((pageIndex + step) % notices.length)?.id ?? null;
    render();
    // Without it, the next Enter would accept.
    if (isReached) focus.reselect();
  }

  function decide(action: string | undefined, challenge: Challenge): void {
    const { id } = challenge;
    // Noted before the request goes out, so that draw can tie an error to this challenge.
    decidedId = id;
    if (action === 'accept' || action === 'decline' || action === 'leave') void ports.mutate(id, { action });
    else if (action === 'cancel-preflight') void ports.mutate(id, { action: 'cancel' });
    else if (action === 'piece-previous') void ports.changePiece(-1, challenge);
    else if (action === 'piece-next') void ports.changePiece(1, challenge);
    else if (action === 'previous') turnPage(-1);
    else if (action === 'next') turnPage(1);
    else if (action === 'ready-toggle') {
      // One button serves both directions; the player's status in the challenge decides which
      // action is sent.
      const ready = statusOf(challenge, context.account().playerId) === 'ready';
      void ports.mutate(id, { action: ready ? 'unready' : 'ready' });
    }
  }

  function answerFriend(action: string | undefined): void {
    // Any press on the card counts as turning to it, which stops its timer even if the button does
    // nothing here.
    friend.touch();
    if (action === 'invite-online') friend.invite();
    else if (action === 'invite-online-versus') void friend.chooseMode('versus');
    else if (action === 'invite-online-coop') void friend.chooseMode('coop');
    else if (action === 'dismiss-online') friend.dismiss();
  }

  // The press may land on an icon or text inside the button, so the search goes upwards.
  const buttonOf = ({ target }: Event) => (target as Element | null)?.closest('button');

  function onClick(event: Event): void {
    // Keeps the click from turnAway on the window, which would otherwise give the focus up.
    event.stopPropagation();
    const button = buttonOf(event);
    // Ends the hold on drawing before the action runs, so a render that the action causes isn't
    // skipped.
    press.end();
    if (!button || button.disabled) return;
    if (scene.challenge) decide(button.dataset.action, scene.challenge);
    else answerFriend(button.dataset.action);
  }

  /** The small cards never take the input away from what the player is doing. */
  function engage(): void {
    friend.touch();
    if (roomOpen && !focus.held()) focus.take();
  }

  function onPointerDown(event: Event): void {
    event.stopPropagation();
    if (buttonOf(event)) press.begin();
    engage();
  }

  /** Nor the focus, from a text that is being written. */
  function keepFocus(event: Event): void {
    // Cancelling the mousedown stops the browser from moving the focus; the click still arrives.
    // An open room lets it move.
    if (!roomOpen) event.preventDefault();
  }

  function onFocusIn(event: Event): void {
    const button = buttonOf(event);
    if (!button) return;
    focus.select(button);
    engage();
  }

  /** Clicks on the notice never come here. Whoever clicks elsewhere turns back to the game that it holds. */
  function turnAway(): void {
    // A room can't be left by a click beside it, and the choice of mode stays while its lobby is
    // being opened.
    if (roomOpen || !focus.held() || friend.held()?.preparing) return;
    if (scene.view === 'friend-mode') friend.back();
    // Last, because back() renders, and render reselects a button as long as the focus is held.
    focus.giveUp();
  }

  function hover(over: boolean): void {
    hovered = over;
    friend.syncTimer();
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (!ports.keysAreTaken()) input.handleKey(event);
  }

  // Draws nothing. At the next render the first notice takes the place, unless something more
  // important shows.
  function forgetCurrent(): void {
    currentId = null;
    pageIndex = 0;
  }

  function reset(): void {
    forgetCurrent();
    friend.reset();
    message.reset();
    replyCountdown.reset();
    launchView.clear();
  }

  /** A match goes on without asking, and what a game does with a button changes with every piece. */
  function followGame(): void {
    if (bridge.gameplayActive()) focus.giveUp();
    focus.refreshHint();
  }

  const ticker = environment.startInterval(followGame, FOLLOW_MS);
  const { signal } = listeners;
  notice.addEventListener('click', onClick, { signal });
  notice.addEventListener('pointerdown', onPointerDown, { signal });
  notice.addEventListener('mousedown', keepFocus, { signal });
  notice.addEventListener('focusin', onFocusIn, { signal });
  notice.addEventListener('pointerenter', () => hover(true), { signal });
  notice.addEventListener('pointerleave', () => hover(false), { signal });
  notice.addEventListener('pointercancel', () => hover(false), { signal });
  // Caught on the way down, so the notice sees a key before listeners on the elements below the
  // window do.
  window.addEventListener('keydown', onKeyDown, { signal, capture: true });
  window.addEventListener('click', turnAway, { signal });
  // The friend's timer stands while the page is hidden; render is what stops and restarts it.
  document.addEventListener('visibilitychange', render, { signal });

  return {
    render,
    current,
    closeRoom,
    forgetCurrent,
    reset,
    mode: () => mode,
    roomOpen: () => roomOpen,
    focused: focus.held,
    friendOnline: friend.offer,
    forgetCountdown: replyCountdown.forget,
    tell: message.show,
    handleGamepad: input.handleGamepad,
    offer(invitation) {
      const shown = current();
      // With a shown invitation from time 200 that still awaits a reply, one from 150 or 200 stays
      // behind it and one from 250 replaces it.
      const keepsItsPlace =
        shown && awaitsReply(shown, context.account().playerId) && shown.createdAt >= invitation.createdAt;
      if (focus.held() || keepsItsPlace) return;
      // Only chooses the invitation; it appears with the next render.
      currentId = invitation.id;
      focus.prefer('accept');
    },
    openRoom({ id }) {
      // Set before setRoom, which hands current() to the bridge.
      currentId = id;
      setRoom(true);
      focus.giveUp(true);
    },
    release() {
      // Aborted first, so that nothing set off by the reset below can draw again.
      listeners.abort();
      environment.cancelInterval(ticker);
      reset();
      notice.remove();
      backdrop.remove();
    },
  };
}
