import type { TestWallet } from 'local-world/wallets';
import { english, generateMnemonic, mnemonicToAccount } from 'viem/accounts';

/** Creates a wallet that no other test uses, for tests whose money account must not receive anything from others. */
export function createOwnWallet(): TestWallet {
  const recoveryPhrase = generateMnemonic(english);
  return { recoveryPhrase, password: 'own-wallet-password', addresses: [mnemonicToAccount(recoveryPhrase).address] };
}
