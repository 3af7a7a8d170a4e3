export const restoreWalletTexts = {
  migration_description:
    "Some settings couldn't be taken over from the last version. Unlock your wallet and check your accounts, networks and contacts.",
  damaged_description:
    "Part of what Vornel stores on this phone can't be read any more and begins anew. Your keys are safe. Unlock your wallet and check your accounts, networks and contacts.",
  migration_title: "The update didn't finish",
  damaged_title: 'Some settings were damaged',
  needed_action: 'Restore wallet',
  needed_description:
    'The file that holds your keys is damaged. This phone has a copy of it, and your money is safe. Restore the wallet from that copy.',
  needed_title: 'Your wallet needs to be restored',
  reset_description:
    "The copy of your keys on this phone can't be used. Try again. If that doesn't help, reset the wallet and import it with your recovery phrase.",
  reset_title: "Your wallet couldn't be restored",
  restored_action: 'Continue',
  restored_description:
    'Unlock it with your password. Then check that you still have your recovery phrase written down: it brings your wallet back on any phone.',
  restored_title: 'Your wallet is restored',
  try_again: 'Try again',
} as const;
