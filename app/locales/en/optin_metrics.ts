export const optinMetricsTexts = {
  title: 'Help us improve Vornel?',
  description: 'Usage data shows us what to fix. Your wallet works the same either way.',
  shared_title: 'What you would share',
  shared_screens: 'Which screens and features you use, this setup included',
  shared_errors: 'Errors, and how long things take',
  shared_device: 'Your kind of phone, language and app version',
  never_title: 'What never leaves this phone',
  never_secrets: 'Your recovery phrase and private keys',
  never_password: 'Your password',
  agree: 'Share usage data',
  decline: 'No thanks',
} as const;
