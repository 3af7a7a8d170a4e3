/*
 * Takes a token to one of two purchase screens, depending on the A/B test variant. The swap screen
 * needs the token's data first, which is taken from the wallet's state or else asked from the
 * token service; the quick-buy sheet gets just the target. The screen's focus is checked after
 * that lookup and before any navigation.
 */
import { formatAddressToAssetId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useStore } from 'react-redux';
import { openSwaps } from '~/components/UI/Bridge';
import {
  createQuickBuyNavDetails,
  type QuickBuyAnalyticsContext,
  type QuickBuyTarget,
  TOP_TRADERS_QUICK_BUY_FEATURES,
  toTargetToken,
} from '~/components/UI/QuickBuy';
import {
  createActiveABTestAssignment,
  TOP_TRADERS_BUY_ACTION_AB_KEY,
  TOP_TRADERS_BUY_ACTION_EXPOSURE_METADATA,
  TOP_TRADERS_BUY_ACTION_VARIANTS,
} from '~/core/ABTests';
import { apiClient } from '~/core/apiClient';
import { useABTest } from '~/hooks/useABTest';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import type { SwapBridgeNavigationLocation } from '~/util/swaps';

/** Opens a purchase of exactly this token, for the user to check. In one A/B test variant, that is the swap screen. */
export function useBuyToken(location: SwapBridgeNavigationLocation) {
  const { navigate, isFocused } = useNavigation<NavigationReference & { isFocused(): boolean }>();
  // The store is read when needed, not subscribed to, so state changes cause no render and a press
  // sees the latest state.
  const store = useStore<RootState>();
  const queryClient = useQueryClient();
  const { variant, variantName, isActive } = useABTest(
    TOP_TRADERS_BUY_ACTION_AB_KEY,
    TOP_TRADERS_BUY_ACTION_VARIANTS,
    TOP_TRADERS_BUY_ACTION_EXPOSURE_METADATA,
  );

  // Looks in the wallet's state first and asks the service only for an asset that is not there.
  // Without an asset id there is nothing to look up, so the target is converted as it is.
  async function readToken(target: QuickBuyTarget) {
    const assetId = formatAddressToAssetId(target.tokenAddress, target.chain);
    const known = assetId && selectAssetsInfo(store.getState())[assetId];
    if (known || !assetId) return toTargetToken(target, { known });
    // A failed request becomes an empty list, so the purchase goes on without listed data instead
    // of throwing.
    const told = await queryClient.fetchQuery(apiClient.token.getV3AssetsQueryOptions([assetId])).catch(() => []);
    // The ids are compared in lower case, because the same address may be written with different
    // capitals.
    return toTargetToken(target, {
      listed: told.find((asset) => asset.assetId.toLowerCase() === assetId.toLowerCase()),
    });
  }

  return async (target: QuickBuyTarget, analyticsContext: QuickBuyAnalyticsContext): Promise<void> => {
    const destToken = variant.openSwaps ? await readToken(target) : undefined;
    // If the user has opened another screen during the lookup, stay there.
    if (!isFocused()) return;
    // Reached in the variant without swaps, and also if the lookup gave no token.
    if (!destToken) {
      // The sheet itself loads any missing token data.
      navigate(...createQuickBuyNavDetails({ target, features: TOP_TRADERS_QUICK_BUY_FEATURES, analyticsContext }));
      return;
    }
    // The test assignment is attached only while the test is active, so other swaps are not
    // counted for a variant.
    openSwaps(navigate, store.getState(), {
      location,
      sourcePage: 'TopTraders',
      destToken,
      ...(isActive && {
        transactionActiveAbTests: [createActiveABTestAssignment(TOP_TRADERS_BUY_ACTION_AB_KEY, variantName)],
      }),
    });
  };
}
