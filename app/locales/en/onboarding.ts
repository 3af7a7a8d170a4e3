export const onboardingTexts = {
  app_name: 'Vornel',
  title: 'The wallet only\nyou can open.',
  start_exploring_now: 'Create a wallet',
  import_using_srp: 'I already have one',
  success: 'Done',
  your_wallet: 'Your wallet was erased from this phone.',
  step: 'Step {{number}} of {{count}}',
  wallet_exists_title: 'This phone has a wallet',
  wallet_exists_message: 'Unlock it, or reset it before you set up another.',
} as const;
