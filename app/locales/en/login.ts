export const loginTexts = {
  are_you_sure: 'Erase all wallets in Vornel?',
  biometric_authentication_cancelled_button: 'OK',
  biometric_authentication_cancelled_description:
    'Your password has changed. To unlock with your fingerprint or face again, switch it on in the security settings.',
  biometric_authentication_cancelled_title: 'Biometric unlock is off',
  biometric_too_many_attempts: 'Too many attempts. Unlock with your password.',
  cancel: 'Cancel',
  erase_my: 'Yes, erase all wallets',
  forgot_password: 'Forgot password?',
  forgot_password_desc: 'Forgot your password?',
  forgot_password_desc_2:
    'Your password never leaves this phone, so nobody can recover it. If you have your recovery phrase, reset the wallet, import it again and choose a new password.',
  forgot_password_device: 'This phone can still unlock your wallet. Unlock it, then choose a new password.',
  forgot_password_of_login:
    "Nobody can reset it. A phone that still opens this wallet can show its recovery phrase, which you can import here. If you have neither such a phone nor the phrase, the wallet can't be opened again, and you can only create a new one, with another login.",
  hide_password: 'Hide password',
  backup_failed: "Your backup couldn't be opened. Your money is safe. Try again later.",
  backup_unreachable: "The service that keeps your backup isn't answering. Your money is safe. Try again.",
  log_in_again: 'Log in again',
  login_expired:
    "This password doesn't open the wallet here. If you changed it on another phone, log in again, then enter the new one.",
  passkey_failed: "Your passkey didn't open the wallet. Use your password.",
  password: 'Password',
  password_changed: 'Your password was changed on another phone. Enter the new one.',
  password_of_login: 'Enter the password that you chose when you created your wallet with {{provider}}.',
  password_replaced: 'This is your old password. Enter the one that you chose on the other phone.',
  relogin_failed: "The login didn't work",
  relogin_failed_description: 'Log in with the account that you created this wallet with. Your money is safe.',
  social_password: 'Enter your password.',
  wait_minutes: 'Too many wrong passwords. Try again in {{count}} minutes.',
  wait_seconds: 'Too many wrong passwords. Try again in {{count}} seconds.',
  reset_failed: "The wallet couldn't be erased completely. Try again, or restart your phone.",
  reset_wallet: 'Reset wallet',
  reset_wallet_warning:
    "Your accounts, their keys and your contacts are removed from this phone. This can't be undone. Without your recovery phrase, and the keys of imported accounts, your money is lost.",
  reset_wallet_warning_social:
    "Your accounts, their keys and your contacts are removed from this phone. This can't be undone. Your money is lost unless you have either your social login and this wallet's password, or your recovery phrase and the keys of imported accounts.",
  security_alert_desc:
    'This phone has no screen lock or biometrics set up. Unlock with your password, or set one up in the settings of your phone.',
  security_alert_title: 'No screen lock',
  restored_from_backup_button: 'Got it',
  restored_from_backup_content:
    'Your wallet was restored from its backup. Connect hardware wallets again to see them here.',
  restored_from_backup_title: 'Your wallet is up to date',
  seedless_password_outdated_modal_confirm: 'Lock and log in',
  seedless_password_outdated_modal_content:
    'It may have been changed on another phone. Log in with the new password to go on.',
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
