export { refreshMarketingConsent, setMarketingConsent } from './marketingConsent';
