import { createSelector } from 'reselect';
import { selectRemoteFeatureFlags } from '~/selectors/featureFlagController';

const LIMIT_ORDER_FLAG = 'swapsLimitOrder';
const RECURRING_BUY_FLAG = 'swapsRecurringBuy';

const isEnabled = (flag: unknown): boolean => (flag as { enabled?: unknown } | undefined)?.enabled === true;

export const selectBridgeLimitOrderFeatureFlags = createSelector(
  [selectRemoteFeatureFlags],
  (flags) => flags[LIMIT_ORDER_FLAG],
);
export const selectBridgeLimitOrderTabEnabledFlag = createSelector([selectBridgeLimitOrderFeatureFlags], isEnabled);

export const selectBridgeRecurringBuyFeatureFlags = createSelector(
  [selectRemoteFeatureFlags],
  (flags) => flags[RECURRING_BUY_FLAG],
);
export const selectBridgeRecurringBuyTabEnabledFlag = createSelector([selectBridgeRecurringBuyFeatureFlags], isEnabled);
