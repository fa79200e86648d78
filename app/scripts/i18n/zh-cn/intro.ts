/**
 * Chinese countdown words and a pause hint whose markup may differ from English, as `OWN_MARKUP`
 * allows.
 */
export const intro = {
  'intro.ready': '准备',
  'intro.set': '就位',
  'intro.go': '开始！',
  'intro.pauseHint':
    '<span class="keyboard-hint">按 <span class="keycap">P</span> 暂停游戏</span><span class="gamepad-hint">按 <span class="keycap">START</span> 暂停游戏</span><span class="touch-hint">双指轻触以暂停</span>',
} as const;
