/*
 * Shows hints built around a card's face: the first upgrade, a revealed secret and a world's
 * legendary creature. The first two can wait in `helperSession`, where one is left until a
 * suitable moment and then taken out by its show function. The legendary hint is worked out from
 * the guide the player owns. All three open through the shared opener and return whether a hint
 * opened, so on false the caller must continue without waiting for `afterClose`.
 */
import { fillText } from '../../../i18n/fill-text';
import type { GameplayIntroController, GameplayIntroControllerDeps } from './gameplay-intro-types';
import type { HintOpener } from './hint-opener';
import { type AccentColor, renderCardTipIntro } from './special-intro-content';

const CARD_TIP_MS = 600;

const UPGRADE_ACCENT: AccentColor = '160,80,255';
const SECRET_ACCENT: AccentColor = '245,245,255';
const LEGENDARY_ACCENT: AccentColor = '255,177,72';

const SECRET_HINT_CARD = 'secret_hint';
const SECRET_HINT_KICKER = { en: 'Secret revealed', es: 'Secreto revelado', 'zh-CN': '秘密揭晓' };

export type CardHints = Pick<
  GameplayIntroController,
  'queueUpgradeTip' | 'showUpgradeTip' | 'showSecretHint' | 'showLegendarySecrets'
>;

/** The hints that come with a card and show it. */
export function createCardHints(deps: GameplayIntroControllerDeps, { isDue, open }: HintOpener): CardHints {
  const { session, helperSession, keys, versions, t } = deps;

  return {
    queueUpgradeTip(def) {
      // Collectible and inventory cards never queue the tip. The slot holds one card, so a later
      // one replaces an earlier one that is still waiting.
      if (!def || def.collectible || def.inventory || !isDue(keys.upgrade, versions.upgrade)) return false;
      helperSession.pendingUpgradeTip = def;
      return true;
    },

    showUpgradeTip(afterClose, { force = false, cardId } = {}) {
      const key = keys.upgrade;
      const version = versions.upgrade;
      // A forced tip looks its card up by id and ignores the queue; an unknown id finds no card,
      // and nothing opens.
      const card = force
        ? deps.getCardDefs().find(({ id }) => id === cardId)
        : helperSession.pendingUpgradeTip;
      if (!card) return false;
      // Emptied before the isDue check, so a tip that is no longer due is dropped instead of being
      // offered again. A forced tip clears the waiting one too.
      helperSession.pendingUpgradeTip = null;
      if (!isDue(key, version, { force })) return false;
      const isOpen = open({
        key,
        version,
        minimumMs: CARD_TIP_MS,
        render(frame) {
          renderCardTipIntro(frame, {
            accent: UPGRADE_ACCENT,
            rarity: card.rarity,
            cardFace: deps.cardInnerMarkup(card, { mode: deps.activeCardMode() }),
            kicker: t('upgradeTip.kicker'),
            title: t('upgradeTip.title'),
            desc: t('upgradeTip.body'),
            closeLabel: t('controls.ok'),
          });
        },
        afterClose,
        descriptor: { type: 'upgrade', cardId: card.id, version },
      });
      // A tip that failed to open stays unseen and can come back, as does one shown while seen
      // marks aren't being kept.
      if (isOpen && deps.shouldPersistSeen()) deps.markSeen(key, version);
      return isOpen;
    },

    showSecretHint(afterClose) {
      const hint = helperSession.pendingSecretHint;
      const card = deps.getCardDefs().find(({ id }) => id === SECRET_HINT_CARD);
      // Leaves before the slot is emptied, so a secret that meets another open hint stays pending
      // for a later call.
      if (!hint || !card || session.active) return false;
      helperSession.pendingSecretHint = null;
      // Neither isDue nor markSeen is involved: emptying the slot is what keeps one secret from
      // showing twice, and every new secret is shown.
      return open({
        key: '',
        version: 1,
        minimumMs: CARD_TIP_MS,
        render(frame) {
          renderCardTipIntro(frame, {
            accent: SECRET_ACCENT,
            rarity: card.rarity,
            cardFace: deps.cardInnerMarkup(card, { mode: deps.activeCardMode() }),
            titleId: 'secret-hint-title',
            kicker: deps.cardText(SECRET_HINT_KICKER),
            title: deps.cardText(card.label),
            desc: deps.cardText(hint),
            closeLabel: t('controls.ok'),
          });
        },
        pause: deps.resetGameplayInput,
        afterClose,
      });
    },

    showLegendarySecrets(afterClose) {
      // Limited to the official campaign played alone; online worlds are left out, as are trailer
      // and video recordings below.
      if (!deps.isOfficialCampaignMode() || deps.isCoopMode() || deps.isOnlineWorld()) return false;
      if (deps.isTrailerCaptureMode() || deps.isVideoRecordingMode()) return false;
      const guide = deps.getOwnedSecretGuide();
      // Covers both a player without a guide and a guide that belongs to no world.
      if (!guide?.worldKey) return false;
      // The world is part of the key, so a hint seen in one world doesn't silence the one for the
      // next.
      const key = keys.legendaryPrefix + guide.worldKey;
      const version = versions.legendary;
      if (!isDue(key, version)) return false;
      const isOpen = open({
        key,
        version,
        minimumMs: CARD_TIP_MS,
        render(frame) {
          const creature = deps.legendaryTrophyName(guide);
          renderCardTipIntro(frame, {
            accent: LEGENDARY_ACCENT,
            rarity: guide.rarity,
            cardFace: deps.cardInnerMarkup(guide, { mode: deps.campaignCardMode }),
            kicker: t('legendarySecrets.kicker'),
            title: creature,
            desc: fillText(t('legendarySecrets.body'), {
              creature,
              world: t(`world.${guide.worldKey}.name`),
            }),
            closeLabel: t('legendarySecrets.ok'),
          });
        },
        pause: deps.pauseRunning,
        afterClose,
      });
      // Marked as soon as the hint opens, not when it closes, so leaving the game midway still
      // counts as seen. Unlike the upgrade tip, this doesn't ask shouldPersistSeen.
      if (isOpen) deps.markSeen(key, version);
      return isOpen;
    },
  };
}
