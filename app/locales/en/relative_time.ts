export const relativeTimeTexts = {
  just_now: 'Just now',
  now: 'now',
  minute: '1 minute ago',
  minutes: '{{count}} minutes ago',
  hour: '1 hour ago',
  hours: '{{count}} hours ago',
  day: 'Yesterday',
  days: '{{count}} days ago',
} as const;
