import type { PlayerRecord } from '../../auth/identity-types';
import { publishedLobby } from '../../runtime/lobby-window';
import type { VersusLobby } from '../../versus/lobby/lobby-types';
import { lookFor, pause } from '../pacing';
import type { TourContext } from '../trailer-types';
import { CAPTURE_BOTS, CAPTURE_RULES, CAPTURE_SCORE, CAPTURE_SEED } from './local-challenge';
import { installLocalMatch, type LocalMatch } from './local-match';
import { MATCH_SCRIPT_MS, scheduleMatchScript, TRAILER_VS_CARDS } from './match-script';
import type { VersusStagePorts } from './tour-ports';
import { markStage } from './tour-stage';

const TEN_SECONDS = { everyMs: 50, looks: 200 };

/** The lobby, and twenty seconds of a deathmatch. */
export interface VersusStage {
  openLobby(): boolean;
  play(): Promise<void>;
  /** Gives back all that the stage has put on the window. */
  release(): void;
}

export function createVersusStage(api: VersusStagePorts, context: TourContext): VersusStage {
  const { window, document } = api;
  const player: PlayerRecord = {
    ...(api.user() ?? { sub: 'trailer-player', name: api.selfLabel(), picture: '' }),
  };
  let liveLobby: Partial<VersusLobby> | null | undefined;
  let match: LocalMatch | null = null;
  let launchRequested = false;

  function openLobby(): boolean {
    if (!context.isCurrent()) return false;
    window.QuorravelTrailerPlayer = player;
    liveLobby ??= publishedLobby(window);
    const onStart = () => {
      launchRequested = true;
    };
    return liveLobby?.openVideoCapture?.(player, onStart, CAPTURE_RULES) ?? false;
  }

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

  /** Null when the tour ended on the way. */
  async function playLobby(): Promise<LocalMatch | null> {
    api.showMenu();
    api.stopAttractor();
    if (!openLobby() || !liveLobby) throw new Error('Trailer Versus lobby did not open');
    const lobby = liveLobby;
    markStage(document, 'versus-lobby');
    if (!(await pause(context, 650))) return null;
    for (const { id } of CAPTURE_BOTS) {
      lobby.addVideoCaptureBot?.(id);
      if (!(await pause(context, 850))) return null;
    }
    if (!(await pause(context, 350))) return null;
    document.querySelector<HTMLElement>('[data-action="challenge-send"]')?.click();
    if (!launchRequested) throw new Error('Trailer Versus match did not launch');
    lobby.close?.();
    match = installLocalMatch(api, context, player, lobby);
    return match;
  }

  async function until(isThere: () => boolean, failure: string): Promise<boolean> {
    const found = await lookFor(context, isThere, TEN_SECONDS);
    if (!found && context.isCurrent()) throw new Error(failure);
    return context.isCurrent();
  }

  function startGame({ challenge }: LocalMatch): Promise<boolean> {
    let started = false;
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
    return until(() => started, 'Trailer Death Match did not start');
  }

  async function play(): Promise<void> {
    const local = await playLobby();
    if (!local || !context.isCurrent()) return;
    const { challenge, transport, stream } = local;
    transport.update(challenge);
    const areBotsReady = () => CAPTURE_BOTS.every(({ id }) => transport.active(id));
    if (!(await until(areBotsReady, 'Trailer bots did not become ready'))) return;
    // Only now: the stream asks to watch the bot, which must have its match by then.
    stream.ingest(challenge);
    await api.prepareDeathmatchAssets();
    if (!context.isCurrent() || !(await startGame(local))) return;

    scheduleMatchScript(api, context, (attack) =>
      match?.stream.receiveBotAttack(CAPTURE_BOTS[0]?.id ?? '', attack),
    );
    if (!(await pause(context, MATCH_SCRIPT_MS))) return;
    release();
    api.freezeGameplay();
  }

  return { openLobby, play, release };
}
