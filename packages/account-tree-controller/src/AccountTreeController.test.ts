import { AccountsController, getUUIDFromAddressOfNormalAccount } from '@nembra/accounts-controller';
import type { AnyMessenger } from '@nembra/controller-host';
import { type Keyring, type KeyringEntry, KeyringTypes } from '@nembra/keyring-controller';
import { EthScope, SolScope } from '@nembra/primitives';
import { sampleSolanaAccount, stopClock, TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import {
  AccountTreeController,
  type AccountTreeControllerConfig,
  type AccountTreeControllerState,
  isAccountGroupNameUnique,
  toMultichainAccountGroupId,
} from './index';

const clock = stopClock();

const PHRASE = 'phrase-1';
const evmAddress = (number: number) => `0x${number.toString(16).padStart(40, '0')}`;
const idOf = (number: number) => getUUIDFromAddressOfNormalAccount(evmAddress(number));
const groupId = (index: number, phrase = PHRASE) => toMultichainAccountGroupId(`entropy:${phrase}`, index);
const solanaOfGroup = (groupIndex: number) => ({
  ...sampleSolanaAccount,
  options: { entropySource: PHRASE, index: groupIndex, derivationPath: `m/44'/501'/${groupIndex}'/0'` },
});

function phrase(from: number, to: number, id = PHRASE): KeyringEntry {
  const accounts = Array.from({ length: to - from + 1 }, (_, index) => evmAddress(from + index));
  return {
    type: KeyringTypes.hd,
    accounts,
    metadata: { id, name: '' },
    groupIndices: accounts.map((_, index) => index),
  };
}
const importedKeys = (...numbers: number[]): KeyringEntry => ({
  type: KeyringTypes.simple,
  accounts: numbers.map(evmAddress),
  metadata: { id: 'imported', name: '' },
});
const solana: KeyringEntry = {
  type: 'moxel',
  accounts: [sampleSolanaAccount.address],
  metadata: { id: 'solana', name: '' },
};

async function setUp(
  keyrings: KeyringEntry[],
  {
    states = {},
    config,
    accountNames = {},
    solanaGroup = 0,
  }: {
    states?: { accounts?: AccountsController['state']; tree?: Partial<AccountTreeControllerState> };
    config?: AccountTreeControllerConfig;
    accountNames?: Record<number, string>;
    solanaGroup?: number;
  } = {},
) {
  const root = new TestRootMessenger();
  let keyringState = { isUnlocked: true, keyrings };
  const moxelKeyring = { moxelId: 'npm:solana', lookupByAddress: () => solanaOfGroup(solanaGroup) };
  root.answer({
    'KeyringController:getState': () => keyringState,
    'KeyringController:getKeyringsByType': () => [moxelKeyring as unknown as Keyring],
  });
  // Both controllers get the unrestricted messenger: the app's own setup limits what each can call.
  const accounts = new AccountsController({
    messenger: createMessenger(root, 'AccountsController'),
    state: states.accounts,
  });
  const tree = new AccountTreeController({
    messenger: createMessenger(root, 'AccountTreeController'),
    state: states.tree,
    config,
  });
  const heard: [string, ...unknown[]][] = [];
  for (const event of ['accountGroupCreated', 'accountGroupUpdated', 'accountGroupRemoved']) {
    root.subscribe(`AccountTreeController:${event}`, (...[group]: unknown[]) =>
      heard.push([event, (group as { id: string }).id]),
    );
  }
  root.subscribe('AccountTreeController:selectedAccountGroupChange', (...ids: unknown[]) =>
    heard.push(['selected', ...ids]),
  );
  await accounts.updateAccounts();
  for (const [number, name] of Object.entries(accountNames)) accounts.setAccountName(idOf(Number(number)), name);
  tree.init();
  return {
    accounts,
    tree,
    heard,
    names: () =>
      tree.getAccountWalletObjects().flatMap(({ groups }) => Object.values(groups).map((group) => group.metadata.name)),
    setKeyrings(...newKeyrings: KeyringEntry[]) {
      keyringState = { isUnlocked: true, keyrings: newKeyrings };
      root.publishAs('KeyringController:stateChange', ...([keyringState, []] as never));
    },
  };
}

function createMessenger<ClientMessenger extends AnyMessenger>(root: TestRootMessenger, namespace: string) {
  const messenger: AnyMessenger = root.createChild(namespace, {
    actions: [
      'KeyringController:getState',
      'KeyringController:getKeyringsByType',
      'AccountsController:listMultichainAccounts',
      'AccountsController:getAccount',
      'AccountsController:getSelectedMultichainAccount',
      'AccountsController:setSelectedAccount',
    ],
    events: [
      'KeyringController:stateChange',
      'MultichainNetworkController:networkDidChange',
      'MoxelAccountService:accountAssetListUpdated',
      'MoxelAccountService:accountBalancesUpdated',
      'MoxelAccountService:accountTransactionsUpdated',
      'AccountsController:accountsAdded',
      'AccountsController:accountsRemoved',
      'AccountsController:selectedAccountChange',
      'MultichainAccountService:walletStatusChange',
    ],
  });
  return messenger as ClientMessenger;
}

it('arranges the accounts in wallets and groups', async () => {
  const { tree } = await setUp([phrase(1, 2), phrase(5, 5, 'phrase-2'), importedKeys(8, 9), solana]);
  expect(
    tree
      .getAccountWalletObjects()
      .map(({ metadata, groups }) => [
        metadata.name,
        Object.values(groups).map((group) => [group.metadata.name, group.accounts]),
      ]),
  ).toEqual([
    [
      'Wallet 1',
      [
        ['Account 1', [idOf(1), sampleSolanaAccount.id]],
        ['Account 2', [idOf(2)]],
      ],
    ],
    ['Wallet 2', [['Account 1', [idOf(5)]]]],
    [
      'Imported accounts',
      [
        ['Imported account 1', [idOf(8)]],
        ['Imported account 2', [idOf(9)]],
      ],
    ],
  ]);
  expect(tree.getAccountsFromSelectedAccountGroup({ scopes: [SolScope.Mainnet] })).toMatchObject(
    [sampleSolanaAccount.id].map((id) => ({ id })),
  );
  expect(tree.getAccountFromSelectedAccountGroup(EthScope.Mainnet)?.id).toBe(idOf(1));
  expect(() => tree.getAccountFromSelectedAccountGroup('mainnet' as never)).toThrow('Invalid CAIP-2 chain ID: mainnet');
});

it('keeps names, flags, order and selection through a restart', async () => {
  const first = await setUp([phrase(1, 3), importedKeys(8)]);
  first.tree.setAccountGroupName(groupId(1), ' Savings ');
  first.tree.setAccountGroupPinned(groupId(2), true);
  first.tree.setAccountGroupHidden(groupId(0), true);
  first.tree.setAccountWalletName(`entropy:${PHRASE}`, 'Mine');
  await clock.advance(1_000);
  first.tree.setSelectedAccountGroup(groupId(1));
  const stored = JSON.parse(JSON.stringify({ accounts: first.accounts.state, tree: first.tree.state }));

  const { tree, accounts, heard } = await setUp([phrase(1, 3), importedKeys(8)], {
    states: stored,
    config: { isPinnedAccount: () => true },
  });
  expect(tree.state).toEqual(first.tree.state);
  expect(accounts.getSelectedAccount().id).toBe(idOf(2));
  expect(heard).toEqual([['selected', groupId(1), groupId(1)]]);
  expect(tree.state.accountGroupsMetadata[groupId(0)]?.name).toEqual({ value: 'Account 1', lastUpdatedAt: 0 });
  expect(tree.state.accountGroupsMetadata[groupId(1)]?.name?.lastUpdatedAt).toBeGreaterThan(0);
});

it('keeps the default names of the other wallets when one is removed, and gives none of them to a new wallet', async () => {
  const [one, two, three] = [phrase(1, 1), phrase(2, 2, 'phrase-2'), phrase(3, 3, 'phrase-3')];
  const first = await setUp([one, two, three]);
  first.setKeyrings(one, three);
  const stored = JSON.parse(JSON.stringify({ accounts: first.accounts.state, tree: first.tree.state }));

  const { tree, setKeyrings } = await setUp([one, three], { states: stored });
  const names = () => tree.getAccountWalletObjects().map(({ metadata }) => metadata.name);
  expect(names()).toEqual(['Wallet 1', 'Wallet 3']);
  setKeyrings(one, three, phrase(4, 4, 'phrase-4'));
  expect(names()).toEqual(['Wallet 1', 'Wallet 3', 'Wallet 4']);
});

it('lets the stored group selection decide which account signs', async () => {
  const { accounts, tree } = await setUp([phrase(1, 2)]);
  const otherAccounts = { ...accounts.state.internalAccounts, selectedAccount: idOf(2) };
  const restarted = await setUp([phrase(1, 2)], {
    states: { accounts: { ...accounts.state, internalAccounts: otherAccounts }, tree: tree.state },
  });
  expect(restarted.tree.getSelectedAccountGroup()).toBe(groupId(0));
  expect(restarted.accounts.getSelectedAccount().id).toBe(idOf(1));
});

it('keeps its selection and the account selection together', async () => {
  const { accounts, tree, heard } = await setUp([phrase(1, 3)]);
  heard.length = 0;
  tree.setSelectedAccountGroup(groupId(2));
  expect(accounts.getSelectedAccount().id).toBe(idOf(3));
  await clock.advance(5);
  accounts.setSelectedAccount(idOf(2));
  expect(tree.getSelectedAccountGroup()).toBe(groupId(1));
  tree.setSelectedAccountGroup(groupId(1));
  expect(heard).toEqual([
    ['selected', groupId(2), groupId(0)],
    ['selected', groupId(1), groupId(2)],
  ]);
  expect(() => tree.setSelectedAccountGroup(groupId(7))).toThrow('No accounts found in group');
  expect(tree.getSelectedAccountGroup()).toBe(groupId(1));
});

it('adds new accounts, and drops removed ones with their names and flags', async () => {
  const { accounts, tree, heard, names, setKeyrings } = await setUp([phrase(1, 1), importedKeys(8)]);
  heard.length = 0;
  setKeyrings(phrase(1, 4), importedKeys(8), solana);
  expect(names()).toEqual(['Account 1', 'Account 2', 'Account 3', 'Account 4', 'Imported account 1']);
  expect(heard).toEqual([
    ['accountGroupCreated', groupId(1)],
    ['accountGroupCreated', groupId(2)],
    ['accountGroupCreated', groupId(3)],
    ['accountGroupUpdated', groupId(0)],
  ]);

  const importedGroup = tree.getAccountContext(idOf(8))!.groupId;
  await clock.advance(1);
  tree.setSelectedAccountGroup(groupId(3));
  await clock.advance(1);
  tree.setSelectedAccountGroup(importedGroup);
  heard.length = 0;
  setKeyrings(phrase(1, 4), solana);
  expect(heard).toEqual([
    ['accountGroupRemoved', importedGroup],
    ['selected', groupId(3), importedGroup],
  ]);
  expect(accounts.getSelectedAccount().id).toBe(idOf(4));
  expect(Object.keys(tree.state.accountTree.wallets)).toEqual([`entropy:${PHRASE}`]);
  expect(tree.state.accountGroupsMetadata).not.toHaveProperty([importedGroup]);

  setKeyrings();
  expect(tree.state).toMatchObject({
    accountTree: { wallets: {} },
    selectedAccountGroup: '',
    accountGroupsMetadata: {},
    accountWalletsMetadata: {},
  });
});

it.each([
  { sibling: 'My account 7', next: 'Account 8' },
  { sibling: 'Accounts 7', next: 'Account 3' },
  { sibling: 'account 7 ', next: 'Account 3' },
  { sibling: 'Account 9007199254740992', next: 'Account 3' },
  { sibling: 'Account 3', next: 'Account 4' },
])('after "$sibling" comes "$next"', async ({ sibling, next }) => {
  const { tree, names, setKeyrings } = await setUp([phrase(1, 2)]);
  tree.setAccountGroupName(groupId(1), sibling);
  setKeyrings(phrase(1, 3));
  expect(names()).toEqual(['Account 1', sibling, next]);
});

it('numbers the accounts of a phrase by their place, though the third is found on Solana before the second', async () => {
  const { names, setKeyrings } = await setUp([phrase(1, 1)], { solanaGroup: 2 });
  setKeyrings(phrase(1, 1), solana);
  expect(names()).toEqual(['Account 1', 'Account 3']);
  setKeyrings(phrase(1, 3), solana);
  expect(names()).toEqual(['Account 1', 'Account 2', 'Account 3']);
});

it('gives no two groups of a wallet the same name', async () => {
  const { tree, names } = await setUp([phrase(1, 3), phrase(5, 5, 'phrase-2')], {
    accountNames: { 1: 'Savings', 2: 'Savings' },
  });
  expect(names()).toEqual(['Savings', 'Savings (2)', 'Account 3', 'Account 1']);
  expect(() => tree.setAccountGroupName(groupId(2), ' Savings ')).toThrow('name already exists');
  tree.setAccountGroupName(groupId(0, 'phrase-2'), 'Savings');
  tree.setAccountGroupName(groupId(2), 'Savings', true);
  expect(names()).toEqual(['Savings', 'Savings (2)', 'Savings (3)', 'Savings']);
  expect(isAccountGroupNameUnique(tree.state, groupId(2), 'Savings')).toBe(false);
  expect(() => isAccountGroupNameUnique(tree.state, groupId(9), 'Savings')).toThrow('Account group not found in tree');
  expect(() => tree.setAccountGroupPinned(groupId(9), true)).toThrow('Account group not found in tree');
});

it('builds the tree once, and again after its state was cleared', async () => {
  const { tree, heard } = await setUp([phrase(1, 2)]);
  tree.setAccountGroupName(groupId(0), 'Mine');
  tree.init();
  expect(heard.filter(([event]) => event === 'selected')).toHaveLength(1);
  tree.clearState();
  expect(tree.getAccountContext(idOf(1))).toBeUndefined();
  tree.init();
  expect(tree.getAccountGroupObject(groupId(0))?.metadata.name).toBe('Account 1');
  expect(tree.getSelectedAccountGroup()).toBe(groupId(0));
});
