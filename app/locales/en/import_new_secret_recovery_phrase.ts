export const importNewSecretRecoveryPhraseTexts = {
  backup_failed: "The service that keeps your backup isn't answering. Nothing was changed. Try again.",
  backup_failed_title: "It couldn't be backed up",
  description:
    'Its accounts join your list as another wallet. The phrase stays on this phone. Keep your copy: no other phrase brings these accounts back.',
  description_social:
    'Its accounts join your list as another wallet. The phrase is sealed with your password and backed up behind your login.',
  discovered: 'More accounts found: {{count}}',
  error_duplicate_account: "You have this phrase's first account already. Remove that account, then import the phrase.",
  error_duplicate_srp: 'You have this recovery phrase already',
  error_message: 'Nothing was changed. Try again.',
  error_title: "The phrase wasn't imported",
  invalid_qr_code_message: 'Scan a code that holds a recovery phrase.',
  invalid_qr_code_title: 'This code is empty',
  login_ended: 'Your login has ended. Nothing was changed. Log in again in the security settings, then import it anew.',
  paste: 'Paste',
  success_2: 'imported',
  title: 'Import a recovery phrase',
} as const;
