export const loginTexts = {
  are_you_sure: 'Erase this wallet?',
  biometric_authentication_cancelled_button: 'OK',
  biometric_authentication_cancelled_description:
    'Your password has changed. To unlock with your fingerprint or face again, switch it on in the security settings.',
  biometric_authentication_cancelled_title: 'Biometric unlock is off',
  biometric_too_many_attempts: 'Too many attempts. Unlock with your password.',
  cancel: 'Cancel',
  erase_my: 'Yes, erase my wallet',
  forgot_password: 'Forgot password?',
  forgot_password_desc: 'Forgot your password?',
  forgot_password_desc_2:
    'Your password never leaves this phone, so nobody can recover it. If you have your recovery phrase, reset the wallet, import it again and choose a new password.',
  hide_password: 'Hide password',
  password: 'Password',
  reset_failed: "The wallet couldn't be erased completely. Try again, or restart your phone.",
  reset_wallet: 'Reset wallet',
  reset_wallet_warning:
    "Your accounts, their keys and your contacts are removed from this phone. This can't be undone. Without your recovery phrase, and the keys of imported accounts, your money is lost.",
  security_alert_desc:
    'This phone has no screen lock or biometrics set up. Unlock with your password, or set one up in the settings of your phone.',
  security_alert_title: 'No screen lock',
  restored_from_backup_button: 'Got it',
  restored_from_backup_content:
    'Your password has changed many times since you last opened this phone, so your wallet was restored from its backup. Connect hardware wallets again to see them here.',
  restored_from_backup_title: 'Your wallet is up to date',
  seedless_password_outdated_modal_confirm: 'Lock and log in',
  seedless_password_outdated_modal_content: 'It may have been on another phone. Log in with the new password to go on.',
  seedless_password_outdated_modal_title: 'Your password has changed',
  show_password: 'Show password',
  title: 'Welcome back',
  unlock_button: 'Unlock',
  unlock_with_face: 'Unlock with face',
  unlock_with_fingerprint: 'Unlock with fingerprint',
  unlock_with_passcode: 'Unlock with screen lock',
  invalid_password: 'Incorrect password, try again.',
  unlock_prompt_cancel: 'Use password',
  unlock_prompt_title: 'Unlock your wallet',
} as const;
