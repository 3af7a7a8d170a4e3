/** The cardholder's address, in the form of the phone's wallet. */
export type PhoneWalletAddress = {
  name: string;
  addressOne: string;
  addressTwo?: string;
  locality: string;
  administrativeArea: string;
  postalCode: string;
  countryCode: string;
  /** With "+" and the country code. */
  phoneNumber: string;
};

export type PhoneWalletCard = {
  /** The issuer's encrypted card data, which only the phone's wallet can read. */
  opaquePaymentCard: string;
  /** The payment network, such as VISA. */
  network: string;
  cardHolderName: string;
  lastDigits: string;
  userAddress: PhoneWalletAddress;
};

export type PhoneWalletActivation = { tokenId?: string; status: 'activated' | 'canceled' };

/** The phone's own wallet for contactless payments. */
export type PhoneWallet = {
  /** False if the phone has no such wallet, or the build lacks the library for it. */
  isAvailable(): Promise<boolean>;
  /** Whether the phone's wallet already has a card with these last digits. */
  hasCard(lastDigits: string): Promise<boolean>;
  /** Asks the user to add the card. `tokenId` is the card's id in the phone's wallet. */
  addCard(card: PhoneWalletCard): Promise<{ status: 'success'; tokenId?: string } | { status: 'canceled' | 'error' }>;
  /** Reports cards that are activated or rejected later. Returns a function that unsubscribes the listener. */
  onActivation(listener: (activation: PhoneWalletActivation) => void): () => void;
};
