export const importFromSeedTexts = {
  title: 'Enter your recovery phrase',
  description: 'Type the words in order, or paste them all at once.',
  paste: 'Paste',
  scan: 'Scan a QR code',
  nothing_to_paste: "There's nothing to paste.",
  invalid_qr_code: "That code isn't a recovery phrase.",
  continue: 'Continue',
  import_button: 'Import wallet',
  passcode_title: 'Security Alert',
  passcode_message:
    'In order to proceed, you need to turn Passcode on or any biometrics authentication method supported in your device (FaceID, TouchID or Fingerprint)',
  phrase_label: 'Recovery phrase',
  phrase_placeholder: 'Put a space between the words',
  word_label: 'Word {{number}}',
  unknown_word: "Word {{number}} isn't a recovery word.",
  invalid_seed_phrase: "These words aren't a recovery phrase. Check each word and their order.",
  seed_phrase_length_error: 'A recovery phrase has 12, 15, 18, 21 or 24 words',
} as const;
