import {
  Button,
  Skeleton,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import {
  formatSignedPercent,
  getAssetNavigationParams,
  getSignedPercentColor,
  TokenDetailsSource,
} from '~/util/assets';
import type { WatchedToken } from './mapWatchlistTokenToTrendingAsset';
import { useSuggestedWatchlistItemsQuery } from './suggestions';
import {
  WatchlistDefaultTokenCardTestIds as cardIds,
  getWatchlistDefaultTokenCardTestId,
  WatchlistEmptyCTATestIds as ids,
} from './testIds';
import { useTokenWatchlistAddItemMutation } from './useWatchlistMutation';

const CARD_WIDTH = '48%';
const PLACEHOLDERS = ['one', 'two', 'three', 'four'];

/** Suggests tokens to a user whose watchlist is empty. */
export function WatchlistEmptyCTA() {
  const tw = useTailwind();
  const { data, isLoading, refetch } = useSuggestedWatchlistItemsQuery();
  const add = useTokenWatchlistAddItemMutation();
  const [left, setLeft] = useState<string[]>([]);
  const chosen = data.map(({ assetId }) => assetId).filter((assetId) => !left.includes(assetId));
  const toggle = (assetId: string) =>
    setLeft(left.includes(assetId) ? left.filter((other) => other !== assetId) : [...left, assetId]);

  return (
    <View testID={ids.CONTAINER}>
      <PageTitle title={strings('watchlist.empty_title')} description={strings('watchlist.empty_description')} />
      <View style={[tw('flex-row flex-wrap justify-between'), { rowGap: 12 }]} testID={ids.GRID}>
        {isLoading
          ? PLACEHOLDERS.map((key) => (
              <View key={key} style={{ width: CARD_WIDTH }} testID={ids.SKELETON}>
                <Skeleton height={140} width="100%" twClassName="rounded-xl" />
              </View>
            ))
          : data.map((token) => (
              <WatchlistDefaultTokenCard
                key={token.assetId}
                token={token}
                isSelected={chosen.includes(token.assetId)}
                onPress={() => toggle(token.assetId)}
              />
            ))}
      </View>
      {data.length > 0 ? (
        <Button
          size="lg"
          isFullWidth
          isDisabled={chosen.length === 0}
          onPress={() => add.mutate(chosen)}
          testID={ids.ADD_BUTTON}
          twClassName="mt-6"
        >
          {strings('watchlist.add')}
        </Button>
      ) : isLoading ? null : (
        <TabEmptyState
          twClassName="self-center"
          description={strings('watchlist.no_suggestions')}
          actionButtonText={strings('watchlist.try_again')}
          onAction={refetch}
        />
      )}
    </View>
  );
}

type CardProps = { token: WatchedToken; isSelected: boolean; onPress: () => void };

function WatchlistDefaultTokenCard({ token, isSelected, onPress }: CardProps) {
  const tw = useTailwind();
  const { assetId, name, symbol, marketData } = token;
  const params = getAssetNavigationParams(token, TokenDetailsSource.WatchlistFullscreen);
  const change = marketData?.pricePercentChange24h;
  return (
    <View style={{ width: CARD_WIDTH }} testID={cardIds.CARD}>
      <Touchable
        accessibilityRole="checkbox"
        accessibilityLabel={name || symbol}
        aria-checked={isSelected}
        onPress={onPress}
        style={tw('min-h-35 gap-2 rounded-xl border p-4', isSelected ? 'border-default' : 'border-muted')}
        pressedStyle={tw('bg-muted')}
        testID={getWatchlistDefaultTokenCardTestId(assetId)}
      >
        <View style={tw('flex-row items-start justify-between')} pointerEvents="none" aria-hidden>
          <TokenAvatar
            address={params?.address ?? assetId}
            chainId={params?.chainId ?? ''}
            name={name || symbol}
            image={params?.image}
          />
          <Checkbox isChecked={isSelected} testID={cardIds.CHECKBOX} />
        </View>
        <Text variant={TextVariant.BodyMd} fontWeight="medium" testID={cardIds.SYMBOL}>
          {symbol}
        </Text>
        <Text
          variant={TextVariant.BodySm}
          color={change === undefined ? TextColor.TextAlternative : getSignedPercentColor(change)}
          testID={cardIds.PRICE_CHANGE}
        >
          {change === undefined ? '—' : formatSignedPercent(change, locale)}
        </Text>
      </Touchable>
    </View>
  );
}
