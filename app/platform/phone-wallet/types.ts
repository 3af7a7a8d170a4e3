/** Where the cardholder lives, as the phone's wallet wants it. */
export type PhoneWalletAddress = {
  name: string;
  addressOne: string;
  addressTwo?: string;
  locality: string;
  administrativeArea: string;
  postalCode: string;
  countryCode: string;
  /** With "+" and the country's digits. */
  phoneNumber: string;
};

export type PhoneWalletCard = {
  /** The issuer's secret for this one card, which the phone's wallet alone can read. */
  opaquePaymentCard: string;
  /** Such as VISA. */
  network: string;
  cardHolderName: string;
  lastDigits: string;
  userAddress: PhoneWalletAddress;
};

export type PhoneWalletActivation = { tokenId?: string; status: 'activated' | 'canceled' };

/** The phone's own wallet, with which its owner pays at a till. */
export type PhoneWallet = {
  /** Not on a phone without one, nor in a build without the library that reaches it. */
  isAvailable(): Promise<boolean>;
  /** Whether a card with these last digits is there already. */
  hasCard(lastDigits: string): Promise<boolean>;
  /** Shows the card to the phone's owner, who takes it or not. Gives the wallet's id for it. */
  addCard(card: PhoneWalletCard): Promise<{ status: 'success'; tokenId?: string } | { status: 'canceled' | 'error' }>;
  /** Tells of cards that the wallet takes or drops later. Returns the way to stop. */
  onActivation(listener: (activation: PhoneWalletActivation) => void): () => void;
};
