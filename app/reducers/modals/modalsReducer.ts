import type { logIn } from '~/actions/user';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { ModalsState } from './types';

const initialState: ModalsState = {
  networkModalVisible: false,
  shouldNetworkSwitchPopToWallet: false,
  collectibleContractModalVisible: false,
  dappTransactionModalVisible: false,
  signMessageModalVisible: true,
};

export const modalsReducer = createSliceReducer<
  ModalsState,
  CreatedActions<typeof import('~/actions/modals')> | ReturnType<typeof logIn>
>(initialState, {
  HOME_SHEET_OPENED: () => ({ hasOpenedHomeSheet: true }),
  LOGIN: () => ({ hasOpenedHomeSheet: false }),
  TOGGLE_NETWORK_MODAL: ({ shouldNetworkSwitchPopToWallet }, { networkModalVisible }) => ({
    networkModalVisible: !networkModalVisible,
    shouldNetworkSwitchPopToWallet,
  }),
  TOGGLE_COLLECTIBLE_CONTRACT_MODAL: (_, { collectibleContractModalVisible }) => ({
    collectibleContractModalVisible: !collectibleContractModalVisible,
  }),
  TOGGLE_DAPP_TRANSACTION_MODAL: ({ show }, { dappTransactionModalVisible }) => ({
    dappTransactionModalVisible: show ?? !dappTransactionModalVisible,
  }),
  TOGGLE_INFO_NETWORK_MODAL: ({ show }, { infoNetworkModalVisible }) => ({
    infoNetworkModalVisible: show !== false && !infoNetworkModalVisible,
  }),
  TOGGLE_SIGN_MODAL: ({ show }, { signMessageModalVisible }) => ({
    signMessageModalVisible: show !== false && !signMessageModalVisible,
  }),
});
