/*
 * Runs the pause session against one plain game object that serves both as its mode and as the
 * thing asserted on, so showPause changes what the session reads next.
 */
import { expect, it } from 'vitest';
import { createChallengePauseSession } from './challenge-pause-session';

it.each([
  ['resumes the game that it paused', {}, [true, false]],
  ['leaves the pause of the player alone', { paused: true }, [true, true]],
  ['leaves a game that waits for a match paused', { starting: true }, [true, true]],
  ['never pauses a match', { versus: true }, [false, false]],
  ['never pauses two who play together', { coop: true }, [false, false]],
  ['never pauses the demo', { demo: true }, [false, false]],
])('%s', (_, facts, expected) => {
  const game = { paused: false, starting: false, versus: false, coop: false, demo: false, ...facts };
  const session = createChallengePauseSession({
    mode: game,
    isRunning: () => true,
    showPause() {
      game.paused = true;
    },
    hidePause() {
      game.paused = false;
    },
    interruptedGameStarting: () => game.starting,
  });
  // The notice gains and loses focus while the room is open, so the pause has to outlast it. In
  // the first case paused reads true in the room and false once it closes.
  session.setRoomActive(true);
  session.setNoticeFocused(true);
  session.setNoticeFocused(false);
  const inRoom = game.paused;
  session.setRoomActive(false);
  expect([inRoom, game.paused]).toEqual(expected);
});
