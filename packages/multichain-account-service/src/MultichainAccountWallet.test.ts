import { toDefaultAccountGroupId } from '@nembra/account-tree-controller';
import type { Bip44Account } from '@nembra/primitives';
import { createSampleAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { MultichainAccountWallet } from './MultichainAccountWallet';
import { AccountProviderWrapper } from './providers/AccountProviderWrapper';
import type {
  AccountProvider,
  CreateAccountsRequest,
  GroupIndexRange,
  MultichainAccountServiceMessenger,
} from './types';

const PHRASE = 'phrase';

function createProvider(name: string) {
  const asked: GroupIndexRange[] = [];
  const provider: AccountProvider = {
    getName: () => name,
    init: () => {},
    isAccountCompatible: () => true,
    async createAccounts({ range, entropySource }: CreateAccountsRequest) {
      asked.push({ ...range });
      return Array.from({ length: range.to - range.from + 1 }, (_, offset) => {
        const groupIndex = range.from + offset;
        const entropy = { type: 'mnemonic' as const, id: entropySource, derivationPath: '', groupIndex };
        return createSampleAccount({ id: `${name}-${groupIndex}`, options: { entropy } }) as Bip44Account;
      });
    },
    findLastUsedGroupIndex: async () => undefined,
    ensureReady: async () => {},
    resyncAccounts: async () => {},
    getAccounts: () => [],
    deleteAccount: async () => {},
    forgetAccount: () => {},
  };
  return Object.assign(provider, { asked });
}

function setUp(groupIndices: number[] = [], others = [createProvider('Bitcoin')]) {
  const evm = createProvider('EVM');
  const reports: string[] = [];
  const root: TestRootMessengerOf<MultichainAccountServiceMessenger> = new TestRootMessenger({
    captureException: (error) => reports.push((error as Error).message),
  });
  root.answer({ 'AccountsController:getAccounts': (ids) => ids.map((id) => createSampleAccount({ id })) });
  const messenger = root.createChild('MultichainAccountService', { actions: ['AccountsController:getAccounts'] });
  const wallet = new MultichainAccountWallet({ entropySource: PHRASE, providers: [evm, ...others], messenger });
  const heard: string[] = [];
  root.subscribe('MultichainAccountService:walletStatusChange', (_, status) => heard.push(status));
  root.subscribe('MultichainAccountService:multichainAccountGroupCreated', ({ groupIndex }) =>
    heard.push(`created ${groupIndex}`),
  );
  wallet.init(Object.fromEntries(groupIndices.map((index) => [index, { EVM: [`EVM-${index}`] }])));
  return { wallet, evm, bitcoin: others[0]!, heard, reports };
}

it('returns a new account at once; other chains are added later', async () => {
  const bitcoin = createProvider('Bitcoin');
  let becomeReady = () => {};
  bitcoin.ensureReady = () =>
    new Promise((resolve) => {
      becomeReady = resolve;
    });
  const { wallet, heard } = setUp([], [bitcoin]);

  const group = await wallet.createNextMultichainAccountGroup();
  expect(group.getAccountIds()).toEqual(['EVM-0']);
  expect(heard).toEqual(['in-progress:create-accounts', 'created 0', 'ready']);

  becomeReady();
  await vi.waitFor(() => expect(wallet.isAligned()).toBe(true));
  expect(group.getAccountIds()).toEqual(['EVM-0', 'Bitcoin-0']);
  expect(heard.slice(3)).toEqual(['in-progress:alignment', 'ready']);
});

it('adds accounts although another chain fails or is switched off', async () => {
  const failing = createProvider('Bitcoin');
  failing.createAccounts = async () => {
    throw new Error('no node');
  };
  const off = new AccountProviderWrapper(createProvider('Tron'));
  off.setEnabled(false);
  const { wallet, reports } = setUp([0], [failing, off as never]);
  await wallet.createNextMultichainAccountGroup();
  await vi.waitFor(() => expect(reports).toEqual(['Unable to create some accounts with provider "Bitcoin"']));
  expect(wallet.getNextGroupIndex()).toBe(2);
  await expect(
    wallet.createMultichainAccountGroup(2, { waitForAllProvidersToFinishCreatingAccounts: true }),
  ).rejects.toThrow('[Bitcoin] no node');
  expect(wallet.getMultichainAccountGroup(2)).toBeUndefined();
  expect(wallet.status).toBe('ready');
});

it.each([
  { present: [0, 1], asked: [{ from: 2, to: 3 }], created: ['created 2', 'created 3'] },
  { present: [0, 1, 3], asked: [{ from: 2, to: 3 }], created: ['created 2'] },
  { present: [0, 1, 2, 3], asked: [], created: [] },
])('with the groups $present, four groups need only $asked', async ({ present, asked, created }) => {
  const { wallet, evm, heard } = setUp(present);
  const groups = await wallet.createMultichainAccountGroups({ to: 3 });
  expect(groups.map(({ groupIndex }) => groupIndex)).toEqual([0, 1, 2, 3]);
  expect(evm.asked).toEqual(asked);
  expect(heard.filter((event) => event.startsWith('created'))).toEqual(created);
});

it('asks a provider only for its missing ranges', async () => {
  const { wallet, evm, bitcoin } = setUp();
  wallet.init(
    Object.fromEntries(
      [0, 1, 2, 3, 4, 5].map((index) => [index, { EVM: ['x'], ...([1, 2].includes(index) && { Bitcoin: ['y'] }) }]),
    ),
  );
  await wallet.alignAccounts();
  expect(bitcoin.asked).toEqual([
    { from: 0, to: 0 },
    { from: 3, to: 5 },
  ]);
  expect(evm.asked).toEqual([]);
});

it('adds the accounts of a large wallet a few at a time, and keeps those that came before a failure', async () => {
  const { wallet, bitcoin } = setUp(Array.from({ length: 150 }, (_, index) => index));
  const { createAccounts } = bitcoin;
  bitcoin.createAccounts = async (request) => {
    const { from, to } = request.range;
    // A phone has not derived more accounts when the time is over.
    if (to - from >= 10 || bitcoin.asked.length === 20) throw new Error('Timed out');
    return createAccounts(request);
  };
  const countMissing = () => wallet.getAccountGroups().filter((group) => !group.isAligned()).length;
  await wallet.alignAccounts();
  expect(countMissing()).toBe(50);
  bitcoin.asked.length = 0;
  await wallet.alignAccounts();
  expect(countMissing()).toBe(0);
});

it('finds groups by id, and refuses an index that would leave a gap', async () => {
  const { wallet, evm } = setUp([0, 1]);
  expect(wallet.getAccountGroup(toDefaultAccountGroupId(wallet.id))?.groupIndex).toBe(0);
  expect(wallet.getAccountGroup(`${wallet.id}/1`)?.groupIndex).toBe(1);
  expect(wallet.getAccountGroup('keyring:x/1')).toBeUndefined();
  await expect(wallet.createMultichainAccountGroup(3)).rejects.toThrow('Bad group index');
  await expect(wallet.createMultichainAccountGroups({ from: 2, to: 1 })).rejects.toThrow('Bad group index range');
  expect(evm.asked).toEqual([]);
});

it('creates no more accounts once it is retired, and waits for those that are being created', async () => {
  const { wallet, bitcoin, reports } = setUp([0, 1]);
  const { createAccounts } = bitcoin;
  let finish = () => {};
  bitcoin.createAccounts = async (request) => {
    const accounts = await createAccounts(request);
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    return accounts;
  };
  const alignments = [wallet.alignAccountsOf(0), wallet.alignAccountsOf(1)];
  await expect.poll(() => bitcoin.asked).toHaveLength(1);
  const retired = vi.fn();
  const retirement = wallet.retire().then(retired);
  await new Promise((resolve) => setTimeout(resolve));
  expect(retired).not.toHaveBeenCalled();
  finish();
  await Promise.all([retirement, ...alignments]);
  expect(bitcoin.asked).toEqual([{ from: 0, to: 0 }]);
  expect(reports).toEqual([]);
});
