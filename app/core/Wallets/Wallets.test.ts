/*
 * Imports and removes recovery phrases and private keys in a started, signed-in wallet, and checks
 * that failures and removals leave nothing behind. Several tests take a snapshot with
 * `readWallet`, act, and compare it with a second one. A full disk is imitated by a mock of
 * `fileStorage.write`, which is lifted before the next attempt. Some work goes on after the tested
 * call has settled, so its outcome is polled for.
 */
import type { VornReferralProfile, VornWalletSession } from '@nembra/vorn-protocol';
import { testWallets } from 'local-world/wallets';
import { bytesToHex } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { fileStorage } from '~/platform/file-storage';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { AppLogger } from '~/util/logger';
import { hasStoredVornSession, storeVornSession } from '~/util/vorn/session-storage';
import {
  importNewSecretRecoveryPhrase,
  isDuplicateAccountError,
  isDuplicateMnemonicError,
  removeAccount,
  removeRecoveryPhrase,
} from './index';

const { funded, manyAccounts } = testWallets;
// The key of the first account of `manyAccounts`, as printed in the manuals of local chains.
const PUBLIC_EXAMPLE_KEY = '0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';

let wallet: StartedWallet;
beforeEach(async () => {
  wallet = await startSignedInWallet();
});
afterEach(async () => {
  // The mocks go first, so that a disk that refuses writes does not last into the stop of the
  // wallet.
  vi.restoreAllMocks();
  await wallet.stop();
});

/**
 * The order matters: the tests take index 0 as the first phrase and index 1 as the one they have
 * just imported.
 */
const keyringIds = () => Engine.context.KeyringController.state.keyrings.map(({ metadata }) => metadata.id);

/**
 * Combines the state of three controllers, so that a comparison also finds a remainder that only
 * one of them has kept.
 */
function readWallet() {
  const { AccountsController, AccountTreeController } = Engine.context;
  return {
    keyrings: keyringIds(),
    accounts: AccountsController.listMultichainAccounts().map(({ address }) => address),
    wallets: AccountTreeController.getAccountWalletObjects().map(({ id }) => id),
    selected: AccountsController.getSelectedAccount()?.address,
  };
}

it.each([
  ['a recovery phrase', () => importNewSecretRecoveryPhrase(manyAccounts.recoveryPhrase)],
  ['a private key', () => Authentication.importAccountFromPrivateKey(PUBLIC_EXAMPLE_KEY)],
])('leaves nothing of %s that the disk refuses, and accepts it at the next attempt', async (_, importIt) => {
  const before = readWallet();
  // Refuses every write until `mockRestore`, so the undoing of the import also has to cope with
  // the full disk.
  const write = vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('The disk is full'));
  await expect(importIt()).rejects.toThrow();
  expect(readWallet()).toEqual(before);

  write.mockRestore();
  await importIt();
  // One address fits both cases, because the private key belongs to the first account of this
  // phrase.
  expect(readWallet().selected).toBe(manyAccounts.addresses[0]);
});

it('removes a phrase that the disk has refused after the next unlock when the wallet was locked before', async () => {
  const { KeyringController, MultichainAccountService } = Engine.context;
  const before = readWallet();
  // Taken before the spy is installed, because a later read of the property would give the mock,
  // not the real method.
  const remove = MultichainAccountService.removeMultichainAccountWallet.bind(MultichainAccountService);
  // Locks the wallet at the start of the first removal, so `undoImport` sees its attempt fail in a
  // locked wallet and must wait for the unlock. Later calls reach the real method.
  vi.spyOn(MultichainAccountService, 'removeMultichainAccountWallet').mockImplementationOnce(async (entropySource) => {
    await KeyringController.setLocked();
    await remove(entropySource);
  });
  const write = vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('The disk is full'));
  await expect(importNewSecretRecoveryPhrase(manyAccounts.recoveryPhrase)).rejects.toThrow();

  // The disk must work again before the unlock, because the unlock sets off the second removal,
  // which writes the vault.
  write.mockRestore();
  await KeyringController.submitPassword(funded.password);
  // The import was rejected without waiting for the second removal, so there is no promise to
  // await here.
  await expect.poll(readWallet).toEqual(before);
});

it('distinguishes a phrase that the wallet has from one whose account it has', async () => {
  await Authentication.importAccountFromPrivateKey(PUBLIC_EXAMPLE_KEY);
  const before = readWallet();
  await expect(importNewSecretRecoveryPhrase(funded.recoveryPhrase)).rejects.toSatisfy(isDuplicateMnemonicError);
  // The phrase itself is new to the wallet, but its first account is the one imported by key
  // above.
  await expect(importNewSecretRecoveryPhrase(manyAccounts.recoveryPhrase)).rejects.toSatisfy(isDuplicateAccountError);
  expect(readWallet()).toEqual(before);
});

it('removes a further phrase whose account is selected, and never the first', async () => {
  const before = readWallet();
  await importNewSecretRecoveryPhrase(testWallets.new.recoveryPhrase);
  const [first = '', second = ''] = keyringIds();
  await expect(removeRecoveryPhrase(first)).rejects.toThrow('first recovery phrase');
  await removeRecoveryPhrase(second);
  // The import had selected the new account, so an equal snapshot also proves that the selection
  // went back to the earlier one.
  expect(readWallet()).toEqual(before);
});

it('keeps no VORN token of an account that was removed, and that of the others', async () => {
  await Authentication.importAccountFromPrivateKey(PUBLIC_EXAMPLE_KEY);
  // An import selects its account, so the selected one is the account of the example key.
  const removed = Engine.context.AccountsController.getSelectedAccount()!;
  const wallets = [removed.address, funded.addresses[0]];
  for (const address of wallets) {
    const session = { wallet: address, chainId: 1, refreshToken: `of ${address}` } as VornWalletSession;
    await storeVornSession(session, {} as VornReferralProfile);
  }
  await removeAccount(removed);
  await expect.poll(() => hasStoredVornSession(removed.address, 1)).toBe(false);
  // Read only after the other token has gone, so a deletion that took too many tokens would show.
  expect(await hasStoredVornSession(funded.addresses[0], 1)).toBe(true);
});

it('merges an imported key with the same account of a later phrase, and keeps it without the phrase', async () => {
  const { AccountTreeController, MultichainAccountService } = Engine.context;
  const { recoveryPhrase } = testWallets.new;
  // Index 1 is the second account of the phrase, which explains the group IDs ending in `/1`
  // below.
  const second = mnemonicToAccount(recoveryPhrase, { addressIndex: 1 });
  await importNewSecretRecoveryPhrase(recoveryPhrase);
  const entropySource = keyringIds()[1]!;
  await Authentication.importAccountFromPrivateKey(bytesToHex(second.getHdKey().privateKey!));
  const { id } = Engine.context.AccountsController.getAccountByAddress(second.address)!;
  // Lists every group that holds the account, so an account that is in two groups at once would
  // give two entries.
  const findGroups = () =>
    AccountTreeController.getAccountWalletObjects()
      .flatMap(({ groups }) => Object.values(groups))
      .flatMap((group) => (group.accounts.includes(id) ? [group.id] : []));
  const asImported = findGroups();

  // The first pass creates the group that takes over the imported account. After the second, the
  // account must still be in that group alone, and the group still selected.
  for (const _ of [1, 2]) {
    await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
    expect(findGroups()).toEqual([`entropy:${entropySource}/1`]);
    expect(AccountTreeController.state.selectedAccountGroup).toBe(`entropy:${entropySource}/1`);
  }
  // The phrase takes its groups with it, but the key was also imported on its own, so the account
  // must return to its former group.
  await removeRecoveryPhrase(entropySource);
  expect(findGroups()).toEqual(asImported);
});

it('keeps nothing of a phrase that is removed during the search for its accounts', async () => {
  const before = readWallet();
  // One mock stands for both the callback and the error log, as a search whose phrase disappears
  // may end either way. Its first call shows that the search is over, and only then is the
  // comparison meaningful.
  const searched = vi.fn();
  vi.spyOn(AppLogger, 'error').mockImplementation(searched);
  await importNewSecretRecoveryPhrase(manyAccounts.recoveryPhrase, undefined, searched);
  await removeRecoveryPhrase(keyringIds()[1]!);
  await expect.poll(() => searched).toHaveBeenCalled();
  expect(readWallet()).toEqual(before);
});

it('completes a removal that the disk has refused at the next attempt', async () => {
  await Authentication.importAccountFromPrivateKey(PUBLIC_EXAMPLE_KEY);
  const account = Engine.context.AccountsController.getSelectedAccount()!;
  const write = vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('The disk is full'));
  await expect(removeAccount(account)).rejects.toThrow();

  // Unlike `mockRestore`, this leaves the spy in place, so the writes of the second attempt can be
  // read below. The earlier refusal and its recorded calls are dropped.
  write.mockReset();
  await removeAccount(account);
  const { vault } = Engine.context.KeyringController.state;
  // The key has already left memory at the first attempt, so the account list alone would not show
  // whether the new vault was written. `JSON.stringify` gives the vault the form it has within the
  // written text.
  expect(write.mock.calls.map(([, text]) => text)).toContainEqual(expect.stringContaining(JSON.stringify(vault)));
  expect(readWallet().accounts).not.toContain(account.address);
});
