export const manualBackupStep1Texts = {
  title: 'Write down these {{count}} words',
  description: 'On paper, in this order.\nWhoever has them has your money.',
  continue: 'I wrote them down',
  remind_me_later: 'Remind me later',
  password_title: 'Enter your password',
  password_description: 'Then you see your recovery phrase.',
  skip_title: 'Skip the backup?',
  skip_description: 'Without your recovery phrase, a lost phone or a forgotten password means lost money.',
  skip_acknowledgement: 'I understand that nobody can recover my wallet.',
  skip_confirm: 'Skip',
  skip_cancel: 'Back up now',
} as const;
