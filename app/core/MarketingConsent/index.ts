export { refreshMarketingConsent, sendPendingMarketingConsent, setMarketingConsent } from './marketingConsent';
