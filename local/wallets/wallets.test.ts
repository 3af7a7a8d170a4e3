import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync, validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english';
import { hdKeyToAccount } from 'viem/accounts';
import { expect, it } from 'vitest';
import { testWallets } from '.';

it.each(Object.entries(testWallets))('%s: the addresses belong to the recovery phrase', (_name, wallet) => {
  const { recoveryPhrase, addresses } = wallet;
  expect(validateMnemonic(recoveryPhrase, wordlist)).toBe(true);
  const root = HDKey.fromMasterSeed(mnemonicToSeedSync(recoveryPhrase));
  expect(addresses.map((_, addressIndex) => hdKeyToAccount(root, { addressIndex }).address)).toEqual(addresses);
});
