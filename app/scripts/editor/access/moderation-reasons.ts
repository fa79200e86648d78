/*
 * Holds the sentences that explain a rejected image and picks one by reason code and language. The
 * lookup first settles on a table, then on an entry in it, and each of the two steps has a
 * fallback, so an unknown language or code still gives a readable sentence.
 */
import type { LanguageCode } from '../../i18n/languages';

/**
 * Naming `other_unsafe` apart from the open record makes the compiler demand it in each language;
 * the fallback in `moderationReason` relies on that.
 */
type Reasons = Readonly<Record<string, string> & { other_unsafe: string }>;

/** Why an image was turned down, by the service's reason code. */
export const IMAGE_MODERATION_REASONS: Readonly<Record<LanguageCode, Reasons>> = {
  en: {
    sexual_content: 'The image contains sexual content that is not suitable for Quorravel.',
    nudity: 'The image contains nudity that is not suitable for Quorravel.',
    minor_safety: 'The image presents a child-safety concern and cannot be accepted.',
    graphic_violence: 'The image contains excessively graphic violence or gore.',
    hate_extremism: 'The image contains hateful or extremist content.',
    illegal_content: 'The image contains content connected to serious illegal activity.',
    personal_data: 'The image exposes sensitive personal information.',
    offensive_text: 'The image contains severely abusive or offensive text.',
    other_unsafe: 'The image does not meet the safety requirements for community worlds.',
  },
  es: {
    sexual_content: 'La imagen contiene contenido sexual no adecuado para Quorravel.',
    nudity: 'La imagen contiene desnudez no adecuada para Quorravel.',
    minor_safety: 'La imagen presenta un riesgo relacionado con la seguridad de menores.',
    graphic_violence: 'La imagen contiene violencia gráfica o gore excesivo.',
    hate_extremism: 'La imagen contiene contenido de odio o extremista.',
    illegal_content: 'La imagen contiene contenido relacionado con actividades ilegales graves.',
    personal_data: 'La imagen expone información personal sensible.',
    offensive_text: 'La imagen contiene texto gravemente ofensivo o abusivo.',
    other_unsafe: 'La imagen no cumple los requisitos de seguridad de los mundos de comunidad.',
  },
  'zh-CN': {
    sexual_content: '图片包含不适合 Quorravel 的性内容。',
    nudity: '图片包含不适合 Quorravel 的裸露内容。',
    minor_safety: '图片涉及未成年人安全问题，无法接受。',
    graphic_violence: '图片包含过度血腥或暴力内容。',
    hate_extremism: '图片包含仇恨或极端主义内容。',
    illegal_content: '图片包含与严重违法活动有关的内容。',
    personal_data: '图片暴露了敏感个人信息。',
    offensive_text: '图片包含严重侮辱或攻击性文字。',
    other_unsafe: '图片不符合社区世界的安全要求。',
  },
};

export function moderationReason(code: unknown, language: string): string {
  // The language must match exactly: 'es' finds the Spanish table, while 'es-MX' or 'fr' gets the
  // English one.
  const reasons = IMAGE_MODERATION_REASONS[language === 'es' || language === 'zh-CN' ? language : 'en'];
  // `Object.hasOwn` keeps inherited names out: the code 'toString' would otherwise find a function
  // of the prototype. 'nudity' with 'fr' gives the English nudity sentence; a code that is
  // missing, unknown or no string gives `other_unsafe`.
  return typeof code === 'string' && Object.hasOwn(reasons, code) ? reasons[code]! : reasons.other_unsafe;
}
