/** What an interface was made for. */
export const ContentType = {
  Insight: 'Insight',
  Dialog: 'Dialog',
  Notification: 'Notification',
  HomePage: 'HomePage',
} as const;
export type ContentType = (typeof ContentType)[keyof typeof ContentType];
