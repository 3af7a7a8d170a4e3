export type ModalsState = {
  networkModalVisible: boolean;
  shouldNetworkSwitchPopToWallet: boolean;
  collectibleContractModalVisible: boolean;
  dappTransactionModalVisible: boolean;
  signMessageModalVisible: boolean;
  infoNetworkModalVisible?: boolean;
  /** Whether the home screen has opened a sheet by itself since the last unlock. */
  hasOpenedHomeSheet?: boolean;
};
