/*
 * Tests the network controller against a fake root messenger and a fake activity service. The
 * tests keep the promises of pending calls open and settle them out of order, to show that a late
 * result neither undoes a newer selection nor replaces newer activity data. They also check that
 * the list of networks follows the wallet's accounts. Each test builds its own messenger and
 * controller, so no state passes between them.
 */
import { type InternalAccount, SolScope } from '@nembra/primitives';
import {
  createSampleAccount,
  sampleAccount,
  sampleSolanaAccount,
  TestRootMessenger,
  type TestRootMessengerOf,
} from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS,
  MultichainNetworkController,
  type MultichainNetworkControllerMessenger,
  type NetworkActivity,
} from './index';

it('publishes a selection only after it has succeeded, and only the latest one', async () => {
  const root: TestRootMessengerOf<MultichainNetworkControllerMessenger> = new TestRootMessenger();
  // Holds one settling function for each EVM switch, in call order, so that the test decides when
  // a switch ends. Calling it with an error rejects the switch. Selections by CAIP chain id add no
  // entry.
  const switches: ((error?: Error) => void)[] = [];
  root.answer({
    'NetworkController:setActiveNetwork': () =>
      new Promise((resolve, reject) => switches.push((error) => (error ? reject(error) : resolve()))),
  });
  // The default state has no configurations, and selecting a chain without one throws, so Solana
  // is put into the initial state.
  const solana = AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS[SolScope.Mainnet];
  const controller = new MultichainNetworkController({
    messenger: root.createChild('MultichainNetworkController', {
      actions: ['NetworkController:setActiveNetwork'],
      events: [
        'AccountsController:accountsAdded',
        'AccountsController:accountsRemoved',
        'AccountsController:selectedAccountChange',
      ],
    }),
    state: { multichainNetworkConfigurationsByChainId: solana && { [SolScope.Mainnet]: solana } },
    networkService: { fetchNetworkActivity: async () => ({}) },
  });
  const announced = vi.fn();
  root.subscribe('MultichainNetworkController:networkDidChange', announced);

  const refused = controller.setActiveNetwork('gone');
  switches[0]?.(new Error('no such network'));
  await expect(refused).rejects.toThrow('no such network');
  // Devnet is a known network but not in this controller's state, so the call fails before
  // anything is selected or published.
  await expect(controller.setActiveNetwork(SolScope.Devnet)).rejects.toThrow('No network is configured');
  expect(announced).not.toHaveBeenCalled();

  const slow = controller.setActiveNetwork('mainnet');
  await controller.setActiveNetwork(SolScope.Mainnet);
  // The EVM selection was the third call and the Solana one the fourth. When this switch ends, 3
  // no longer matches the count of 4, so it returns without touching the state or publishing.
  switches[1]?.();
  await slow;
  expect(announced).toHaveBeenCalledExactlyOnceWith(SolScope.Mainnet);
  expect(controller.state.isEvmSelected).toBe(false);

  root.publishAs('AccountsController:selectedAccountChange', sampleAccount);
  expect(controller.state.isEvmSelected).toBe(true);
  // EVM is selected at this point, so the controller looks through the account's scopes for a
  // configured chain and finds Mainnet.
  root.publishAs('AccountsController:selectedAccountChange', sampleSolanaAccount);
  expect(controller.state).toMatchObject({ isEvmSelected: false, selectedMultichainNetworkChainId: SolScope.Mainnet });
});

it("stores the active chains of the wallet's accounts from the latest request", async () => {
  const root: TestRootMessengerOf<MultichainNetworkControllerMessenger> = new TestRootMessenger();
  // Addresses made of digits stay the same when the controller lower-cases them, so they can serve
  // as keys in the expected state.
  const [first, second, removed] = ['1', '2', '3'].map((digit) =>
    createSampleAccount({ id: digit, address: `0x${digit.repeat(40)}` }),
  ) as [InternalAccount, InternalAccount, InternalAccount];
  let accounts = [first, removed, sampleSolanaAccount];
  // Returns the variable's current value, so a later assignment changes what the controller sees
  // when it reads the accounts again.
  root.answer({ 'AccountsController:listMultichainAccounts': () => accounts });
  const answers: ((activity: NetworkActivity) => void)[] = [];
  const asked: (readonly string[])[] = [];
  const controller = new MultichainNetworkController({
    messenger: root.createChild('MultichainNetworkController', {
      actions: ['AccountsController:listMultichainAccounts'],
      events: [
        'AccountsController:accountsAdded',
        'AccountsController:accountsRemoved',
        'AccountsController:selectedAccountChange',
      ],
    }),
    networkService: {
      fetchNetworkActivity(addresses) {
        asked.push(addresses);
        return new Promise((resolve) => answers.push(resolve));
      },
    },
  });
  const on = (...activeChains: number[]) => ({ activeChains });

  const slow = controller.refreshTransactionActivity();
  const latest = controller.refreshTransactionActivity();
  // The accounts change while both requests are open. The controller lists them again after the
  // answer, so the removed account is dropped although the answer names it, and the second one has
  // no entry yet.
  accounts = [first, second];
  answers[1]?.({ [first.address]: on(1, 10), [removed.address]: on(1) });
  await latest;
  // An empty chain list is still an entry, so it would replace the chains 1 and 10 if this older
  // answer were accepted.
  answers[0]?.({ [first.address]: on() });
  await slow;
  expect(asked[0]).toEqual([first.address, removed.address]);
  expect(controller.state.networksWithTransactionActivity).toEqual({ [first.address]: on(1, 10) });

  const partial = controller.refreshTransactionActivity();
  // The answer leaves out the first account, which therefore keeps its stored chains.
  answers[2]?.({ [second.address]: on(137) });
  await partial;
  expect(controller.state.networksWithTransactionActivity).toEqual({
    [first.address]: on(1, 10),
    [second.address]: on(137),
  });

  // If the wallet is erased meanwhile, nothing may be stored.
  const late = controller.refreshTransactionActivity();
  // Clearing raises the request count too, which makes the open request outdated before its answer
  // comes.
  controller.clearTransactionActivity();
  answers[3]?.({ [first.address]: on(1) });
  await late;
  expect(controller.state.networksWithTransactionActivity).toEqual({});
});

it('lists the networks on which the wallet has accounts', () => {
  const root: TestRootMessengerOf<MultichainNetworkControllerMessenger> = new TestRootMessenger();
  let accounts = [sampleAccount, sampleSolanaAccount];
  root.answer({ 'AccountsController:listMultichainAccounts': () => accounts });
  const controller = new MultichainNetworkController({
    messenger: root.createChild('MultichainNetworkController', {
      actions: ['AccountsController:listMultichainAccounts'],
      events: [
        'AccountsController:accountsAdded',
        'AccountsController:accountsRemoved',
        'AccountsController:selectedAccountChange',
      ],
    }),
    networkService: { fetchNetworkActivity: async () => ({}) },
  });
  const listNetworks = () => Object.keys(controller.state.multichainNetworkConfigurationsByChainId);
  // The event only triggers a fresh read of the account list; its payload is not used. The EVM
  // account adds no network, because the table holds only non-EVM ones.
  root.publishAs('AccountsController:accountsAdded', [sampleSolanaAccount]);
  expect(listNetworks()).toEqual([SolScope.Mainnet]);
  accounts = [sampleAccount];
  root.publishAs('AccountsController:accountsRemoved', [sampleSolanaAccount.id]);
  expect(listNetworks()).toEqual([]);
});
