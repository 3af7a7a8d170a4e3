import type { TestWallet } from 'local-world/wallets';
import { english, generateMnemonic, mnemonicToAccount } from 'viem/accounts';

/** Creates a wallet that no other test uses or pays, for tests that need an empty one. */
export function createOwnWallet(): TestWallet {
  const recoveryPhrase = generateMnemonic(english);
  return { recoveryPhrase, password: 'own-wallet-password', addresses: [mnemonicToAccount(recoveryPhrase).address] };
}
