export const relativeTimeTexts = {
  just_now: 'Just now',
  now: 'now',
  minute: '1 minute ago',
  minutes: '{{count}} minutes ago',
  hour: '1 hour ago',
  hours: '{{count}} hours ago',
  day: 'Yesterday',
  days: '{{count}} days ago',
  /** The remaining time, such as "3d 4h". */
  left: {
    years: '{{count}}y',
    months: '{{count}}mo',
    days: '{{count}}d',
    hours: '{{count}}h',
    minutes: '{{count}}min',
  },
} as const;
