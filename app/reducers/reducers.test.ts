import type { UnknownAction } from '@reduxjs/toolkit';
import { expect, it } from 'vitest';
import { dismissAlert, showAlert } from '~/actions/alert';
import { storePrivacyPolicyShownDate } from '~/actions/legalNotices';
import { toggleDappTransactionModal, toggleInfoNetworkModal, toggleSignModal } from '~/actions/modals';
import { setCurrentRoute } from '~/actions/navigation';
import { approveHost, recordSRPRevealTimestamp, rejectHost } from '~/actions/privacy';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';

const reduce = (...actions: UnknownAction[]): RootState => {
  const store = createStore();
  for (const action of actions) store.dispatch(action);
  return store.getState();
};

it.each<[string, UnknownAction[], Partial<{ [Name in keyof RootState]: Partial<RootState[Name]> }>]>([
  ['opens the network information at first', [toggleInfoNetworkModal()], { modals: { infoNetworkModalVisible: true } }],
  ['closes the sign modal, which starts open', [toggleSignModal()], { modals: { signMessageModalVisible: false } }],
  [
    'turns the dapp modal round and back',
    [toggleDappTransactionModal(), toggleDappTransactionModal()],
    { modals: { dappTransactionModalVisible: false } },
  ],
  [
    'opens the dapp modal whatever it was',
    [toggleDappTransactionModal(true), toggleDappTransactionModal(true)],
    { modals: { dappTransactionModalVisible: true } },
  ],
  [
    'keeps what a dismissed alert said',
    [
      showAlert({ isVisible: false, autodismiss: 5000, content: 'clipboard-alert', data: { msg: 'Hi' } }),
      dismissAlert(),
    ],
    { alert: { isVisible: false, autodismiss: null, content: 'clipboard-alert', data: { msg: 'Hi' } } },
  ],
  [
    'keeps the first time at which the notice was shown',
    [storePrivacyPolicyShownDate(1), storePrivacyPolicyShownDate(2)],
    { legalNotices: { newPrivacyPolicyToastShownDate: 1 } },
  ],
  [
    'counts every reveal of a phrase',
    [recordSRPRevealTimestamp(7), recordSRPRevealTimestamp(7), approveHost('a.io'), rejectHost('b.io')],
    { privacy: { revealSRPTimestamps: [7, 7], approvedHosts: { 'a.io': true } } },
  ],
  [
    'notes the route without touching the tab',
    [setCurrentRoute('Asset')],
    { navigation: { currentRoute: 'Asset', currentBottomNavRoute: 'Wallet' } },
  ],
])('%s', (_, actions, expected) => {
  expect(reduce(...actions)).toMatchObject(expected);
});

it('keeps every slice the same object for an unknown action', () => {
  const store = createStore();
  const before = store.getState();
  store.dispatch({ type: 'UNHEARD_OF' });
  expect(store.getState()).toBe(before);
});
