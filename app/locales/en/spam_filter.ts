export const spamFilterTexts = {
  title: 'This site keeps asking',
  description: '{{site}} has sent several requests that you turned down. You can stop it for now.',
  block: 'Block for a minute',
  go_on: 'Let it ask',
  got_it: 'Got it',
  site_blocked_title: 'Site blocked',
  site_blocked_description: "For a minute it can't ask you for anything. Close its page if you don't trust it.",
} as const;
