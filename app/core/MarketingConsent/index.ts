export {
  refreshMarketingConsent,
  sendPendingMarketingConsent,
  setMarketingConsent,
  withdrawMarketingConsent,
} from './marketingConsent';
