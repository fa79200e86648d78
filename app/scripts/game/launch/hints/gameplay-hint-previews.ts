/** The moving pictures of the open hints. Each hint gets a fresh one, so none can stop another's. */
export interface GameplayHintPreviews<Preview> {
  mission(): Preview;
  xp(): Preview;
  stopMission(): void;
  stopXP(): void;
  release(): void;
}

export function createGameplayHintPreviews<Preview extends { stop(): void }>(
  createPreview: () => Preview,
): GameplayHintPreviews<Preview> {
  function createSlot() {
    let held: Preview | null = null;
    return {
      get(): Preview {
        held ??= createPreview();
        return held;
      },
      stop() {
        const stopped = held;
        held = null;
        stopped?.stop();
      },
    };
  }
  const mission = createSlot();
  const xp = createSlot();

  return Object.freeze({
    mission: mission.get,
    xp: xp.get,
    stopMission: mission.stop,
    stopXP: xp.stop,
    release() {
      mission.stop();
      xp.stop();
    },
  });
}
