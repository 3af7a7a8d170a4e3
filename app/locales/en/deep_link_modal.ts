export const deepLinkModalTexts = {
  /** Each destination ends this sentence. */
  opens: {
    sentence: 'It opens {{destination}}. Nothing is paid, signed or connected by that.',
    home: 'a page of your wallet',
    onboarding: 'the setup of a new wallet',
    privacy: 'your security and privacy settings',
    send: 'a payment, for you to check first',
    swap: 'a swap, for you to check first',
    batch_sell: 'a sale of several tokens, for you to check first',
    asset: 'the page of a token',
    nft: 'your NFTs',
    wc: 'a request to connect an app, for you to answer',
    corvel: 'our web page about protected transactions',
    dapp: 'a web page in the browser',
  },
  public: { title: 'Follow this link?' },
  private: { title: 'Follow this link from Vornel?' },
  invalid: {
    title: "This link doesn't work",
    description: 'It may be damaged, changed on its way, or made for a newer version of the app.',
    update_to_store_link: 'Update Vornel',
    well_take_you_to_right_place: "and we'll take you to the right place.",
  },
  unsupported: {
    title: "Vornel can't open this link",
    description: 'It is for something that this version of the app does not have.',
  },
  continue: 'Continue',
  not_now: 'Not now',
  go_home: 'Go to your wallet',
  dont_ask_again: "Don't ask again for links from Vornel",
} as const;
