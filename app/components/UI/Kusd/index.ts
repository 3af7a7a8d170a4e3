export { CashSection } from './cash/CashSection';
export { useKusdBalance } from './cash/useKusdBalance';
export { kusdClaimView, kusdConversionView } from './confirm/views';
export { initiateCustomConversion, startKusdConversion } from './conversion/initiateConversion';
export { useIsKusdConvertible } from './conversion/useIsKusdConvertible';
export { useKusdPaymentTokenHandler } from './conversion/useKusdPaymentToken';
export { KusdConversionAssetListCta } from './cta/KusdConversionAssetListCta';
export { KusdConversionAssetOverviewCta } from './cta/KusdConversionAssetOverviewCta';
export { EarnTransactionMonitor } from './monitor/EarnTransactionMonitor';
