export const deeplinkTexts = {
  invalid: "This link can't be read",
  failed: "The link couldn't be opened",
  failed_description: 'Nothing was changed. Follow it again, or find the place in the app.',
  waiting: 'Opening the link. Waiting for the network…',
  payment: {
    title: "This payment link can't be used",
    unreadable: 'It names no address to pay, or an amount that is none. Ask for a new one.',
    unknown_function: 'It asks for more than a payment. Vornel follows only links that send a coin or a token.',
    unknown_network:
      "It asks for a payment on a network that your wallet doesn't have ({{network}}). Add the network, then follow the link again.",
    unknown_token: "The network doesn't answer, or the link names no token of it. Nothing was sent. Try again later.",
  },
  swap: {
    title: "This swap can't be filled in",
    unknown: "The link names no token on one of your wallet's networks, or the network isn't answering.",
  },
  asset: {
    title: "This token can't be shown",
    unknown: "The link names no token on one of your wallet's networks, or the network isn't answering.",
  },
} as const;
