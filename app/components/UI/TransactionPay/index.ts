export { useAccountNoFundsAlert, useHeadlessBuyErrorAlert } from './alerts/moneyAlerts';
export { useBlockingPayAlert } from './alerts/useBlockingPayAlert';
export { useTransactionPayAlerts } from './alerts/useTransactionPayAlerts';
export { auxiliaryFundsView, useIsOtherToken } from './amount/auxiliaryFundsView';
export { useCustomAmount } from './amount/CustomAmountContext';
export { CustomAmountInfo } from './amount/CustomAmountInfo';
export {
  AdvancedCustomAmountInfoSkeleton,
  CustomAmountInfoSkeleton,
  CustomAmountLoader,
} from './amount/CustomAmountLoader';
export { CustomAmountProvider } from './amount/CustomAmountProvider';
export { CustomAmountStage } from './amount/CustomAmountStage';
export { createPayView, type PayArea, type PayTargetToken } from './amount/createPayView';
export { setTransferAmount } from './amount/setTransferAmount';
export { formatToTheCent, usePaySummary } from './amount/usePaySummary';
export { useHeadlessAllProvidersEnabled } from './fiat/availability';
export { usePayWithFiatSection } from './fiat/usePayWithFiatSection';
export { useTransactionPaySelectedFiatPaymentMethod } from './fiat/useTransactionPaySelectedFiatPaymentMethod';
export { chooseMoneyAccount } from './moneyAccount/chooseMoneyAccount';
export { useMoneyAccountUnits } from './moneyAccount/useMoneyAccountUnits';
export { usePayWithMoneyAccountSection } from './moneyAccount/usePayWithMoneyAccountSection';
export { PaymentMethodRow } from './payWith/PaymentMethodRow';
export { PayTokenList } from './payWith/PayTokenList';
export { usePayWithSheet } from './payWith/PayWithSheetContext';
export type { PayWithSectionConfig } from './payWith/types';
export { useTokenRows } from './payWith/usePayTokenRows';
export { BridgeFeeRow } from './rows/BridgeFeeRow';
export { CustomAmountTotals } from './rows/CustomAmountTotals';
export { MoneyAccountPayerRow } from './rows/MoneyAccountPayerRow';
export { TrustedServiceNote } from './rows/TrustedServiceNote';
export { useTransactionPayQuoteState, useTransactionPayQuotes, useTransactionPayToken } from './state/payData';
export { useQXPayFiatConfig } from './state/payState';
export type * from './tables';
export { AssetProtocol, PROTOCOL_CONFIG } from './tokens/protocols';
export { useExchangeableTokens } from './tokens/useExchangeableTokens';
export { useHighestBalanceCaipChainId } from './tokens/useHighestBalanceCaipChainId';
export { useMoneyNoFeeTokens } from './tokens/useMoneyNoFeeTokens';
