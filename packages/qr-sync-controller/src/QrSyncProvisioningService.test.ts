/*
 * Runs one provisioning pass over a single private-key entry and checks what it does last, and in
 * which order. The messenger answers from stubs, and three of the steps push a word into one
 * shared array, so the order can be compared as a whole.
 */
import { sampleAccount, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { QrSyncProvisioningService, type QrSyncProvisioningServiceMessenger } from './index';

it('finishes the names before it contacts the user storage, and leaves out an invisible name', async () => {
  const root = new TestRootMessenger();
  const order: string[] = [];
  const setNames = vi.fn();
  const { address, id } = sampleAccount;
  // The name is a zero-width space and a space, so nothing is left of it after cleaning. The
  // address is set as if the key were already in the vault, as an entry without one is refused.
  const key = { index: 0, type: 'PrivateKey', name: '\u200b ', accountAddress: address };
  const groupId = 'keyring:simple/1';
  // The wallet below has no type, so its account does not count as derived from a phrase and its
  // name is looked at.
  root.answer({
    'QrSyncController:getState': () => ({
      provisioningStatus: 'secrets_imported',
      provisioningMetadata: { version: '1.0.0', entries: [key] },
    }),
    'QrSyncController:completeProvisioning': () => void order.push('completed'),
    'AccountsController:getAccountByAddress': () => sampleAccount,
    'AccountTreeController:getAccountWalletObjects': () => [
      { id: 'keyring:simple', groups: { [groupId]: { id: groupId, accounts: [id] } } },
    ],
    'AccountTreeController:setAccountGroupNames': setNames,
    'AccountTreeController:syncWithUserStorage': async () => void order.push('other phones'),
  } as never);
  const service = new QrSyncProvisioningService({
    messenger: root.createChild('QrSyncProvisioningService', {
      actions: [
        'QrSyncController:getState',
        'QrSyncController:completeProvisioning',
        'AccountsController:getAccountByAddress',
        'AccountTreeController:getAccountWalletObjects',
        'AccountTreeController:setAccountGroupNames',
        'AccountTreeController:syncWithUserStorage',
      ],
    } as never) as unknown as QrSyncProvisioningServiceMessenger,
    getFirstAddress: async () => address,
    flush: async () => void order.push('on disk'),
    reportQrSyncFailure: vi.fn(),
  });
  await service.provisionFromMetadata();
  expect(order).toEqual(['on disk', 'completed', 'other phones']);
  // The names are set even if there are none, with an empty object.
  expect(setNames).toHaveBeenCalledWith('keyring:simple', {});
});
