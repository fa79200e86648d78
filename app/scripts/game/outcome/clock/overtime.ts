const MAX_SPEED = 100;
const FIRST_FLOOR_MIN = 50;
const FIRST_FLOOR_RISE = 20;
/** With this much time there is no need for more of it. */
const TIME_CARDS_LIMIT_MS = 300_000;

export interface OvertimeContext {
  versus?: boolean;
  coop?: boolean;
  /** What a match is about: "campaign" plays the campaign's levels. */
  missionsMode?: string;
  practice?: boolean;
  survival?: boolean;
  demo?: boolean;
  editorPlay?: boolean;
  editorCampaign?: boolean;
  community?: boolean;
  trailerCapture?: boolean;
  videoRecording?: boolean;
}

/** Overtime belongs to the official campaign, however it is played. */
export function isCampaignOvertimeEligible(context: OvertimeContext): boolean {
  const { survival, demo, editorPlay, editorCampaign, community, trailerCapture, videoRecording } = context;
  if (survival || demo || community || trailerCapture || videoRecording) return false;
  if (editorPlay && !editorCampaign) return false;
  return !context.versus || Boolean(context.coop) || (context.missionsMode ?? 'campaign') === 'campaign';
}

/** What a saved game keeps of it. */
export interface LevelOvertimeState {
  /** How long the clock has run in this level, whatever attacks made of its time. */
  elapsedMs: number;
  officialMs: number;
  /** Won on top of the official time. */
  extraTimeMs: number;
  /** The speed, from 1 to 100, below which nothing falls; 0 for none. */
  speedFloor: number;
  /** The rule applies to this level. */
  active: boolean;
  /** Overtime has begun. */
  overtime: boolean;
  timeCardsBlocked: boolean;
}

export interface LevelOvertimeSession {
  reset(level: { timeMs: number | null; enabled: boolean }): void;
  tick(deltaMs: number, currentSpeed?: number): void;
  /** A new piece enters the board. */
  nextTurn(): void;
  /** The time left is that after the addition. */
  addExtraTime(amountMs: number, remainingMs?: number): void;
  snapshot(): LevelOvertimeState;
  restore(state: unknown): void;
  readonly speedFloor: number;
  readonly overtime: boolean;
  readonly timeCardsBlocked: boolean;
}

const atLeastZero = (value: unknown): number => {
  const number = Number(value);
  return Number.isFinite(number) ? Math.max(0, number) : 0;
};

/** Time won in a level may outlast its official time; from then on the pieces fall faster and faster. */
export function createLevelOvertimeSession({ onStart }: { onStart(): void }): LevelOvertimeSession {
  let state: LevelOvertimeState = {
    elapsedMs: 0,
    officialMs: 0,
    extraTimeMs: 0,
    speedFloor: 0,
    active: false,
    overtime: false,
    timeCardsBlocked: false,
  };

  return Object.freeze({
    reset({ timeMs, enabled }: { timeMs: number | null; enabled: boolean }) {
      const officialMs = atLeastZero(timeMs);
      const active = Boolean(enabled) && officialMs > 0;
      state = {
        elapsedMs: 0,
        officialMs,
        extraTimeMs: 0,
        speedFloor: 0,
        active,
        overtime: false,
        timeCardsBlocked: active && officialMs > TIME_CARDS_LIMIT_MS,
      };
    },
    tick(deltaMs: number, currentSpeed = 1) {
      if (!state.active || state.overtime) return;
      state.elapsedMs += atLeastZero(deltaMs);
      if (state.elapsedMs < state.officialMs) return;
      state.overtime = true;
      const speed = Math.max(1, Math.round(Number(currentSpeed) || 1));
      state.speedFloor = Math.min(MAX_SPEED, Math.max(FIRST_FLOOR_MIN, speed + FIRST_FLOOR_RISE));
      onStart();
    },
    nextTurn() {
      if (state.active && state.overtime) state.speedFloor = Math.min(MAX_SPEED, state.speedFloor + 1);
    },
    addExtraTime(amountMs: number, remainingMs = 0) {
      if (!state.active) return;
      state.extraTimeMs += atLeastZero(amountMs);
      if (state.extraTimeMs >= TIME_CARDS_LIMIT_MS || remainingMs > TIME_CARDS_LIMIT_MS) {
        state.timeCardsBlocked = true;
      }
    },
    snapshot: () => ({ ...state }),
    restore(saved: unknown) {
      const from = (saved ?? {}) as Partial<Record<keyof LevelOvertimeState, unknown>>;
      state = {
        elapsedMs: atLeastZero(from.elapsedMs),
        officialMs: atLeastZero(from.officialMs),
        extraTimeMs: atLeastZero(from.extraTimeMs),
        speedFloor: Math.min(MAX_SPEED, atLeastZero(from.speedFloor)),
        active: Boolean(from.active),
        overtime: Boolean(from.overtime),
        timeCardsBlocked: Boolean(from.timeCardsBlocked),
      };
    },
    get speedFloor() {
      return state.speedFloor;
    },
    get overtime() {
      return state.overtime;
    },
    get timeCardsBlocked() {
      return state.timeCardsBlocked;
    },
  });
}
