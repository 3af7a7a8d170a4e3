export const remoteAppsTexts = {
  title: 'Connected apps',
  description: 'Apps and sites on other devices, or in other apps, that see your accounts',
  none: 'No app is connected. To connect one, scan the code that it shows, or paste it into the scanner.',
  unverified_names: 'These names are what the apps say of themselves. Vornel cannot check them.',
  check_name:
    "Anyone can use this name. Connect only if you have just scanned the app's code or followed its link yourself.",
  disconnect_app: 'Disconnect {{app}}',
  connected: '{{app}} is already connected',
  connected_description: 'You can go on there.',
  connect_failed: "The app couldn't be connected",
  invalid: 'This code is incomplete or out of date. Get a new one from the app.',
  expired: 'The code has expired. Get a new one from the app.',
  unanswered: "The app didn't answer. Check your internet connection, then get a new code from the app.",
  unsupported: "It needs a network that isn't in your wallet.",
  network_needed: 'It needs a network that you left out. Connect it again and keep all networks.',
} as const;
