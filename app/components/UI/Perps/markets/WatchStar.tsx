import { ButtonIcon, type ButtonIconSize } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { useWatchlistStar } from './useWatchlist';

/** Adds a market to the watchlist or removes it. */
export function WatchStar({ symbol, size, testID }: { symbol: string; size?: ButtonIconSize; testID?: string }) {
  const { isWatched, toggle } = useWatchlistStar(symbol);
  const market = getPerpsDisplaySymbol(symbol);
  return (
    <ButtonIcon
      iconName={isWatched ? 'StarFilled' : 'Star'}
      size={size}
      aria-pressed={isWatched}
      accessibilityLabel={strings(isWatched ? 'perps.watchlist.unwatch' : 'perps.watchlist.watch', { market })}
      onPress={toggle}
      testID={testID}
    />
  );
}
