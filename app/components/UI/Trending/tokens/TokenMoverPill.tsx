import { FontWeight, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { locale } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import {
  formatSignedPercent,
  getAssetNavigationParams,
  getSignedPercentColor,
  type TokenDetailsSource,
} from '~/util/assets';
import { getPriceChangeFieldKey, type TimeOption } from '../options';
import { TrendingTokenLogo } from './TrendingTokenLogo';

export type TokenMoverPillProps = {
  token: TrendingRowAsset;
  index: number;
  timeOption: TimeOption;
  source: TokenDetailsSource;
  /** Called on a press, before the token's page opens. */
  onCardPress?: (index: number) => void;
  /** Replaces opening the token's page. */
  onPress?: () => void;
  testID?: string;
};

/** A token with its price change. */
export function TokenMoverPill({
  token,
  index,
  timeOption,
  source,
  onCardPress,
  onPress,
  testID,
}: TokenMoverPillProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const change = Number(token.priceChangePct?.[getPriceChangeFieldKey(timeOption)] ?? 0);
  const open = () => {
    onCardPress?.(index);
    if (onPress) return onPress();
    const params = getAssetNavigationParams(token, source);
    if (params) navigate('AssetStackFlow', params);
  };
  return (
    <Touchable
      onPress={open}
      style={tw('min-h-11 flex-row items-center gap-2 rounded-xl bg-muted px-2')}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={testID ?? `token-mover-pill-${token.assetId}`}
    >
      <TrendingTokenLogo assetId={token.assetId} symbol={token.symbol} size="sm" hasBadge={false} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} numberOfLines={1} style={{ maxWidth: 96 }}>
        {token.symbol}
      </Text>
      <Text variant={TextVariant.BodySm} color={getSignedPercentColor(change)}>
        {formatSignedPercent(change, locale)}
      </Text>
    </Touchable>
  );
}
