/*
 * Checks that adding many accounts pauses between derivations, and that a wipe during such a pause
 * ends the work with an error.
 */
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { crypto } from '~/platform/crypto';
import { HdKeyring, mnemonicPhraseToBytes } from '../index';

afterEach(() => vi.restoreAllMocks());

async function openOnSlowPhone(): Promise<HdKeyring> {
  const keyring = new HdKeyring({ crypto });
  await keyring.deserialize({ mnemonic: mnemonicPhraseToBytes(TEST_MNEMONIC) });
  let now = 0;
  // Each reading of the clock is 5 ms later than the last, so even quick derivations seem slow.
  vi.spyOn(Date, 'now').mockImplementation(() => (now += 5));
  return keyring;
}

it('lets other tasks run between the derivation of accounts', async () => {
  const keyring = await openOnSlowPhone();
  const { addresses } = testWallets.manyAccounts;
  // Set before the derivation starts: without pauses, this timer would fire only afterwards and
  // count all the addresses.
  const madeByThen = new Promise<number>((resolve) => setTimeout(() => resolve(keyring.getGroupIndices().length)));
  expect(await keyring.addAccounts(addresses.length)).toEqual(addresses);
  expect(await madeByThen).toBeLessThan(addresses.length);
});

it('stops deriving when it is wiped meanwhile', async () => {
  const keyring = await openOnSlowPhone();
  // The next derivation then finds no secrets and throws.
  setTimeout(() => keyring.wipe());
  await expect(keyring.addAccounts(20)).rejects.toThrow(/locked/i);
});
