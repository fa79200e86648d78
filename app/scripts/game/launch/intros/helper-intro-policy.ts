/** What a help tells the partner's game about itself. */
export interface HelperDescriptor {
  type: 'controls' | 'creator' | 'xp' | 'gear' | 'fixed' | 'special' | 'jackpot' | 'upgrade' | 'mission';
  version?: number;
  blockId?: string;
  /** The help stands before the first piece. */
  beforeSpawn?: boolean;
  cardId?: string;
  text?: string;
  level?: number;
}

export interface HelperIntroPolicyDeps {
  isCoop(): boolean;
  /** "en", "es" or "zh-CN". */
  language(): string;
  /** Whether the player wants tips. */
  tipsEnabled(): boolean;
  hasSeen(helperKey: string, version?: number): boolean;
  escapeHtml(text: string): string;
  translate(key: string): string;
  /** Sends a packet to the partner. */
  sendCoop(kind: string, payload: object): unknown;
  /** A partner's help is being opened here. */
  applyingRemoteOpen(): boolean;
  /** Closes the help at once when the partner has already closed it. */
  notifyOpened(helperKey: string, onClose: (helperKey: string) => void): unknown;
  applyCoopClose(helperKey: string): void;
}

/** What all one-time helps have in common. */
export interface HelperIntroPolicy {
  tipsEnabled(): boolean;
  /** What stands over a new block. */
  newText(): string;
  /** The row of buttons: "Do not show again" and "Close". */
  optOutMarkup(className?: string, helperKey?: string, version?: number): string;
  /** Call it when a help has opened, so that both players see the same. */
  onCoopOpened(helperKey: string | null | undefined, descriptor?: HelperDescriptor | null): void;
}

export function createHelperIntroPolicy(deps: HelperIntroPolicyDeps): HelperIntroPolicy {
  const { translate, escapeHtml } = deps;

  const button = (classes: string, action: string, textKey: string): string =>
    `<button type="button" class="helper-dialog-button ${classes}" data-helper-action="${action}">${escapeHtml(translate(textKey))}</button>`;

  return {
    tipsEnabled: () => deps.isCoop() || deps.tipsEnabled(),

    newText() {
      const language = deps.language();
      if (language === 'zh-CN') return '新！';
      return language === 'es' ? translate('helper.kicker') : 'NEW!';
    },

    optOutMarkup(className = '', helperKey = '', version = 1) {
      const isSettled = deps.isCoop() && helperKey !== '' && deps.hasSeen(helperKey, version);
      const hide = isSettled ? '' : button('helper-hide-button', 'hide', 'controls.hideNext');
      const close = button('is-selected', 'close', 'controls.close');
      return `<div class="${escapeHtml(`helper-dialog-actions ${className}`.trim())}">${hide}${close}</div>`;
    },

    onCoopOpened(helperKey, descriptor = null) {
      const key = String(helperKey ?? '');
      if (!deps.isCoop() || !key) return;
      // The intros of missions reach both players through the shared dialogs of the level's start.
      if (descriptor && descriptor.type !== 'mission' && !deps.applyingRemoteOpen()) {
        deps.sendCoop('coop_helper_open', { helperKey: key, helper: { ...descriptor, key } });
      }
      deps.notifyOpened(key, deps.applyCoopClose);
    },
  };
}
