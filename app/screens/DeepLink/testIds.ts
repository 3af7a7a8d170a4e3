export const DeepLinkModalSelectorsIDs = {
  CONTAINER: 'deep-link-modal',
  CONTINUE_BUTTON: 'deep-link-modal-continue',
  NOT_NOW_BUTTON: 'deep-link-modal-not-now',
  DONT_ASK_AGAIN: 'deep-link-modal-dont-ask-again',
  STORE_LINK: 'deep-link-modal-store-link',
} as const;
