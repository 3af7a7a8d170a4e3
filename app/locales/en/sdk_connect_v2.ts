export const sdkConnectV2Texts = {
  not_found: {
    title: 'This app is no longer connected',
    description: 'Go back to it and connect your wallet again.',
  },
  otp: {
    title: 'Your one-time code',
    where: 'Type it in {{app}}, where you started the connection.',
    where_nameless: 'Type it where you started the connection.',
    spoken_code: 'Code {{code}}',
    time_left: '{{seconds}} s left',
    expired: 'The code has expired',
    notice: 'Never tell it to anybody. No one from Vornel will ask for it.',
    close: 'Call it off',
  },
  agentic_cli_dashboard_webview: {
    title: 'Log in the command line',
    load_error: "The page couldn't be opened. Check your internet connection, then log in again from the command line.",
    closed_error: 'The login was closed. Start it again from the command line.',
    failed: 'Not logged in',
  },
  agentic_cli_approval: {
    title: 'Approve an operation',
    load_error: "The page couldn't be opened",
    load_error_description: 'Nothing was approved. Check your internet connection and try again.',
    submit_error: "That didn't work",
    submit_error_description: 'Nothing was approved. Start again from the command line.',
    try_again: 'Try again',
  },
  link_destination: 'a connection to another app, which then asks for your accounts',
  approval_destination: 'a page on which you can approve what the command line wants to do',
} as const;
