/*
 * Simulates the phone's wallet in the settings of the simulated phone. A card is just its last
 * digits in `walletCards`, and `owner` decides how the user answers.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { PhoneWallet, PhoneWalletActivation } from './types';

export type { PhoneWallet, PhoneWalletActivation, PhoneWalletAddress, PhoneWalletCard } from './types';

const listeners = new Set<(activation: PhoneWalletActivation) => void>();

export const phoneWallet: PhoneWallet = {
  isAvailable: async () => simulatedPhone.settings.hasWallet,
  hasCard: async (lastDigits) => simulatedPhone.settings.walletCards.includes(lastDigits),
  async addCard({ lastDigits }) {
    const { owner, walletCards } = simulatedPhone.settings;
    if (owner === 'cancels') return { status: 'canceled' };
    if (owner === 'refuses') return { status: 'error' };
    simulatedPhone.set({ walletCards: [...walletCards, lastDigits] });
    const tokenId = `token-${lastDigits}`;
    // Listeners are called before `addCard` resolves, with the same id: the digits 4242 give
    // `token-4242` in both places.
    for (const listener of listeners) listener({ status: 'activated', tokenId });
    return { status: 'success', tokenId };
  },
  onActivation(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
