export default {
  today: 'Today',
  yesterday: 'Yesterday',
} as const;
