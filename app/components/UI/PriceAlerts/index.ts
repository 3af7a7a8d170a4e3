export { FEATURE_NOTIFICATIONS_GATE_COPY, FeatureNotificationsGate } from './gate/FeatureNotificationsGate';
export { PriceAlertBell } from './PriceAlertBell';
export { useIsPriceAlertsChainSupported } from './useIsPriceAlertsChainSupported';
