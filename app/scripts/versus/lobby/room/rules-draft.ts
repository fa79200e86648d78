/*
 * Turns presses, drags and keys on the rule controls into changes of the shared draft. A press
 * goes through a check of its value and of the lock, then the draft is stored through the bridge,
 * scheduled for the open room and drawn. The slider splits this: each movement alters and draws
 * the draft, and only the commit stores and schedules it. Rules are read back through the room's
 * content, which can override what the draft says.
 */
import { clamp } from '../../../rules/numbers';
import { normalizeVersusRules, type VersusRules } from '../../../rules/versus/versus-rules';
import type { LobbyContext } from '../lobby-context';
import { isCoop } from '../lobby-state';
import {
  competitiveLevelForLobbyRules,
  normalizeLobbyRules,
  rulesForCompetitiveLevel,
  SHOW_DUEL_MODE,
} from '../rules/competitive-presets';

export const XP_RULE_OPTIONS = [500, 1000, 1500] as const;
export const MAX_COMPETITIVE_LEVEL = 100;

type StoredRules = Partial<VersusRules> | null | undefined;

/** The host's choice of rules for the next match. */
export interface RulesDraft {
  locked(): boolean;
  /** The draft as it applies to the room's content: what is shown, sent and started. */
  contentRules(): VersusRules;
  /** The level that the slider shows for these rules. */
  shownLevel(rules: VersusRules): number;
  /** Replaces the draft, without storing it; false while locked. */
  setRulePreferences(rules: StoredRules): boolean;
  /** Changes some rules and stores the draft. */
  change(rules: Partial<VersusRules>): void;
  /** False when the control is no rule button. */
  press(button: HTMLElement): boolean;
  /** While the slider is dragged. */
  setCompetitiveLevel(value: number | string): void;
  /** When it is let go. */
  commitCompetitiveLevel(): void;
  /** By key: to the next preset that shows another level, or to an end. */
  changeCompetitiveLevel(direction: number, endpoint?: number | null): void;
}

/**
 * Finds the typed value behind a data attribute: with the XP options, the text 1000 gives the
 * number 1000. Unknown text gives undefined, which the choosing functions ignore.
 */
const choice = <Value extends string | number>(values: readonly Value[], text: string) =>
  values.find((value) => String(value) === text);

export function createRulesDraft(lobby: LobbyContext): RulesDraft {
  const { bridge, state, draft } = lobby;
  let competitiveLevelOverride: number | null = null;

  const fixedContent = () => (isCoop(state) ? null : state.selectedContent);
  const contentRules = () => normalizeLobbyRules(draft.rules, fixedContent());
  const levelOf = (rules: VersusRules) => competitiveLevelForLobbyRules(rules, fixedContent());
  const presetRules = (level: number) => rulesForCompetitiveLevel(draft.rules, level, fixedContent());

  function locked(): boolean {
    const hosted = lobby.challenges.hosted();
    // A hosted challenge still takes changes while it is in preflight; after that, or while the
    // challenges are busy, the rules are fixed.
    return (hosted !== null && !hosted.preflight) || lobby.challenges.busy();
  }

  // The level computed back from the rules can differ from the one the player set, and the thumb
  // would jump away while being dragged. The override holds the set level; once locked, the level
  // follows from the rules alone.
  const shownLevel = (rules: VersusRules) =>
    (SHOW_DUEL_MODE && !locked() ? competitiveLevelOverride : null) ?? levelOf(rules);

  function persistDraftRules(): void {
    // Content decides the mode, and that is no choice of the player's to remember.
    const { xpPerUpgrade, cardsMode, sequenceMode } = draft.rules;
    // With fixed content only these three rules replace the stored ones, and the others keep their
    // stored values.
    const preferences = fixedContent()
      ? { ...bridge.rulePreferences(), xpPerUpgrade, cardsMode, sequenceMode }
      : draft.rules;
    bridge.onRulePreferencesChange(normalizeVersusRules(preferences));
    if (!state.released) lobby.ruleSync.schedule(contentRules());
  }

  function change(rules: Partial<VersusRules>): void {
    // After a single rule changes, the level last set on the slider no longer describes the draft,
    // so it is computed from the rules again. The lock is not checked here; that is up to the
    // caller.
    competitiveLevelOverride = null;
    draft.rules = { ...draft.rules, ...rules };
    persistDraftRules();
  }

  function choose<Key extends keyof VersusRules>(key: Key, value: VersusRules[Key] | undefined): void {
    if (value === undefined || locked()) return;
    change({ [key]: value });
    lobby.render();
    bridge.ruleSelect();
  }

  function chooseMode(text: string, button: HTMLElement): void {
    const mode = choice(['campaign', 'duel', 'deathmatch'] as const, text);
    if (!mode || locked() || fixedContent() || (mode === 'duel' && !SHOW_DUEL_MODE)) return;
    // Closed before the choice, since it may show another mode's settings. Deathmatch opens it
    // again only after the draft holds the new mode, so that it is drawn from the right rules.
    lobby.popover.close();
    choose('missionsMode', mode);
    if (mode === 'deathmatch') lobby.popover.open(button);
  }

  function chooseRace(text: string): void {
    // The mode is read with the content applied, because content may set another mode than the
    // draft's.
    if (fixedContent()?.type === 'world' || contentRules().missionsMode !== 'campaign') return;
    choose('campaignRaceMode', choice(['full', 'world'] as const, text));
  }

  function chooseObjective(text: string, button: HTMLElement): void {
    const objective = choice(['points', 'combos', 'mixed'] as const, text);
    if (!objective || locked() || !SHOW_DUEL_MODE || draft.rules.missionsMode !== 'duel') return;
    // Must be read before closing, which clears the anchor. A press on the button whose popover is
    // open thus closes it, and a press on another objective moves it there.
    const wasOpen = lobby.popover.anchor() === button;
    lobby.popover.close();
    choose('duelObjective', objective);
    if (!wasOpen) lobby.popover.open(button);
  }

  function setCompetitiveLevel(value: number | string): void {
    if (locked()) return;
    // Text that is no number gives 0, and 140 gives 100.
    competitiveLevelOverride = clamp(Math.round(Number(value)) || 0, 0, MAX_COMPETITIVE_LEVEL);
    lobby.popover.close();
    draft.rules = presetRules(competitiveLevelOverride);
    lobby.render();
  }

  function commitCompetitiveLevel(): void {
    if (locked()) return;
    persistDraftRules();
    bridge.ruleSelect();
  }

  /** A preset may show a level outside the range that selects it, so it is the shown level that must move. */
  function levelTowards(direction: number, endpoint: number | null): number | null {
    const current = shownLevel(contentRules());
    const shownAt = (level: number) => (SHOW_DUEL_MODE ? level : levelOf(presetRules(level)));
    // An end that is already shown counts as no move, so nothing is stored and no sound is asked
    // for.
    if (endpoint !== null) return shownAt(endpoint) === current ? null : endpoint;
    for (let level = current + direction; level >= 0 && level <= MAX_COMPETITIVE_LEVEL; level += direction) {
      // Multiplying by the direction makes one test serve both ways. If 40 is shown and the
      // presets 41 to 44 also show 40 while 45 shows 50, a step up returns 45.
      if ((shownAt(level) - current) * direction > 0) return level;
    }
    return null;
  }

  return {
    locked,
    contentRules,
    shownLevel,
    change,
    setCompetitiveLevel,
    commitCompetitiveLevel,

    setRulePreferences(rules) {
      if (locked()) return false;
      draft.rules = normalizeLobbyRules(rules);
      competitiveLevelOverride = null;
      lobby.render();
      return true;
    },

    press(button) {
      const { xpPerUpgrade, cardsMode, sequenceMode, missionsMode, campaignRaceMode, duelObjective } =
        button.dataset;
      // The first data attribute with text decides the rule. The result only tells that the button
      // was recognised: it is true even if the lock or an unknown value kept the rule as it was.
      if (xpPerUpgrade) choose('xpPerUpgrade', choice(XP_RULE_OPTIONS, xpPerUpgrade));
      else if (cardsMode) choose('cardsMode', choice(['versus', 'mixed'] as const, cardsMode));
      else if (sequenceMode)
        choose('sequenceMode', choice(['synchronized', 'independent'] as const, sequenceMode));
      else if (missionsMode) chooseMode(missionsMode, button);
      else if (campaignRaceMode) chooseRace(campaignRaceMode);
      else if (duelObjective) chooseObjective(duelObjective, button);
      else return false;
      return true;
    },

    changeCompetitiveLevel(direction, endpoint = null) {
      const level = locked() ? null : levelTowards(direction < 0 ? -1 : 1, endpoint);
      if (level === null) return;
      setCompetitiveLevel(level);
      // A key has no moment of letting go, so each step is stored at once.
      commitCompetitiveLevel();
    },
  };
}
