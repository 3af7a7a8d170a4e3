import { IconName, Tag } from '@nembra/design-system';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { strings } from '~/locales/i18n';
import type { RwaData } from '~/util/assets';
import { useRWAToken } from './useRWAToken';

/** Marks a token that represents a stock, and shows when its market is closed. */
export function StockBadge({ token, style }: { token?: { rwaData?: RwaData }; style?: StyleProp<ViewStyle> }) {
  const { isTokenTradingOpen } = useRWAToken();
  return (
    <View style={style}>
      <Tag startIconName={isTokenTradingOpen(token) ? undefined : IconName.AfterHours}>{strings('token.stock')}</Tag>
    </View>
  );
}
