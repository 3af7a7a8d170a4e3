import { AccountTreeController } from '@nembra/account-tree-controller';
import { AccountsController } from '@nembra/accounts-controller';
import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import type { NetworkClient, NetworkControllerActions } from '@nembra/network-controller';
import { isSameAddress } from '@nembra/primitives';
import { TEST_MNEMONIC, TestRootMessenger } from '@nembra/test-kit';
import { createEncryptor } from '@nembra/vault-encryptor';
import { connectToChain, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { getAccountTreeControllerMessenger } from '~/core/Engine/controllers/account-tree-controller';
import { getAccountsControllerMessenger } from '~/core/Engine/controllers/accounts-controller';
import { getMultichainAccountServiceMessenger } from '~/core/Engine/controllers/multichain-account-service';
import { crypto } from '~/platform/crypto';
import { type FindActiveAddresses, MultichainAccountService } from './index';

const PASSWORD = 'correct horse';
const PHRASE = mnemonicPhraseToBytes(TEST_MNEMONIC);
const OTHER_PHRASE = mnemonicPhraseToBytes(testWallets.new.recoveryPhrase);

let world: LocalWorld;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
});
afterAll(() => world.stop());

/** A wallet with its real keyrings and accounts, on the local chain. */
async function setUp({
  request = requestFromChain,
  findActiveAddresses,
}: {
  request?: (request: object) => Promise<unknown>;
  findActiveAddresses?: FindActiveAddresses;
} = {}) {
  const reports: Error[] = [];
  const root = new TestRootMessenger<KeyringControllerActions | NetworkControllerActions, KeyringControllerEvents>({
    captureException: (error) => reports.push(error as Error),
  });
  root.answer({
    'NetworkController:findNetworkClientIdByChainId': () => 'mainnet',
    'NetworkController:getNetworkClientById': () => ({ provider: { request } }) as NetworkClient,
  });
  const keyrings: KeyringController = new KeyringController({
    messenger: root.createChild('KeyringController'),
    encryptor: createEncryptor({
      crypto,
      derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } },
    }),
    crypto,
    keyringBuilders: createLocalKeyringBuilders({ crypto, getSeed: async () => new Uint8Array(64) }),
    keyringV2Builders: createLocalKeyringV2Builders(),
  });
  const accounts = new AccountsController({ messenger: getAccountsControllerMessenger(root) });
  const tree = new AccountTreeController({ messenger: getAccountTreeControllerMessenger(root) });
  const messenger = getMultichainAccountServiceMessenger(root);
  const service = new MultichainAccountService({ messenger, findActiveAddresses });
  const { entropySource } = await service.createMultichainAccountWallet({
    type: 'restore',
    password: PASSWORD,
    mnemonic: PHRASE,
  });
  await accounts.updateAccounts();
  tree.init();
  await service.init();
  return {
    keyrings,
    accounts,
    tree,
    service,
    entropySource,
    reports,
    names: () =>
      tree
        .getAccountWalletObjects()
        .map(({ metadata, groups }) => [metadata.name, ...Object.values(groups).map((group) => group.metadata.name)]),
  };
}

async function requestFromChain(request: object) {
  const response = await fetch(`${world.url}/chains/1`, {
    method: 'POST',
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, ...request }),
  });
  return (await response.json()).result;
}

it('keeps names, pins, order and the selection through a lock and an unlock', async () => {
  const { keyrings, accounts, tree, service, entropySource } = await setUp();
  const { groupIndex } = await service.createNextMultichainAccountGroup({ entropySource });
  expect(groupIndex).toBe(1);
  await service.createMultichainAccountWallet({ type: 'import', mnemonic: OTHER_PHRASE });
  const [first, second] = Object.values(tree.getAccountWalletObjects()[0]!.groups);
  tree.setAccountGroupName(second!.id, 'Savings');
  tree.setAccountGroupPinned(first!.id, true);
  tree.setSelectedAccountGroup(second!.id);
  const before = { tree: tree.state, accounts: accounts.state };

  await keyrings.setLocked();
  expect({ tree: tree.state, accounts: accounts.state }).toEqual(before);
  await keyrings.submitPassword(PASSWORD);
  await accounts.updateAccounts();
  tree.init();
  await service.init();
  expect({ tree: tree.state, accounts: accounts.state }).toEqual(before);
  expect(accounts.getSelectedAccount().address).toBe(testWallets.manyAccounts.addresses[1]);
});

it('removes a wallet with its phrase, which can then be imported again', async () => {
  const { keyrings, service, names, reports } = await setUp();
  const importWallet = () => service.createMultichainAccountWallet({ type: 'import', mnemonic: OTHER_PHRASE });
  const { entropySource } = await importWallet();
  await expect(importWallet()).rejects.toThrow('This Secret Recovery Phrase has already been imported.');
  expect(names()).toHaveLength(2);

  await service.removeMultichainAccountWallet(entropySource);
  expect(names()).toEqual([['Wallet 1', 'Account 1']]);
  expect(keyrings.state.keyrings).toHaveLength(1);
  expect(() => service.getMultichainAccountWallet({ entropySource })).toThrow('Unknown wallet');
  await importWallet();
  expect(names()).toEqual([
    ['Wallet 1', 'Account 1'],
    ['Wallet 2', 'Account 1'],
  ]);
  expect(reports).toEqual([]);
});

it('removes the phrase when its first account cannot be created', async () => {
  const { keyrings, service } = await setUp();
  const { withKeyringV2 } = keyrings;
  keyrings.withKeyringV2 = () => Promise.reject(new Error('disk full'));
  const importWallet = () => service.createMultichainAccountWallet({ type: 'import', mnemonic: OTHER_PHRASE });
  await expect(importWallet()).rejects.toThrow('disk full');
  expect(keyrings.state.keyrings).toHaveLength(1);
  keyrings.withKeyringV2 = withKeyringV2;
  await importWallet();
});

it('reports no failure for chains that are not running yet', async () => {
  const { service, reports } = await setUp();
  await service.setBasicFunctionality(true);
  expect(reports).toEqual([]);
});

describe('discovery', () => {
  it('stops searching with a node that reports every address as used', async () => {
    const { service, entropySource, names } = await setUp({ request: async () => '0x1' });
    await expect(service.getMultichainAccountWallet({ entropySource }).discoverAccounts()).rejects.toThrow('every');
    expect(names()).toEqual([['Wallet 1', 'Account 1']]);
  });

  it('continues from the results of a search that ran across an unlock', async () => {
    const used = testWallets.manyAccounts.addresses[2].toLowerCase();
    const { service, entropySource } = await setUp({
      request: async (request) => (JSON.stringify(request).toLowerCase().includes(used) ? '0x1' : '0x0'),
    });
    const search = service.getMultichainAccountWallet({ entropySource }).discoverAccounts();
    await service.init();
    await search;
    expect(await service.createNextMultichainAccountGroup({ entropySource })).toMatchObject({ groupIndex: 3 });
  });

  it('finds accounts that were used only on another EVM network, and reports when that could not be checked', async () => {
    let isOffline = true;
    const { service, entropySource, names } = await setUp({
      request: async () => '0x0',
      async findActiveAddresses(addresses) {
        if (isOffline) throw new Error('No line');
        return addresses.filter((address) => isSameAddress(address, testWallets.manyAccounts.addresses[2]));
      },
    });
    await service.setBasicFunctionality(false);
    const wallet = service.getMultichainAccountWallet({ entropySource });
    for (const [accounts, isComplete] of [
      [1, false],
      [3, true],
    ] as const) {
      expect(await wallet.discoverAccounts()).toEqual([]);
      expect(await wallet.searchElsewhere).toBe(isComplete);
      expect(names()[0]).toHaveLength(1 + accounts);
      isOffline = false;
    }
  });

  it('finds the used accounts of a phrase, also behind unused ones', async () => {
    const { service, accounts, names } = await setUp();
    const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
    const addressAt = (addressIndex: number) =>
      mnemonicToAccount(testWallets.new.recoveryPhrase, { addressIndex }).address;
    await chain.setBalance({ address: addressAt(1), value: 1n });
    await chain.setNonce({ address: addressAt(5), nonce: 3 });

    const wallet = await service.createMultichainAccountWallet({ type: 'import', mnemonic: OTHER_PHRASE });
    expect(names()[1]).toEqual(['Wallet 2', 'Account 1']);
    expect(await wallet.discoverAccounts()).toHaveLength(5);
    expect(names()[1]).toEqual(['Wallet 2', ...[1, 2, 3, 4, 5, 6].map((number) => `Account ${number}`)]);
    expect(accounts.getAccountByAddress(addressAt(5))?.options.entropy?.groupIndex).toBe(5);
    expect(await wallet.discoverAccounts()).toEqual([]);
  });
});
