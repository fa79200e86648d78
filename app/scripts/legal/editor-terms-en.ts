/*
 * Holds the English wording of the editor's terms and of the labels shown with them, as plain data
 * without any logic. The object goes to editor-terms.ts, which files it under the key `en` and
 * sets it beside a version and a date that come from EDITOR_TERMS_EDITION. Neither of these two is
 * written here, so changing a sentence in this text moves neither of them. The import is for a
 * type only and disappears at build time, so the two modules don't load each other in a circle
 * although each names the other.
 */
import type { EditorTermsCopy } from './editor-terms';

/**
 * The type checks that the required fields are there, but not what they say or how many sections
 * there are. The number of a section is part of its title, so putting one in or taking one out
 * means renumbering the later titles by hand, here and in the Spanish text. The last paragraph of
 * section 2 ends with a colon because its bullets finish the sentence. The three warnings and
 * three months of section 3 are written out as words and follow no constant, so a change to those
 * rules has to be made here too. Apostrophes inside the text are typographic, which keeps the
 * single-quoted strings intact.
 */
export const en: EditorTermsCopy = {
  title: 'EDITOR TERMS',
  subtitle: 'Quorravel Community Rules',
  updatedLabel: 'Last updated',
  intro: [
    'With the Quorravel editor you can build worlds, levels and campaigns and share them with other players. These terms say what you may make with it, what we may do with what you make, and how we keep the community a good place for everyone.',
    'Please read them to the end. You must accept them to use the editor. If you do not, you can go on playing the rest of the game as before.',
  ],
  sections: [
    {
      title: '1. Your content and your rights',
      paragraphs: [
        'Your content is everything you make or upload in the editor: levels, names, descriptions, hints, campaign texts and images. You keep whatever rights you have in it. The game itself, with its blocks, artwork and music, does not become yours by being used in your worlds.',
        'You give us a non-exclusive, worldwide, royalty-free permission to store, copy, review, resize and translate your content as needed to run the service. When you publish it, we may also show it to other players, together with your public name, picture and country, and let them play and rate it.',
        'Upload only what you made yourself or have permission to use. You can withdraw or delete your content in the editor; a world that belongs to a campaign may have to be taken out of it first. Copies may remain for a while in backups and on the devices of those who played it.',
      ],
    },
    {
      title: '2. Content that is not allowed',
      paragraphs: [
        'Quorravel is played by people of all ages. Do not make, upload or publish anything, in words, in images or drawn with blocks, that contains:',
      ],
      bullets: [
        'Sexual content or nudity, or anything that sexualizes, exploits or endangers minors.',
        'Graphic violence or gore, or encouragement of self-harm.',
        'Hate, extremism, threats, harassment or severely abusive language.',
        'Promotion of illegal activity, scams, spam, malicious code or attempts to disrupt the game.',
        'Other people’s personal data, or the impersonation of a person or organization.',
        'Material that infringes copyright, trademarks or any other right of others.',
      ],
    },
    {
      title: '3. Moderation and enforcement',
      paragraphs: [
        'Uploaded images go through a safety review, which may be automated, and published worlds are reviewed before they appear in the community. We may reject, hide or remove content that breaks these terms, even after it was approved.',
        'Each image that is rejected as unsafe adds a warning to your account. With three active warnings the editor is locked until one of them expires. Warnings expire automatically after three months, and the game shows you when a lock ends.',
        'Serious or repeated violations may cost you access to the editor or to the community for longer, or for good. We will report content to the authorities where the law requires it. If you believe that a decision was wrong, you can ask us to look at it again.',
      ],
    },
    {
      title: '4. Reports and the rights of others',
      paragraphs: [
        'If you find content that breaks these terms or infringes your rights, tell us through the support contact of the site or store where you got the game. Name the world or campaign, its creator and the reason; for a claim of rights, also say which work is yours.',
        'We may hide content while we look into a report, and ask its creator for an explanation. Report in good faith: knowingly false reports are themselves a violation of these terms.',
      ],
    },
    {
      title: '5. Data, security and availability',
      paragraphs: [
        'To run the editor we store your account identifier, your content, the results of its review, your warnings, and the version and date of your acceptance of these terms. Images may be passed to a service provider for their safety review. Do not put private information into your content.',
        'Keep your account safe, and do not try to get around the review or to reach other people’s data. The editor may change, be interrupted or be discontinued, and we cannot promise that nothing will ever be lost, so keep your own copies of your images and texts.',
      ],
    },
    {
      title: '6. Age and responsibility',
      paragraphs: [
        'You must be old enough to accept these terms where you live. If you are not, read them with a parent or guardian, and use the editor only with their permission.',
        'You are responsible for what is made and published with your account. As far as the law allows, the editor is provided as it is, and we are not liable for content made by players. Nothing here limits the rights that the law guarantees you as a consumer.',
      ],
    },
    {
      title: '7. Changes and governing law',
      paragraphs: [
        'We may update these terms. When there is a new version, we will show it to you and ask you to accept it before you use the editor again.',
        'These terms are governed by the law of the country in which the operator of Quorravel is established, without prejudice to the mandatory protections of the country where you live. If one part proves invalid, the rest still applies.',
      ],
    },
  ],
  confirmation:
    'By accepting, I confirm that I have read these terms and will follow them in everything I create.',
  accept: 'I ACCEPT',
  decline: 'I DO NOT ACCEPT',
  scrollHint: 'Read to the end to enable acceptance',
};
