/*
 * Reaches the phone's wallet through a library that each call looks up anew. Without its native
 * module, the wallet is unavailable and has no cards, adding a card gives 'error', and a
 * subscription reports nothing.
 */
import { TurboModuleRegistry } from 'react-native';
import type { PhoneWallet } from './types';

export type { PhoneWallet, PhoneWalletActivation, PhoneWalletAddress, PhoneWalletCard } from './types';

type Library = typeof import('@expensify/react-native-wallet');

/** Builds without Google's SDK lack the native module, and the library throws if it is loaded without it. */
const load = (): Library | undefined =>
  TurboModuleRegistry.get('RNWallet') ? require('@expensify/react-native-wallet') : undefined;

export const phoneWallet: PhoneWallet = {
  isAvailable: async () => (await load()?.checkWalletAvailability()) ?? false,
  async hasCard(lastDigits) {
    const status = await load()?.getCardStatusBySuffix(lastDigits);
    return status !== undefined && status !== 'not found' && status !== 'deactivated';
  },
  async addCard(card) {
    const library = load();
    if (!library) return { status: 'error' };
    const status = await library.addCardToGoogleWallet(card);
    if (status !== 'success') return { status };
    // The card is already added here, so a failure to list the tokens must not turn the success
    // into an error. The result then has no `tokenId`.
    const tokens = await library.listTokens().catch(() => []);
    return { status, tokenId: tokens.find(({ lastDigits }) => lastDigits === card.lastDigits)?.identifier };
  },
  onActivation(listener) {
    const library = load();
    const subscription = library?.addListener('onCardActivated', listener);
    return () => {
      if (subscription) library?.removeListener(subscription);
    };
  },
};
