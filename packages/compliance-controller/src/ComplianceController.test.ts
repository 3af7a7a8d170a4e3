import { Messenger } from '@nembra/controller-host';
import { expect, it } from 'vitest';
import { ComplianceController } from './ComplianceController';
import type { ComplianceControllerMessenger } from './types';

it.each([
  { isErased: true, stored: [] },
  { isErased: false, stored: ['0xa'] },
])('stores a result, unless the wallet was erased before the answer: $isErased', async ({ isErased, stored }) => {
  const call = async () => {
    if (isErased) controller.clearState();
    return { address: '0xa', blocked: false };
  };
  const messenger = Object.assign(new Messenger({ namespace: 'ComplianceController' }), { call });
  const controller: ComplianceController = new ComplianceController({
    messenger: messenger as unknown as ComplianceControllerMessenger,
  });
  await controller.checkWalletCompliance('0xa');
  expect(Object.keys(controller.state.walletComplianceStatusMap)).toEqual(stored);
});
