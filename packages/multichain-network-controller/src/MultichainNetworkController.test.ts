import { SolScope } from '@nembra/primitives';
import { sampleAccount, sampleSolanaAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS,
  MultichainNetworkController,
  type MultichainNetworkControllerMessenger,
} from './index';

it('announces a selection once it has succeeded, and only the last one', async () => {
  const root: TestRootMessengerOf<MultichainNetworkControllerMessenger> = new TestRootMessenger();
  const switches: ((error?: Error) => void)[] = [];
  root.answer({
    'NetworkController:setActiveNetwork': () =>
      new Promise((resolve, reject) => switches.push((error) => (error ? reject(error) : resolve()))),
  });
  const solana = AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS[SolScope.Mainnet];
  const controller = new MultichainNetworkController({
    messenger: root.createChild('MultichainNetworkController', {
      actions: ['NetworkController:setActiveNetwork'],
      events: ['AccountsController:selectedAccountChange'],
    }),
    state: { multichainNetworkConfigurationsByChainId: solana && { [SolScope.Mainnet]: solana } },
  });
  const announced = vi.fn();
  root.subscribe('MultichainNetworkController:networkDidChange', announced);

  const refused = controller.setActiveNetwork('gone');
  switches[0]?.(new Error('no such network'));
  await expect(refused).rejects.toThrow('no such network');
  await expect(controller.setActiveNetwork(SolScope.Devnet)).rejects.toThrow('No network is configured');
  expect(announced).not.toHaveBeenCalled();

  const slow = controller.setActiveNetwork('mainnet');
  await controller.setActiveNetwork(SolScope.Mainnet);
  switches[1]?.();
  await slow;
  expect(announced).toHaveBeenCalledExactlyOnceWith(SolScope.Mainnet);
  expect(controller.state.isEvmSelected).toBe(false);

  root.publishAs('AccountsController:selectedAccountChange', sampleAccount);
  expect(controller.state.isEvmSelected).toBe(true);
  root.publishAs('AccountsController:selectedAccountChange', sampleSolanaAccount);
  expect(controller.state).toMatchObject({ isEvmSelected: false, selectedMultichainNetworkChainId: SolScope.Mainnet });
});
