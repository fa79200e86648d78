/*
 * Stages the versus part on the page's real lobby and game. It opens the lobby for capture, adds
 * the bots and presses start, then swaps in a local match, starts the game and lets the script
 * run. The live lobby, the match and the launch flag are shared by these steps. release() undoes
 * the swap; play() calls it after a full run, and the showcase's cancel() calls it for a run that
 * was broken off.
 */
import type { PlayerRecord } from '../../auth/identity-types';
import type { PublishedLobby } from '../../runtime/lobby-window';
import { publishedLobby } from '../../runtime/lobby-window';
import { insistOn, pause } from '../pacing';
import type { TourContext } from '../trailer-types';
import { CAPTURE_BOTS, CAPTURE_RULES, CAPTURE_SCORE, CAPTURE_SEED } from './local-challenge';
import { installLocalMatch, type LocalMatch } from './local-match';
import { MATCH_SCRIPT_MS, scheduleMatchScript, TRAILER_VS_CARDS } from './match-script';
import type { VersusStagePorts } from './tour-ports';
import { markStage } from './tour-stage';

/** The lobby, and twenty seconds of a deathmatch. */
export interface VersusStage {
  openLobby(): boolean;
  play(): Promise<void>;
  /** Gives back all that the stage has put on the window. */
  release(): void;
}

export function createVersusStage(api: VersusStagePorts, context: TourContext): VersusStage {
  const { window, document } = api;
  // A copy of the signed-in user, or a made-up player when there is none.
  const player: PlayerRecord = {
    ...(api.user() ?? { sub: 'trailer-player', name: api.selfLabel(), picture: '' }),
  };
  // Undefined before the first opening and null after release(); either way the next opening looks
  // on the window again.
  let liveLobby: PublishedLobby | null | undefined;
  let match: LocalMatch | null = null;
  let launchRequested = false;

  function openLobby(): boolean {
    if (!context.isCurrent()) return false;
    const lobby = liveLobby ?? publishedLobby(window);
    // Until the code of online play has arrived, the window holds only the lobby's place.
    if (!lobby?.openVideoCapture) return false;
    // Kept from the first find on, because the window will later hold the local match's lobby, and
    // release() needs the real one.
    liveLobby = lobby;
    window.QuorravelTrailerPlayer = player;
    // The lobby's start launches nothing by itself here; it raises a flag that pressStart()
    // reports.
    const onStart = () => {
      launchRequested = true;
    };
    return lobby.openVideoCapture(player, onStart, CAPTURE_RULES);
  }

  // Transport and stream stop before the live lobby returns to the window. A second call finds
  // both variables null and has nothing left to undo.
  function release(): void {
    match?.transport.close();
    match?.stream.reset();
    match = null;
    if (liveLobby) {
      window.QuorravelVersusLobby = liveLobby;
      window.QuorravelActiveChallenge = null;
      liveLobby.endVideoCapture?.();
      liveLobby = null;
    }
    delete window.QuorravelTrailerPlayer;
  }

  // Clicks on each call, if the button is there, and tells whether the lobby has asked for a start
  // by now.
  function pressStart(): boolean {
    document.querySelector<HTMLElement>('[data-action="challenge-send"]')?.click();
    return launchRequested;
  }

  /** Null when the tour ended on the way. */
  async function playLobby(): Promise<LocalMatch | null> {
    api.showMenu();
    api.stopAttractor();
    // The lobby is checked as well, since release() may have cleared it during the wait.
    if (!(await insistOn(context, openLobby, 'Trailer Versus lobby did not open')) || !liveLobby) return null;
    const lobby = liveLobby;
    markStage(document, 'versus-lobby');
    if (!(await pause(context, 650))) return null;
    for (const { id } of CAPTURE_BOTS) {
      lobby.addVideoCaptureBot?.(id);
      if (!(await pause(context, 850))) return null;
    }
    if (!(await pause(context, 350))) return null;
    if (!(await insistOn(context, pressStart, 'Trailer Versus match did not launch'))) return null;
    // Stored at once, so that release() can close the match wherever the tour breaks off after
    // this.
    match = installLocalMatch(api, context, player, lobby);
    return match;
  }

  function startGame({ challenge }: LocalMatch): Promise<boolean> {
    let started = false;
    // Only now: a lobby that closes empties its lists, and leaves the menu in the picture while the bot boots.
    liveLobby?.close?.();
    api.hideMenu();
    api.startGame(1, {
      versus: true,
      versusChallengeId: challenge.id,
      versusRoster: challenge.roster,
      versusRules: CAPTURE_RULES,
      versusSeed: CAPTURE_SEED,
      versusRound: 1,
      versusScore: CAPTURE_SCORE,
      skipIntro: true,
      skipInitialSpawn: true,
      // A start that arrives after the tour has ended touches nothing. The mark comes last, when
      // the board, the cards and the opponents are in place.
      onStarted() {
        if (!context.isCurrent()) return;
        api.beginBot();
        api.prepareVersusBoard();
        api.prepareDeathmatch();
        for (const id of TRAILER_VS_CARDS) api.storeCard(id);
        api.renderOpponents(challenge);
        markStage(document, 'versus-gameplay');
        started = true;
      },
    });
    return insistOn(context, () => started, 'Trailer Death Match did not start');
  }

  async function play(): Promise<void> {
    const local = await playLobby();
    if (!local || !context.isCurrent()) return;
    const { challenge, transport, stream } = local;
    // Sets the bots booting; `active` is asked for each of them before the stream hears of the
    // challenge.
    transport.update(challenge);
    const areBotsReady = () => CAPTURE_BOTS.every(({ id }) => transport.active(id));
    if (!(await insistOn(context, areBotsReady, 'Trailer bots did not become ready'))) return;
    // Only now: the stream asks to watch the bot, which must have its match by then.
    stream.ingest(challenge);
    // Awaited before the game starts, so loading takes no time out of the script.
    await api.prepareDeathmatchAssets();
    if (!context.isCurrent() || !(await startGame(local))) return;

    // `match` is read when an attack arrives, so after release() a late one goes nowhere.
    scheduleMatchScript(api, context, (attack) =>
      match?.stream.receiveBotAttack(CAPTURE_BOTS[0]?.id ?? '', attack),
    );
    // When the pause is cut short, the clean-up is left to whoever cancelled the tour.
    if (!(await pause(context, MATCH_SCRIPT_MS))) return;
    release();
    api.freezeGameplay();
  }

  return { openLobby, play, release };
}
