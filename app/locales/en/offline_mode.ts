export const offlineModeTexts = {
  title: "You're offline",
  description:
    'Your money is safe. Until the connection is back, you see the last known amounts and nothing can be sent.',
  still_offline: 'There is still no connection.',
  try_again: 'Try again',
  go_on: 'Continue offline',
  blocked_title: "This network's RPC address doesn't serve your region",
  blocked_description:
    'Your money is safe. To use this network from here, choose another RPC address for it in the list of networks.',
} as const;
