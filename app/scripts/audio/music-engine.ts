/*
 * Plays looping tracks and short fanfares by composing oscillator notes a little ahead of the
 * audio clock. A loop runs as a chain of timers: each step hands the composer the whole pass, lets
 * only the notes of the next two bars through the schedule window, and arms the next step 1.2
 * seconds before those bars run out. A new track or fanfare replaces the gain graph, and a new
 * tempo crossfades to another graph at the same place in the loop. Pausing suspends the context,
 * so the clock that every place is measured by stops too. Before `init`, `play` only remembers its
 * track.
 */
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import { createInstruments } from './instruments';
import {
  buildMusicGraph,
  createReverbImpulse,
  disconnectMusicGraph,
  holdGain,
  ignoreFailure,
  type MusicGraph,
} from './music-graph';
import {
  CATCH_UP_DELAY,
  LATE_TOLERANCE,
  type LoopPass,
  NO_PASS,
  nextChunkPlace,
  passFrom,
  placeInPass,
  SCHEDULE_CHUNK_BARS,
  SCHEDULE_LOOKAHEAD_SECONDS,
  TIME_TOLERANCE,
} from './music-loop';
import { hz } from './music-pitch';
import { BASE_BEAT, BEATS_PER_BAR, clampTempoScale, sameTempo, tempoScaleForState } from './music-tempo';
import { composeDefeat, composeVictory } from './tracks/fanfares';
import type { Score } from './tracks/score';
import { isTrackName, TRACKS, type TrackName, WORLD_TRACK } from './tracks/tracks';

/**
 * Times in seconds at the present tempo; a loop's position starts over with each pass, a fanfare's
 * stops at its duration.
 */
export interface PlaybackInfo {
  position: number;
  duration: number;
  loop: boolean;
}

/** The music of a game; a headless one has a silent engine. */
export interface MusicEngine {
  /** Takes the shared audio context; before that there is nothing to hear. */
  init(context: AudioContext): void;
  /**
   * Ignores unknown names; the track that already plays goes on instead of starting over.
   */
  play(track: string): void;
  playForWorld(worldKey?: string | null): void;
  stop(): void;
  /** Silences the music and suspends the shared context; the track keeps its place. */
  pause(): void;
  resume(): void;
  victory(): void;
  defeat(): void;
  /** The music's level, 0 to 1. */
  setVolume(level: number): void;
  setHurry(active: unknown): void;
  /** How hot a deathmatch runs, 0 to 1. */
  setAdaptiveIntensity(value: number): void;
  isPaused(): boolean;
  /** The looping track, or null; a fanfare is none. */
  getCurrentTrack(): TrackName | null;
  setOvertime(active: unknown): void;
  /** True while any note sounds or waits to sound. */
  hasActiveSources(): boolean;
  /** Follows the music's own output; another one after every change of track or tempo. */
  getAnalyser(): AnalyserNode | null;
  getPlaybackInfo(): PlaybackInfo | null;
  listTracks(): TrackName[];
}

export type MusicEngineEnvironment = Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'>;

type Fanfare = (score: Score, start: number) => void;

const FADE_IN_SECONDS = 0.3;
const VICTORY_SECONDS = 4.6;
const DEFEAT_SECONDS = 4.4;

/** Composes and synthesizes all of the game's music while it plays. */
export function createMusicEngine({ startTimeout, cancelTimeout }: MusicEngineEnvironment): MusicEngine {
  let context: AudioContext | null = null;
  let graph: MusicGraph | null = null;
  let impulse: AudioBuffer | null = null;
  /** Counts the graphs; work that was meant for an earlier one gives up. */
  let graphId = 0;
  // Oscillators from their making until they end or are stopped, so notes still waiting for their
  // start count too.
  const musicSources = new Set<OscillatorNode>();

  let vol = 0.42;
  // Set by `pause` alone. While it is set no chunk is scheduled, and a resume that completes late
  // suspends the context again.
  let pausedSilence = false;
  /** Suspensions that are asked for but haven't happened yet: the context may still say that it runs. */
  let pendingSuspensions = 0;

  let currentTrack: TrackName | null = null;
  /** Chosen before there was a context: the page has opened while the player looks elsewhere. */
  let awaitedTrack: TrackName | null = null;
  // Runs ahead of the sound: near the end of a loop this is already the next pass.
  let pass: LoopPass = NO_PASS;
  /** When the track's first pass began, or will. */
  let trackStart = 0;
  // Null means that no chunk is being waited for; `ensureLoopSchedule` relies on that to know
  // whether the chain has to be restarted.
  let loopTimer: TimerHandle | null = null;
  let oneShotTimer: TimerHandle | null = null;
  let oneShotStart = 0;
  let oneShotDuration = 0;

  let tempoScale = 1;
  // Seconds per beat at the present tempo. `BEAT`, `BAR` and `tempoScale` change together in
  // `applyTempoScale`.
  let BEAT = BASE_BEAT;
  let BAR = BEATS_PER_BAR * BASE_BEAT;
  let adaptiveIntensity = 0;
  let hurryActive = false;
  let overtimeActive = false;

  // Only notes that start inside this window make any sound.
  let scheduleWindowStart = Number.NEGATIVE_INFINITY;
  let scheduleWindowEnd = Number.POSITIVE_INFINITY;

  // Made once, before there is a context. The callbacks look up the context and graph when they
  // are called, so notes follow a rebuilt graph.
  const instruments = createInstruments({
    shouldScheduleNote,
    makeOscillator,
    makeGain: () => context!.createGain(),
    makeFilter: () => context!.createBiquadFilter(),
    master: () => graph!.master,
    sendWet,
  });

  const score = (): Score => ({ ...instruments, BEAT, BAR, adaptiveIntensity });
  const loopLength = (track: TrackName) => TRACKS[track].bars * BAR;

  // Voices

  function shouldScheduleNote(when: number): boolean {
    if (!context || when < context.currentTime - LATE_TOLERANCE) return false;
    // Both edges are moved by the same tolerance, so neighbouring chunks neither share a note nor
    // lose one. With an edge at 5.7745, a note at 5.7742 belongs to the later chunk.
    return when >= scheduleWindowStart - TIME_TOLERANCE && when < scheduleWindowEnd - TIME_TOLERANCE;
  }

  function openScheduleWindow(): void {
    scheduleWindowStart = Number.NEGATIVE_INFINITY;
    scheduleWindowEnd = Number.POSITIVE_INFINITY;
  }

  function makeOscillator(): OscillatorNode {
    const oscillator = context!.createOscillator();
    // Registered before it starts. `onended` comes only after a start and an end, so otherwise
    // `stopMusicSources` has to remove it.
    musicSources.add(oscillator);
    oscillator.onended = () => musicSources.delete(oscillator);
    return oscillator;
  }

  function sendWet(voice: AudioNode, amount: number): void {
    if (!context || !graph || amount <= 0) return;
    const send = context.createGain();
    send.gain.value = amount;
    voice.connect(send);
    send.connect(graph.reverb);
  }

  // Each step may fail on its own, such as stopping a note that never started, without keeping the
  // others from being released. Sources leave the set here and don't wait for `onended`.
  function stopMusicSources(sources: Iterable<OscillatorNode> = [...musicSources]): void {
    const soon = context!.currentTime + 0.01;
    for (const source of sources) {
      ignoreFailure(() => source.stop(soon));
      ignoreFailure(() => source.disconnect());
      musicSources.delete(source);
    }
  }

  // The graph and its level

  function rebuildGraph(initialGain: number, { keepPrevious = false } = {}): void {
    // With `keepPrevious` the old graph goes on sounding, and the caller has to fade it out and
    // disconnect it.
    if (graph && !keepPrevious) disconnectMusicGraph(graph);
    impulse ??= createReverbImpulse(context!);
    graph = buildMusicGraph(context!, impulse, initialGain);
    // Timers that remember the old number now see that their graph is gone, even if the same track
    // plays on.
    graphId += 1;
  }

  // Takes its sources as a list, because the notes of the new graph are in `musicSources` as well
  // by the time the timer fires. Cleaning up waits 90 milliseconds beyond the fade: 350 for a fade
  // of 260.
  function fadeOutGraphAndSources(old: MusicGraph, sources: OscillatorNode[], fadeMs = 280): void {
    const now = context!.currentTime;
    holdGain(old.master.gain, now);
    old.master.gain.linearRampToValueAtTime(0, now + Math.max(0.08, fadeMs / 1000));
    startTimeout(() => {
      stopMusicSources(sources);
      disconnectMusicGraph(old);
    }, Math.round(fadeMs) + 90);
  }

  function effectiveVolume(): number {
    // A deathmatch is lifted by 1.35, so 0.42 becomes 0.567; from a volume of about 0.74 on, the
    // cap at 1 takes hold.
    return Math.min(1, currentTrack === 'deathmatch' ? vol * 1.35 : vol);
  }

  // Starts from zero whatever the level was, so on music that already sounds it makes a gap;
  // `approachLevel` goes on from the present level instead.
  function _fadeIn(): void {
    const { gain } = graph!.master;
    const now = context!.currentTime;
    gain.cancelScheduledValues(now);
    gain.setValueAtTime(0, now);
    gain.linearRampToValueAtTime(effectiveVolume(), now + FADE_IN_SECONDS);
  }

  function _fadeOut(): void {
    // By the time `stop` clears the notes, 260 milliseconds later, less than 1% of the level is
    // left.
    approachLevel(0, 0.055);
  }

  function approachLevel(level: number, timeConstant: number): void {
    const { gain } = graph!.master;
    const now = context!.currentTime;
    holdGain(gain, now);
    gain.setTargetAtTime(level, now, timeConstant);
  }

  // The shared context's clock

  function suspendContext(): void {
    if (context!.state !== 'running') return;
    // Counted before the request, since the state may read `running` until it is carried out. A
    // refusal lowers the count too.
    pendingSuspensions += 1;
    settle(
      () => context!.suspend(),
      () => {
        pendingSuspensions -= 1;
      },
    );
  }

  /** Runs `then` once the clock runs, and at once if it does; a pause that came between holds. */
  function resumeContext(then: () => void = () => {}): void {
    // With a suspension still under way `running` proves nothing, so the context is asked to
    // resume all the same.
    if (context!.state !== 'suspended' && pendingSuspensions === 0) {
      then();
      return;
    }
    settle(
      () => context!.resume(),
      () => {
        // The pause found the context not yet running and so asked for no suspension; it is made
        // up for here.
        if (pausedSilence) suspendContext();
        else then();
      },
    );
  }

  // The rolling schedule

  function clearLoopTimer(): void {
    if (loopTimer !== null) cancelTimeout(loopTimer);
    loopTimer = null;
  }

  function clearOneShotTimer(): void {
    if (oneShotTimer !== null) cancelTimeout(oneShotTimer);
    oneShotTimer = null;
  }

  const isStale = (track: TrackName, id: number) => track !== currentTrack || pausedSilence || id !== graphId;

  // One link of the chain. For `main` played at time 0, the pass starts at 0.32, the first chunk
  // reaches 5.77, and the timer for the second fires at 4.57.
  function scheduleLoopChunk(track: TrackName, id: number): void {
    if (!context || isStale(track, id)) return;
    const { bars, compose } = TRACKS[track];
    pass = nextChunkPlace(pass, context.currentTime, loopLength(track));
    const { activeLoopStart, activeLoopEnd, scheduleCursor } = pass;
    // A chunk stops at the end of its pass. After a catch-up or a tempo change the cursor may lie
    // off the two-bar grid, and the last chunk is then shorter.
    const chunkEnd = Math.min(activeLoopEnd, scheduleCursor + SCHEDULE_CHUNK_BARS * BAR);
    scheduleWindowStart = scheduleCursor;
    scheduleWindowEnd = chunkEnd;
    try {
      // Gets the start of the pass, not of the chunk; the window set above picks out the notes
      // that are due.
      compose(score(), activeLoopStart);
      if (overtimeActive && track !== 'deathmatch' && track !== 'inferno') playOvertimeDrums(bars);
    } finally {
      // Must happen even if composing throws, or the old window would swallow the notes of a later
      // fanfare.
      openScheduleWindow();
    }
    pass = { ...pass, scheduleCursor: chunkEnd };
    armLoopTimer(track, chunkEnd, id);
  }

  function playOvertimeDrums(bars: number): void {
    const passStart = pass.activeLoopStart;
    const first = Math.max(0, Math.floor((scheduleWindowStart - passStart) / BAR));
    // May reach one bar too far: for bars 2 and 3 of a pass it gives 4, whose notes the window
    // turns away.
    const last = Math.min(bars - 1, Math.ceil((scheduleWindowEnd - passStart) / BAR));
    for (let bar = first; bar <= last; bar++) {
      const downbeat = passStart + bar * BAR;
      instruments.arenaDrum(downbeat, 0.24);
      instruments.arenaDrum(downbeat + 2 * BEAT, 0.17);
      if (bar % 4 === 3) instruments.arenaMetal(hz('D5'), downbeat + 3.5 * BEAT, 0.18);
    }
  }

  function armLoopTimer(track: TrackName, nextTime: number, id: number): void {
    clearLoopTimer();
    if (!context || isStale(track, id)) return;
    const wait = (nextTime - context.currentTime - SCHEDULE_LOOKAHEAD_SECONDS) * 1000;
    loopTimer = startTimeout(
      () => {
        // The handle is spent. Left in place, it would make `ensureLoopSchedule` believe that the
        // chain still runs.
        loopTimer = null;
        scheduleLoopChunk(track, id);
      },
      Math.max(0, wait),
    );
  }

  // `passStart` may lie in the past, as after a change of tempo; nothing before `firstCursor` is
  // scheduled then.
  function startLoopSchedule(track: TrackName, passStart: number, firstCursor = passStart): void {
    trackStart = passStart;
    pass = passFrom(passStart, loopLength(track), firstCursor);
    scheduleLoopChunk(track, graphId);
  }

  function ensureLoopSchedule(track: TrackName | null): void {
    // A waiting timer means that the chain is alive; a second chain beside it would schedule notes
    // twice.
    if (!context || !track || loopTimer !== null || pausedSilence) return;
    // After a pause at 3 seconds with notes scheduled up to 5.77, 2.77 are left, so the timer
    // waits another 1.57. With 1.2 or less left, the next chunk is composed at once.
    if (pass.scheduleCursor > context.currentTime + SCHEDULE_LOOKAHEAD_SECONDS) {
      armLoopTimer(track, pass.scheduleCursor, graphId);
    } else {
      scheduleLoopChunk(track, graphId);
    }
  }

  /** Forgets the track, its place in the loop and every timer. */
  function dropTrack(): void {
    currentTrack = null;
    clearLoopTimer();
    clearOneShotTimer();
    pass = NO_PASS;
    openScheduleWindow();
  }

  // Tempo

  function applyTempoScale(scale: number): void {
    tempoScale = clampTempoScale(scale);
    BEAT = BASE_BEAT / tempoScale;
    BAR = BEATS_PER_BAR * BEAT;
  }

  const wantedTempo = (track = currentTrack) =>
    tempoScaleForState(track, { hurryActive, overtimeActive, adaptiveIntensity });

  function followTempoState(): void {
    const wanted = wantedTempo();
    // Setting the same state again must not start another crossfade.
    if (sameTempo(wanted, tempoScale)) return;
    if (currentTrack && !pausedSilence) retimeCurrentTrack(wanted);
    else applyTempoScale(wanted);
  }

  /** Crossfades to another tempo at the same place in the loop. */
  function retimeCurrentTrack(scale: number): void {
    if (!context || !graph || !currentTrack) return;
    const now = context.currentTime;
    // Read as a fraction before the pass is replaced, because seconds mean something else at the
    // new tempo.
    const place = placeInPass(pass, now, loopLength(currentTrack));
    const oldGraph = graph;
    // Copied before the new tempo's notes join the set, so that only the old ones are stopped.
    const oldSources = [...musicSources];
    clearLoopTimer();
    clearOneShotTimer();
    applyTempoScale(scale);
    rebuildGraph(0, { keepPrevious: true });
    _fadeIn();
    const firstNote = now + CATCH_UP_DELAY;
    // Dates the pass back so that the first note falls at the old place: a quarter into `main` in
    // a hurry, the pass starts 7.18 seconds before it.
    startLoopSchedule(currentTrack, firstNote - place * loopLength(currentTrack), firstNote);
    fadeOutGraphAndSources(oldGraph, oldSources, 260);
  }

  // Operations

  function play(name: string): void {
    if (!isTrackName(name)) return;
    if (!context) {
      awaitedTrack = name;
      return;
    }
    const wasPaused = pausedSilence;
    pausedSilence = false;
    // Nothing below has to wait for this: notes are placed on the context's clock, which stands
    // still while it is suspended.
    resumeContext();
    oneShotStart = 0;
    oneShotDuration = 0;
    const wanted = wantedTempo(name);
    if (name === currentTrack) {
      if (!sameTempo(wanted, tempoScale)) {
        retimeCurrentTrack(wanted);
        return;
      }
      ensureLoopSchedule(name);
      // Only after a pause, when the master is at zero; otherwise the fade would cut into the
      // playing track.
      if (wasPaused) _fadeIn();
      return;
    }
    dropTrack();
    stopMusicSources();
    applyTempoScale(wanted);
    rebuildGraph(0);
    // Set before the fade, which reads it for the level, and before the schedule, which gives up
    // on any other track.
    currentTrack = name;
    _fadeIn();
    // The fade-in of 0.3 seconds is over just before the first note.
    startLoopSchedule(name, context.currentTime + 0.32);
  }

  function stop(): void {
    awaitedTrack = null;
    pausedSilence = false;
    oneShotStart = 0;
    oneShotDuration = 0;
    adaptiveIntensity = 0;
    hurryActive = false;
    overtimeActive = false;
    applyTempoScale(1);
    if (context && graph) _fadeOut();
    dropTrack();
    const id = graphId;
    startTimeout(() => {
      // A track or fanfare begun during the fade has made its own graph, which must be left alone.
      if (!context || currentTrack || id !== graphId) return;
      stopMusicSources();
      rebuildGraph(0);
    }, 260);
  }

  function pause(): void {
    if (!context || !graph) return;
    pausedSilence = true;
    clearLoopTimer();
    clearOneShotTimer();
    const { gain } = graph.master;
    gain.cancelScheduledValues(context.currentTime);
    // Set at once, not faded: the clock is about to stop, and a ramp would stop with it. Notes
    // already scheduled stay and go on after `resume`.
    gain.setValueAtTime(0, context.currentTime);
    suspendContext();
  }

  function resume(): void {
    if (!context || !graph) return;
    pausedSilence = false;
    resumeContext(() => {
      approachLevel(effectiveVolume(), 0.08);
      ensureLoopSchedule(currentTrack);
    });
  }

  // Composes 0.35 seconds after the call and starts 0.22 after that. Until the timer fires,
  // `play`, `stop`, `pause` or another fanfare can still cancel it.
  function playFanfare(compose: Fanfare, seconds: number): void {
    if (!context) return;
    pausedSilence = false;
    applyTempoScale(1);
    resumeContext();
    dropTrack();
    stopMusicSources();
    rebuildGraph(0);
    const id = graphId;
    oneShotTimer = startTimeout(() => {
      oneShotTimer = null;
      if (!context || !graph || id !== graphId) return;
      const now = context.currentTime;
      oneShotStart = now + 0.22;
      oneShotDuration = seconds;
      holdGain(graph.master.gain, now);
      // Reaches the plain volume 0.02 seconds before the first note.
      graph.master.gain.linearRampToValueAtTime(vol, now + 0.2);
      compose(score(), oneShotStart);
    }, 350);
  }

  return {
    init(shared) {
      context = shared;
      rebuildGraph(0);
      // Whatever wakes the context, be it the platform itself, brings the music back with it.
      shared.addEventListener('statechange', () => {
        if (shared.state !== 'running' || pausedSilence) return;
        ensureLoopSchedule(currentTrack);
        _fadeIn();
      });
      if (awaitedTrack) play(awaitedTrack);
    },
    play,
    playForWorld(worldKey) {
      // Only the table's own keys count, so an inherited name such as `constructor` falls back to
      // `main`, as null does.
      play((worldKey && Object.hasOwn(WORLD_TRACK, worldKey) && WORLD_TRACK[worldKey]) || 'main');
    },
    stop,
    pause,
    resume,
    victory: () => playFanfare(composeVictory, VICTORY_SECONDS),
    defeat: () => playFanfare(composeDefeat, DEFEAT_SECONDS),
    setVolume(level) {
      vol = unit(level);
      // During a pause the level is only stored; `resume` applies it.
      if (context && graph && !pausedSilence) approachLevel(effectiveVolume(), 0.05);
    },
    setHurry(active) {
      hurryActive = Boolean(active);
      followTempoState();
    },
    setOvertime(active) {
      overtimeActive = Boolean(active);
      followTempoState();
    },
    setAdaptiveIntensity(value) {
      const intensity = unit(value);
      // Compared with the last value taken over, so small steps add up until they count.
      if (Math.abs(intensity - adaptiveIntensity) < 0.001) return;
      adaptiveIntensity = intensity;
      if (currentTrack === 'deathmatch') followTempoState();
    },
    isPaused: () => pausedSilence,
    getCurrentTrack: () => currentTrack,
    hasActiveSources: () => musicSources.size > 0,
    getAnalyser: () => graph?.analyser ?? null,
    getPlaybackInfo() {
      if (!context) return null;
      const now = context.currentTime;
      if (currentTrack) {
        const duration = loopLength(currentTrack);
        // Before the first pass begins the elapsed time is negative and would wrap round to the
        // loop's end, 43.32 of 43.64 seconds right after `play`.
        const place = now < trackStart ? 0 : placeInPass(pass, now, duration);
        return { position: place * duration, duration, loop: true };
      }
      if (oneShotDuration <= 0) return null;
      const position = Math.min(oneShotDuration, Math.max(0, now - oneShotStart));
      return { position, duration: oneShotDuration, loop: false };
    },
    listTracks: () => Object.keys(TRACKS) as TrackName[],
  };
}

function unit(value: number): number {
  // What isn't a number becomes 0, and the rest is held within 0 to 1: 3 gives 1, and '0.5' gives
  // 0.5.
  return Math.min(1, Math.max(0, Number(value) || 0));
}

/** Asks the platform for something and goes on when it is done, or refused. */
function settle(request: () => Promise<void>, then: () => void): void {
  try {
    request().then(then, then);
  } catch {
    // Reached when the request throws at once instead of returning a promise that is refused.
    then();
  }
}
