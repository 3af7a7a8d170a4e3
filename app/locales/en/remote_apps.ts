export const remoteAppsTexts = {
  connect_failed: "The app couldn't be connected",
  invalid: 'This code is incomplete or out of date. Get a new one from the app.',
  expired: 'The code has expired. Get a new one from the app.',
  unanswered: "The app didn't answer. Check your internet connection, then get a new code from the app.",
  unsupported: "It needs a network that isn't in your wallet.",
  network_needed: 'It needs a network that you left out. Connect it again and keep all networks.',
} as const;
