import { type AssetsControllerState, getDefaultAssetsControllerState } from '@nembra/assets-controller';
import { sampleAccount, sampleSolanaAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  AccountTrackerController,
  MultichainAssetsController,
  type ShellMessenger,
  TokenDetectionController,
} from './index';

const ETHER = 'eip155:1/slip44:60';

function setUp() {
  const root: TestRootMessengerOf<ShellMessenger<string>> = new TestRootMessenger();
  let state: AssetsControllerState = {
    ...getDefaultAssetsControllerState(),
    assetsInfo: { [ETHER]: { type: 'native', symbol: 'ETH', name: 'Ethereum', decimals: 18 } },
  };
  const internalAccounts = { accounts: { [sampleAccount.id]: sampleAccount }, selectedAccount: sampleAccount.id };
  const getAssets = vi.fn(async () => ({}));
  root.answer({
    'AccountsController:getState': () => ({ internalAccounts, accountIdByAddress: {} }),
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () => [sampleAccount],
    'AssetsController:getAssets': getAssets,
    'AssetsController:getState': () => state,
  });
  return {
    root,
    getAssets,
    messengerOf: <Name extends string>(name: Name) =>
      root.createChild(name, {
        actions: [
          'AccountsController:getState',
          'AccountTreeController:getAccountsFromSelectedAccountGroup',
          'AssetsController:getAssets',
          'AssetsController:getState',
        ],
        events: ['AssetsController:assetsDetected', 'AssetsController:stateChange', 'KeyringController:unlock'],
      }),
    setEther(amount: string): void {
      state = { ...state, assetsBalance: { [sampleAccount.id]: { [ETHER]: { amount } } } };
      root.publishAs('AssetsController:stateChange', state, []);
    },
  };
}

it('a shell has an empty state while it is deprecated, and works again without a restart', () => {
  const { messengerOf, setEther } = setUp();
  let isDeprecated = false;
  const messenger = messengerOf('AccountTrackerController');
  const tracker = new AccountTrackerController({ messenger, isDeprecated: () => isDeprecated });
  const read = () => tracker.state.accountsByChainId['0x1']?.[sampleAccount.address]?.balance;
  setEther('0.000000000000000016');
  expect(read()).toBe('0x10');
  isDeprecated = true;
  setEther('1');
  expect(read()).toBeUndefined();
  isDeprecated = false;
  setEther('0');
  expect(read()).toBe('0x0');
});

it('Moxels can offer the assets of other chains also while the shell is deprecated', () => {
  const { root, messengerOf } = setUp();
  const { id } = sampleSolanaAccount;
  const coin = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501';
  const state = { ...getDefaultAssetsControllerState(), assetsBalance: { [id]: { [coin]: { amount: '1' } } } };
  const internalAccounts = { accounts: { [id]: sampleSolanaAccount }, selectedAccount: id };
  root.answer({
    'AccountsController:getState': () => ({ internalAccounts, accountIdByAddress: {} }),
    'AssetsController:getState': () => state,
  });
  const messenger = messengerOf('MultichainAssetsController');
  const shell = new MultichainAssetsController({ messenger, isDeprecated: () => true });
  root.publishAs('KeyringController:unlock');
  expect(shell.state.accountsAssets).toEqual({ [id]: [coin] });
});

it('derives nothing from the stored assets before the first unlock', () => {
  const { root, messengerOf, setEther } = setUp();
  setEther('0.000000000000000016');
  const messenger = messengerOf('AccountTrackerController');
  const tracker = new AccountTrackerController({ messenger, isDeprecated: () => false });
  expect(tracker.state.accountsByChainId).toEqual({});
  root.publishAs('KeyringController:unlock');
  expect(tracker.state.accountsByChainId).toEqual({ '0x1': { [sampleAccount.address]: { balance: '0x10' } } });
});

it.each([
  { isDetectionOn: true, areServicesOn: true, searches: 1 },
  { isDetectionOn: false, areServicesOn: true, searches: 0 },
  { isDetectionOn: true, areServicesOn: false, searches: 0 },
])(
  'detection: $isDetectionOn, outside services: $areServicesOn',
  async ({ isDetectionOn, areServicesOn, searches }) => {
    const { messengerOf, getAssets } = setUp();
    const detection = new TokenDetectionController({
      messenger: messengerOf('TokenDetectionController'),
      isDeprecated: () => false,
      useTokenDetection: () => isDetectionOn,
      useExternalServices: () => areServicesOn,
      trackKestlyticsEvent: () => {},
    });
    await detection.detectTokens({ chainIds: ['0x89'] });
    const search = [[sampleAccount], { chainIds: ['eip155:137'], withDetection: true }];
    expect(getAssets.mock.calls).toMatchObject(Array(searches).fill(search));
  },
);
