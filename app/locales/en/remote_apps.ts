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
  failed: {
    title: 'Not connected',
    expired: 'This link or code has expired. Make a new one in the app.',
    invalid: "This link or code can't be used. Make a new one in the app.",
    refused: 'The app has called it off. You can connect again from there.',
    timed_out: "The app didn't answer. Check your internet connection, then make a new link or code.",
    unreachable: "The login service isn't answering. Check your internet connection, then start again.",
    wrong_code: 'Another code was typed than the one that your phone showed. Make a new link or code, and try again.',
    unsupported: "It needs a network that isn't in your wallet.",
    network_needed: 'It needs a network that you left out. Connect the app again and keep all networks.',
  },
} as const;
