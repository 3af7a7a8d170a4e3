export const startupTexts = {
  failed_title: "The wallet couldn't be opened",
  failed_description:
    "Your phone didn't answer in time. Your money is safe and nothing has been changed. Try again, or restart your phone.",
  lost_title: 'The keys on this phone are damaged',
  lost_description:
    "The file that holds your keys can't be read any more, and this phone has no copy of it. Your money is still on its networks. To get back to it, erase this wallet and import it from your recovery phrase.",
  lost_description_social:
    "The file that holds your keys can't be read any more, and this phone has no copy of it. Your money is still on its networks. To get back to it, erase this wallet and restore it with your social login and the wallet's password.",
  erase_and_import: 'Erase and import again',
  retry: 'Try again',
} as const;
