export default {
  title: 'Your recovery phrase',
  introduction: 'These words open your wallet on any phone. Enter your password to see them.',
  seed_phrase_warning_explanation:
    'Never share them. Whoever has your recovery phrase has your money, and Vornel support will never ask for it.',
  reveal_srp_description: 'Keep it on paper, in a place that only you know.',
  password: 'Password',
  warning_incorrect_password: "That password isn't right. Try again.",
  unknown_error: "Your wallet couldn't be opened. Try again.",
  cancel: 'Cancel',
  confirm: 'Confirm',
  done: 'Done',
  text: 'Words',
  qr_code: 'QR code',
  qr_code_label: 'Your recovery phrase as a QR code',
  copy_to_clipboard: 'Copy',
  copied_to_clipboard: 'Copied. The clipboard is emptied in a minute.',
  copy_failed: "The words couldn't be copied",
} as const;
