/*
 * Tells a screen whether to show its banner, remembers that it was dismissed, and opens the full
 * token list on a press. The `surface` picks a storage key and a source value from one table.
 * Storage is read once, when the hook mounts; after that, component state decides.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { NetworkToCaipChainId } from '~/components/UI/Trending';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

/** The screens that can show the banner. Hiding it on one leaves it on the other. */
export const RobinhoodBannerSurface = { CryptoTab: 'crypto_tab', TrendingList: 'trending_list' } as const;
export type RobinhoodBannerSurface = (typeof RobinhoodBannerSurface)[keyof typeof RobinhoodBannerSurface];

/**
 * `satisfies` makes the table cover each surface, while `as const` keeps the literal types. The
 * keys differ per surface, which keeps the dismissals apart.
 */
const SURFACES = {
  [RobinhoodBannerSurface.CryptoTab]: {
    storageKey: StorageKeyNames.ROBINHOOD_BANNER_CRYPTO_DISMISSED,
    tokenDetailsSource: TokenDetailsSource.ExploreCryptoBanner,
  },
  [RobinhoodBannerSurface.TrendingList]: {
    storageKey: StorageKeyNames.ROBINHOOD_BANNER_TRENDING_DISMISSED,
    tokenDetailsSource: TokenDetailsSource.ExploreTrendingListBanner,
  },
} as const satisfies Record<RobinhoodBannerSurface, object>;

export function useRobinhoodBanner(surface: RobinhoodBannerSurface) {
  const { navigate } = useNavigation<NavigationReference>();
  const { storageKey, tokenDetailsSource } = SURFACES[surface];
  // The synchronous read settles the answer before the first paint, so a dismissed banner doesn't
  // flash. A missing entry differs from `TRUE` and leaves the banner visible.
  const [isDismissed, setDismissed] = useState(() => KeyValueStorage.getItemSync(storageKey) === StorageKeyNames.TRUE);
  return {
    shouldShow: !isDismissed,
    dismiss() {
      // State changes before the write, so the banner goes at once. A failed write is only logged
      // and doesn't bring it back while this hook stays mounted.
      setDismissed(true);
      KeyValueStorage.setItem(storageKey, StorageKeyNames.TRUE).catch((error) =>
        AppLogger.error(error, 'A banner that was hidden could not be remembered'),
      );
    },
    handlePress: () =>
      navigate(RouteNames.WALLET.TRENDING_TOKENS_FULL_VIEW, {
        initialNetwork: [NetworkToCaipChainId.ROBINHOOD],
        tokenDetailsSource,
      }),
  };
}
