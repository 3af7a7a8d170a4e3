import { Messenger } from '@nembra/controller-host';
import { expect, it } from 'vitest';
import { ComplianceController } from './ComplianceController';
import { ComplianceService } from './ComplianceService';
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

it('blocks an address that the service spells in lower case, in an answer that leaves another one out', async () => {
  const address = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
  const service = new ComplianceService({
    messenger: new Messenger({ namespace: 'ComplianceService' }),
    apiUrl: 'https://screening.test',
    fetch: async () => Response.json([{ address: address.toLowerCase(), blocked: true }]),
  });
  expect(await service.checkWalletsCompliance([address, 'an address on Stellar'])).toEqual([
    { address, blocked: true },
  ]);
});
