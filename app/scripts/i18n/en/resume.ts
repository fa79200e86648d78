/**
 * English texts for the choice between a saved game and a new one. Campaign and survival have
 * their own titles and names but share the question, the buttons and the notice about an
 * unreadable save.
 */
export const resume = {
  'resume.campaignTitle': 'PLAY CAMPAIGN',
  'resume.survivalTitle': 'PLAY SURVIVAL',
  'resume.campaignName': 'Campaign',
  'resume.survivalName': 'Survival',
  'resume.savedGame': 'Saved game',
  'resume.question':
    'You have an unfinished game. Would you like to continue where you left off or start a new one?',
  'resume.unreadable':
    'Your saved game can no longer be read. It has been set aside, and a new one can begin.',
  'resume.new': 'New',
  'resume.continue': 'Continue',
  'resume.preview': 'Preview of the saved game',
  'resume.points': 'points',
  'resume.close': 'Back',
} as const;
