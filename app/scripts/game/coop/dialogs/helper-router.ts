import type { ControlsIntroController } from '../../../input/controls-intro';
import type { SpecialIntroSession } from '../../launch/hints/special-intro-session';
import type { CreatorHint } from '../../launch/intros/creator-hint';
import { needsBothPlayers } from '../../outcome/missions/team-missions';
import type { Mission } from '../../outcome/types';
import type { CoopRuntimeState } from '../runtime-state';
import { textField } from '../wire/packets';
import type { CoopHelperMailbox, HelperAnnouncement } from './helper-mailbox';

export interface CoopHelperIntroRouterDeps {
  state: Pick<CoopRuntimeState, 'applyingHelperOpen' | 'applyingHelperClose'>;
  mailbox: Pick<CoopHelperMailbox, 'queueOpen' | 'rememberClose'>;
  isCoop(): boolean;
  creatorHint(): Pick<CreatorHint, 'key' | 'hide'>;
  controlsIntro(): Pick<ControlsIntroController, 'active' | 'helperKey' | 'close'>;
  tip(): Pick<SpecialIntroSession, 'active' | 'helperKey' | 'close'>;
  /** The current mission whose introduction bears the key. */
  missionOf(helperKey: string): Mission | undefined;
  /** Shows it even to someone who knows it. False when nothing opened. */
  showMissionIntro(mission: Mission, afterClose: () => void): boolean;
  /** Goes on with the game, and then with the next hint that waits. */
  resumeAfterHelper(): void;
}

/** Does to this player's hints what the partner did to theirs. */
export interface CoopHelperIntroRouter {
  /** Of the hint on screen; empty without one. */
  activeKey(): string;
  /** Only the introductions of missions for two open on both sides: every other hint is its player's own. */
  open(helper: HelperAnnouncement | null): boolean;
  /** False when the hint isn't open here: it then closes as soon as it opens. */
  close(helperKey: string): boolean;
}

const MAX_KEY_LENGTH = 240;
const SYNCHRONIZED = { synchronized: true };

export function createCoopHelperIntroRouter(deps: CoopHelperIntroRouterDeps): CoopHelperIntroRouter {
  const { state, mailbox } = deps;

  const controlsKey = (): string => (deps.controlsIntro().active() ? deps.controlsIntro().helperKey() : '');
  const tipKey = (): string => (deps.tip().active ? deps.tip().helperKey : '');
  const activeKey = (): string => deps.creatorHint().key || controlsKey() || tipKey();

  /** While the flag is set, the dialogs don't tell the partner what the partner told them. */
  function applying(flag: keyof typeof state, apply: () => boolean): boolean {
    state[flag] = true;
    try {
      return apply();
    } finally {
      state[flag] = false;
    }
  }

  function introduce(mission: Mission): boolean {
    const shown = applying('applyingHelperOpen', () =>
      deps.showMissionIntro(mission, deps.resumeAfterHelper),
    );
    if (!shown) deps.resumeAfterHelper();
    return shown;
  }

  function closeShown(key: string): boolean {
    if (key === deps.creatorHint().key) deps.creatorHint().hide(true, SYNCHRONIZED);
    else if (key === controlsKey()) deps.controlsIntro().close(SYNCHRONIZED);
    else if (key === tipKey()) deps.tip().close(SYNCHRONIZED);
    else return false;
    return true;
  }

  return {
    activeKey,
    open(helper) {
      const key = textField(helper?.key).slice(0, MAX_KEY_LENGTH);
      if (!deps.isCoop() || !key || helper?.type !== 'mission') return false;
      const mission = deps.missionOf(key);
      if (!mission || !needsBothPlayers(mission)) return false;
      const onScreen = activeKey();
      if (onScreen) return onScreen === key || mailbox.queueOpen(key, helper);
      return introduce(mission);
    },
    close(helperKey) {
      if (!helperKey) return false;
      const closed = applying('applyingHelperClose', () => closeShown(helperKey));
      if (!closed) mailbox.rememberClose(helperKey);
      return closed;
    },
  };
}
