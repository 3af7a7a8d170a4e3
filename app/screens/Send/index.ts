export { useIsNetworkGasSponsored } from './amount/useIsNetworkGasSponsored';
export { derivePredefinedRecipientParams } from './derivePredefinedRecipientParams';
export { handleSendPageNavigation, useSendNavigation } from './handleSendPageNavigation';
export { selectNetworkName } from './selectNetworkName';
export type * from './tables';
export { isNativeToken } from './transfer/isNativeToken';
export { prepareEVMTransaction } from './transfer/prepareEVMTransaction';
export { submitEvmTransaction } from './transfer/submitEvmTransaction';
export { ChainType, InitSendLocation, type PredefinedRecipient, type SendAsset, type SendParams } from './types';
