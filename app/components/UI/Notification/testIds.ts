export const BaseNotificationTestIds = { CONTAINER: 'toast' } as const;
