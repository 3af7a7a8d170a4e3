export const perpsTexts = {
  today: 'Today',
  yesterday: 'Yesterday',
} as const;
