export const relativeTimeTexts = {
  just_now: 'Just now',
  now: 'now',
  minute: '1 minute ago',
  minutes: '{{count}} minutes ago',
  hour: '1 hour ago',
  hours: '{{count}} hours ago',
  day: 'Yesterday',
  days: '{{count}} days ago',
  short_hours: '{{count}}h ago',
  one_day: '1 day ago',
  /** How long something takes. */
  duration: {
    second: '1 second',
    seconds: '{{count}} seconds',
    minute: '1 minute',
    minutes: '{{count}} minutes',
    hour: '1 hour',
    hours: '{{count}} hours',
  },
  /** The remaining time, such as "3d 4h". */
  left: {
    years: '{{count}}y',
    months: '{{count}}mo',
    days: '{{count}}d',
    hours: '{{count}}h',
    minutes: '{{count}}min',
  },
} as const;
