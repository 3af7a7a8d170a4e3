import {
  type KeyringControllerState,
  type KeyringEntry,
  KeyringTypes,
  KeyringV1Adapter,
} from '@nembra/keyring-controller';
import { EthScope, type InternalAccount, SolScope } from '@nembra/primitives';
import {
  sampleAccount,
  sampleSolanaAccount,
  stopClock,
  TEST_ENTROPY_SOURCE,
  TestRootMessenger,
  type TestRootMessengerOf,
} from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  AccountsController,
  type AccountsControllerMessenger,
  type AccountsControllerState,
  EMPTY_ACCOUNT,
  getUUIDFromAddressOfNormalAccount,
} from './index';

const clock = stopClock();

const [first, second, third] = [
  '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266',
  '0x70997970C51812dc3A010C7d01b50e0d17dc79C8',
  '0x3C44CdDdB6a900fa2b585dd299e03d12FA4293BC',
] as const;
const imported = '0x90F79bf6EB2c4f870365E785982E1f101E93b906';
const hdKeyring = (...accounts: string[]): KeyringEntry => ({
  ...entry(KeyringTypes.hd, accounts, TEST_ENTROPY_SOURCE),
  groupIndices: accounts.map((_, index) => index),
});

function entry(type: string, accounts: string[], id = type): KeyringEntry {
  return { type, accounts, metadata: { id, name: '' } };
}

function setUp({
  state,
  keyrings = [hdKeyring(first)],
  solanaAccounts = [sampleSolanaAccount],
}: {
  state?: AccountsControllerState;
  keyrings?: KeyringEntry[];
  solanaAccounts?: InternalAccount[];
} = {}) {
  const root: TestRootMessengerOf<AccountsControllerMessenger> = new TestRootMessenger();
  const solanaKeyring = new KeyringV1Adapter({
    moxelId: 'npm:solana',
    lookupByAddress: (address: string) => solanaAccounts.find((account) => account.address === address),
  } as never);
  let keyringState: KeyringControllerState = { isUnlocked: true, keyrings };
  root.answer({
    'KeyringController:getState': () => keyringState,
    'KeyringController:getKeyringsByType': () => [solanaKeyring],
  });
  const messenger = root.createChild('AccountsController', {
    actions: ['KeyringController:getState', 'KeyringController:getKeyringsByType'],
    events: [
      'KeyringController:stateChange',
      'MultichainNetworkController:networkDidChange',
      'MoxelAccountService:accountAssetListUpdated',
      'MoxelAccountService:accountBalancesUpdated',
      'MoxelAccountService:accountTransactionsUpdated',
    ],
  });
  const controller = new AccountsController({ messenger, state });
  const heard: string[] = [];
  for (const event of [
    'accountsAdded',
    'accountsRemoved',
    'selectedEvmAccountChange',
    'selectedAccountChange',
  ] as const) {
    root.subscribe(`AccountsController:${event}`, () => heard.push(event));
  }
  return {
    root,
    controller,
    heard,
    setKeyrings(...newKeyrings: KeyringEntry[]) {
      keyringState = { isUnlocked: true, keyrings: newKeyrings };
      root.publishAs('KeyringController:stateChange', keyringState, []);
    },
    lock(vault?: string) {
      keyringState = { vault, isUnlocked: false, keyrings: [] };
      root.publishAs('KeyringController:stateChange', keyringState, []);
    },
  };
}

it('records each account with its index along the recovery phrase', async () => {
  const { controller, heard } = setUp({
    keyrings: [hdKeyring(first, second, third), entry(KeyringTypes.simple, [imported])],
  });
  expect(controller.getSelectedAccount()).toBe(EMPTY_ACCOUNT);
  await controller.updateAccounts();

  expect(controller.getAccountByAddress(third.toUpperCase().replace('0X', '0x'))).toMatchObject({
    id: getUUIDFromAddressOfNormalAccount(third.toLowerCase()),
    address: third,
    scopes: [EthScope.Eoa],
    options: {
      entropySource: TEST_ENTROPY_SOURCE,
      entropy: { type: 'mnemonic', id: TEST_ENTROPY_SOURCE, groupIndex: 2, derivationPath: "m/44'/60'/0'/0/2" },
    },
  });
  expect(controller.getAccountByAddress(imported)?.options).toEqual({});
  expect(controller.getSelectedAccount().address).toBe(first);
  expect(heard).toEqual(['accountsAdded', 'selectedEvmAccountChange', 'selectedAccountChange']);
});

it('keeps the index of an account when one before it is removed', async () => {
  const { controller } = setUp({ keyrings: [{ ...hdKeyring(first, third), groupIndices: [0, 2] }] });
  await controller.updateAccounts();
  expect(controller.getAccountByAddress(third)?.options).toMatchObject({
    groupIndex: 2,
    derivationPath: "m/44'/60'/0'/0/2",
  });
});

it('keeps names, times and the selection through a lock, an unlock and a restart', async () => {
  const { controller, lock, heard } = setUp({ keyrings: [hdKeyring(first, second)] });
  await controller.updateAccounts();
  const { id } = controller.getAccountByAddress(second)!;
  await clock.advance(1_000);
  controller.setSelectedAccount(id);
  controller.setAccountName(id, 'Savings');
  const before = controller.state;
  heard.length = 0;

  lock('encrypted');
  expect(controller.state).toBe(before);

  await clock.advance(1_000);
  const restarted = setUp({
    state: JSON.parse(JSON.stringify(before)),
    keyrings: [hdKeyring(first, second.toLowerCase())],
  });
  await restarted.controller.updateAccounts();
  expect(restarted.controller.getSelectedAccount()).toMatchObject({
    id,
    metadata: before.internalAccounts.accounts[id]?.metadata,
  });
  expect(restarted.controller.getAccountByAddress(first)?.metadata).not.toHaveProperty('nameLastUpdatedAt');
  expect([...heard, ...restarted.heard]).toEqual([]);
});

it('lists an account under its phrase although a device holds it too, also after an unlock', async () => {
  const keyrings = [hdKeyring(first, second), entry(KeyringTypes.qr, [second])];
  const { controller, setKeyrings, lock, heard } = setUp({ keyrings });
  await controller.updateAccounts();
  heard.length = 0;
  lock('encrypted');
  setKeyrings(...keyrings);
  expect(controller.getAccountByAddress(second)?.metadata.keyring.type).toBe(KeyringTypes.hd);
  expect(heard).toEqual([]);
});

it('selects another account when the selected one is removed, and publishes that once', async () => {
  const { controller, setKeyrings, heard } = setUp({
    keyrings: [hdKeyring(first), entry(KeyringTypes.simple, [imported])],
  });
  await controller.updateAccounts();
  await clock.advance(1);
  controller.setSelectedAccount(controller.getAccountByAddress(imported)!.id);
  heard.length = 0;

  setKeyrings(hdKeyring(first));
  expect(controller.getSelectedAccount().address).toBe(first);
  expect(heard).toEqual(['accountsRemoved', 'selectedEvmAccountChange', 'selectedAccountChange']);

  setKeyrings();
  expect(controller.state.internalAccounts).toEqual({ accounts: {}, selectedAccount: '' });
  expect(controller.state.accountIdByAddress).toEqual({});
  expect(heard).toHaveLength(4);
});

it('follows the network without an event, and only to an account that serves it', async () => {
  const { root, controller, heard } = setUp({
    keyrings: [hdKeyring(first), entry('moxel', [sampleSolanaAccount.address])],
  });
  await controller.updateAccounts();
  heard.length = 0;
  const selectedAddress = () => controller.getSelectedMultichainAccount()?.address;

  root.publishAs('MultichainNetworkController:networkDidChange', 'tron:728126428');
  expect(selectedAddress()).toBe(first);
  root.publishAs('MultichainNetworkController:networkDidChange', SolScope.Mainnet);
  expect(selectedAddress()).toBe(sampleSolanaAccount.address);
  expect(controller.getSelectedAccount().address).toBe(first);
  root.publishAs('MultichainNetworkController:networkDidChange', 'mainnet');
  expect(selectedAddress()).toBe(first);
  expect(heard).toEqual([]);
  expect(() => controller.getSelectedMultichainAccount('mainnet' as never)).toThrow('Invalid CAIP-2 chain ID');
});

it('finds the Solana account that belongs to the selected one, though nobody ever selected it', async () => {
  const solanaAccounts = [0, 1].map((index) => ({
    ...sampleSolanaAccount,
    id: `solana-${index}`,
    address: `Solana${index}`,
    options: { entropySource: TEST_ENTROPY_SOURCE, index, derivationPath: `m/44'/501'/${index}'/0'` },
  }));
  const addresses = solanaAccounts.map(({ address }) => address);
  const keyrings = [hdKeyring(first, second), entry('moxel', addresses)];
  const { root, controller } = setUp({ keyrings, solanaAccounts });
  await controller.updateAccounts();
  for (const [index, address] of [first, second].entries()) {
    controller.setSelectedAccount(controller.getAccountByAddress(address)!.id);
    expect(controller.getSelectedMultichainAccount(SolScope.Mainnet)?.address).toBe(addresses[index]);
  }
  root.publishAs('MultichainNetworkController:networkDidChange', SolScope.Mainnet);
  expect(controller.getSelectedMultichainAccount()?.address).toBe(addresses[1]);
});

it('ignores network changes while there are no accounts', () => {
  const { root, controller } = setUp();
  root.publishAs('MultichainNetworkController:networkDidChange', 'mainnet');
  expect(controller.state.internalAccounts).toEqual({ accounts: {}, selectedAccount: '' });
});

it('keeps name and selection of an account that its Moxel describes again', async () => {
  const { controller, setKeyrings } = setUp({ keyrings: [entry('moxel', [sampleSolanaAccount.address])] });
  await controller.updateAccounts();
  const { id } = sampleSolanaAccount;
  controller.setAccountName(id, 'Cold');
  const { importTime } = controller.getAccount(id)!.metadata;
  await clock.advance(5_000);
  setKeyrings(hdKeyring(first), entry('moxel', [sampleSolanaAccount.address, 'unknown to its Moxel']));
  expect(controller.getAccount(id)?.metadata).toMatchObject({ name: 'Cold', importTime, moxel: { id: 'npm:solana' } });
  expect(controller.listMultichainAccounts()).toHaveLength(2);
});

it('keeps the money account out of every list and selection', async () => {
  const { controller, heard } = setUp({ keyrings: [entry(KeyringTypes.money, [imported])] });
  await controller.updateAccounts();
  expect(controller.getAccountByAddress(imported)).toBeDefined();
  expect(controller.listMultichainAccounts()).toEqual([]);
  expect(controller.getSelectedAccount()).toBe(EMPTY_ACCOUNT);
  expect(heard).toEqual([]);
});

it('forwards the events of Moxels about their accounts', () => {
  const { root } = setUp();
  const hear = vi.fn();
  root.subscribe('AccountsController:accountTransactionsUpdated', hear);
  const update = { transactions: { [sampleAccount.id]: [] } };
  root.publishAs('MoxelAccountService:accountTransactionsUpdated', update);
  expect(hear).toHaveBeenCalledExactlyOnceWith(update);
});
