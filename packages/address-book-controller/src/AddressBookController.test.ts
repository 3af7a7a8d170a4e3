import { stopClock, TEST_TIME, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { AddressBookController, type AddressBookControllerActions, type AddressBookControllerEvents } from './index';

stopClock();

it('keeps one contact for each address on a chain, and publishes each change', () => {
  const root = new TestRootMessenger<AddressBookControllerActions, AddressBookControllerEvents>();
  const controller = new AddressBookController({ messenger: root.createChild('AddressBookController') });
  const updated = vi.fn();
  const deleted = vi.fn();
  root.subscribe('AddressBookController:contactUpdated', updated);
  root.subscribe('AddressBookController:contactDeleted', deleted);

  root.call('AddressBookController:set', '0xA1', 'Ada', '0x1');
  root.call('AddressBookController:set', '0xA1', 'ada.eth', '0x1', 'an old friend');
  root.call('AddressBookController:set', '0xA1', 'Ada', '0x89');
  const contact = {
    address: '0xA1',
    name: 'ada.eth',
    chainId: '0x1',
    memo: 'an old friend',
    isEns: true,
    // The new time is always later than the replaced contact's, even within the same millisecond.
    lastUpdatedAt: TEST_TIME + 1,
  };
  expect(root.call('AddressBookController:list')).toEqual([
    contact,
    { ...contact, name: 'Ada', chainId: '0x89', memo: '', isEns: false, lastUpdatedAt: TEST_TIME },
  ]);
  expect(updated).toHaveBeenCalledTimes(3);

  root.call('AddressBookController:delete', '0x1', '0xA1');
  root.call('AddressBookController:delete', '0x1', '0xA1');
  expect(deleted).toHaveBeenCalledExactlyOnceWith(contact);
  expect(Object.keys(controller.state.addressBook)).toEqual(['0x89']);
});
