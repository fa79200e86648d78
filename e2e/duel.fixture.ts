import type { Challenge } from '../app/scripts/rules/wire/challenge';
import type { Step } from '../server/matches/rules/transition';
import { layBoard, type Player, pass, startMatch } from './attack-wire.fixture';

// Runs in the page: the two unseen games of the attacks' bench follow the snapshots of a service that the test plays.

let players: Player[] = [];
let reports: [playerId: string, step: Step][] = [];
let challenge: Challenge;

async function seat(): Promise<void> {
  players = await startMatch('duel');
  for (const { id, game, stream } of players) {
    const report = async (step: Step) => reports.push([id, step]) > 0;
    const round = () => challenge.match!.world.round;
    const worlds = {
      reportFinish: (level: number) => report({ action: 'level_finish', round: round(), level }),
      reportLevel: (level: number, score: number) =>
        report({ action: 'level_complete', round: round(), level, score }),
    };
    const match = { canPlay: () => true, visible: () => false };
    Object.assign(game.window, {
      QuorravelVersusLobby: { stream, challenges: { serverNow: Date.now, worlds, match } },
    });
  }
}

const sheetOf = ({ game }: Player) => ({
  playing: game._runMode.running && game._gameBoard.current !== null,
  level: game._runProgress.level,
  score: game._runProgress.score,
  minutes: Number(game._runProgress.activeLevelConfig.timeMs) / 60_000,
  piece: game._gameBoard.current?.type,
  missions: game._missionState.currentMissions.map(({ kind, completed, count }) => ({
    kind,
    completed,
    count,
  })),
});

/** Both hear the snapshot, and a second passes. */
async function follow(snapshot: Challenge) {
  challenge = snapshot;
  for (const { game, stream } of players) {
    game.window.QuorravelActiveChallenge = challenge;
    stream.ingest(challenge);
    game._syncVersusLevelAdvance(challenge);
    // A round is launched once, however often this is asked, and never before its countdown has ended.
    if (Date.now() >= (challenge.launchAt ?? Infinity)) void game._versusWorldLaunch.launch(challenge);
  }
  await pass(1000);
  const made = reports;
  reports = [];
  return { now: Date.now(), reports: made, sheets: players.map(sheetOf) };
}

/** Drops the piece beside its like; what lay on that then falls beside its own. */
function playCombo(seatIndex: number): void {
  const player = players[seatIndex];
  const { type } = player.game._gameBoard.current!;
  const [other, ...rest] = [14, 15, 16, 17, 18].filter((spare) => spare !== type);
  const floor = [undefined, type, other, ...rest];
  layBoard(player, [floor.map((_, col) => (col === 1 ? other : undefined)), floor]);
  player.game.hardDrop();
}

const duelBench = { seat, follow, playCombo };
export type DuelBench = typeof duelBench;

Object.assign(window, { duelBench });
