/*
 * Checks that a terminal failure is recorded only while the wallet has not been erased. The
 * service's answer names contract 0x4 where the plan has 0x3, so in both cases the upgrade is
 * refused before its first step runs.
 */
import { Messenger } from '@nembra/controller-host';
import { expect, it } from 'vitest';
import type { MoneyAccountUpgradeControllerMessenger } from '../types';
import { MoneyAccountUpgradeController } from './MoneyAccountUpgradeController';
import type { UpgradePlan } from './steps';

it.each([
  { isErased: true, stored: [] },
  { isErased: false, stored: ['0xa'] },
])('stores an upgrade that cannot be made, unless the wallet was erased meanwhile: $isErased', async (given) => {
  const messenger = new Messenger({ namespace: 'MoneyAccountUpgradeController' });
  // The service's answer, which names another contract than the wallet's.
  const call = async () => {
    // Erasing here falls between the start of the upgrade, which remembers the count of clearings,
    // and its failure, which compares that count before storing.
    if (given.isErased) controller.clearState();
    return [{ chainId: '0x1', delegationContract: '0x4' }];
  };
  const controller: MoneyAccountUpgradeController = new MoneyAccountUpgradeController({
    messenger: Object.assign(messenger, { call }) as unknown as MoneyAccountUpgradeControllerMessenger,
    getPlan: async () =>
      ({
        vault: { chainId: '0x1', boringVault: '0x2' },
        delegationContract: '0x3',
      }) as unknown as UpgradePlan,
  });
  await expect(controller.upgrade('0xa')).rejects.toMatchObject({ terminal: true });
  expect(Object.keys(controller.state.upgrades)).toEqual(given.stored);
});
