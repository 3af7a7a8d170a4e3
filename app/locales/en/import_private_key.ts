export const importPrivateKeyTexts = {
  cta_text: 'Import',
  description: 'Its account joins your list. The key stays on this phone.',
  description_social:
    'Its account joins your list. The key is sealed with your password and backed up behind your login.',
  done: 'Done',
  error_empty_message: 'Enter or scan a private key first.',
  error_message: "Check that it is a private key of 64 characters, and that you don't have its account already.",
  error_title: "The key wasn't imported",
  label: 'Private key',
  not_in_phrase: "Your recovery phrase doesn't bring this account back. Keep a copy of its key in a safe place.",
  placeholder: 'Paste or type the private key',
  scan: 'Scan a QR code',
  success_title: 'Account imported',
  title: 'Import a private key',
} as const;
