/**
 * English messages for a refused image and a locked editor. The code that shows them must fill in
 * {count}, {max} and {date}, and translations must keep these names.
 */
export const imageModeration = {
  'imageModeration.rejectedTitle': 'Image not accepted',
  'imageModeration.blockedTitle': 'Editor temporarily locked',
  'imageModeration.unavailable':
    'Image safety review is temporarily unavailable. Please try again in a moment.',
  'imageModeration.strikes': '{count} of {max} active warnings',
  'imageModeration.blocked':
    'Level Editor access is locked until {date}. Safety warnings expire automatically after three months.',
  'imageModeration.ok': 'Got it',
} as const;
