import { ASSETS_WATCHLIST_MAX_ASSETS } from '@nembra/authenticated-user-storage';
import { ButtonIcon, ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { includesAsset } from './operations';
import { WatchlistStarButtonTestIds } from './testIds';
import { useWatchedAssetIds } from './useTokenWatchlistQuery';
import { useTokenWatchlistAddItemMutation, useTokenWatchlistRemoveItemMutation } from './useWatchlistMutation';

/** Adds a token to the watchlist or removes it. If the list could not be read, a press only reads it again. */
export function WatchlistStarButton({ assetId, name }: { assetId: string | undefined; name: string }) {
  const { assetIds, isEnabled, isPending, refetch } = useWatchedAssetIds();
  const { mutate: add } = useTokenWatchlistAddItemMutation();
  const { mutate: remove } = useTokenWatchlistRemoveItemMutation();
  if (!assetId || !isEnabled) return null;

  const isWatched = assetIds !== undefined && includesAsset(assetIds, assetId);
  const warn = (title: string) => toast({ title, severity: ToastSeverity.Danger });
  async function press(ids: readonly string[] | undefined): Promise<void> {
    if (!ids) {
      const { data } = await refetch();
      if (!data) warn(strings('watchlist.unreadable'));
    } else if (isWatched) remove(assetId!);
    else if (ids.length >= ASSETS_WATCHLIST_MAX_ASSETS) warn(strings('watchlist.full'));
    else add(assetId!);
  }
  return (
    <ButtonIcon
      iconName={isWatched ? 'StarFilled' : 'Star'}
      iconProps={isWatched ? { color: 'primary-default' } : undefined}
      accessibilityLabel={strings(isWatched ? 'watchlist.unwatch' : 'watchlist.watch', { token: name })}
      aria-pressed={isWatched}
      isDisabled={isPending}
      onPress={() => void press(assetIds)}
      testID={WatchlistStarButtonTestIds.BUTTON}
    />
  );
}
