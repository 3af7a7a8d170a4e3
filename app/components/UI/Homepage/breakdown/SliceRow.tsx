/*
 * Draws one row of the balance breakdown, with a coloured mark and icon, the name and share, and
 * the value at the end. The slice brings its key, status and amount, and the key then selects the
 * colour, icon, label and optional APY tag from shared tables. In privacy mode the amount is
 * masked and the share left blank, while the name and icon remain.
 */
import {
  Icon,
  IconColor,
  IconSize,
  ListItem,
  maskOf,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useAppTheme,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { useFormatters } from '~/util/intl';
import { HomepageBalanceBreakdownTestIds as ids } from '../testIds';
import { formatShare } from './Allocation';
import { getBalanceBreakdownSliceColors, getSliceLabel, SLICE_ICON_SYMBOLS, SLICE_ICONS } from './sliceLooks';
import { sliceSources } from './sliceSources';
import type { SliceShare } from './summarizeSlices';

/**
 * onPress is optional because useHomepageBalanceBreakdownNavigation returns undefined for a slice
 * without a screen. The arrow is drawn only when there is a handler.
 */
export type SliceRowProps = { slice: SliceShare; isHidden: boolean; onPress?: () => void };

export function SliceRow({ slice, isHidden, onPress }: SliceRowProps) {
  const tw = useTailwind();
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const currency = useSelector(selectCurrentCurrency);
  const { key, status, valueFiat } = slice;
  const backgroundColor = getBalanceBreakdownSliceColors(useAppTheme().themeAppearance)[key];
  // Undefined for perps and defi, which have a text symbol in SLICE_ICON_SYMBOLS instead.
  const iconName = SLICE_ICONS[key];
  // A slice gets a tag through its entry in the table of sources, so this row needs no special
  // case. A key without an entry simply has no tag.
  const ApyTag = sliceSources.find(key)?.ApyTag;
  // The mask does not depend on the value, so its length reveals nothing about the amount. Loading
  // and error replace this text further down, since valueFiat is 0 in those states and would look
  // like an empty balance.
  const value = isHidden ? maskOf(SensitiveTextLength.Short) : formatCurrencyWithMinThreshold(valueFiat, currency);

  return (
    <ListItem
      variant="one-line"
      testID={ids.ROW(key)}
      onPress={onPress}
      accessoryGap={3}
      startAccessory={
        <View style={tw('flex-row items-center gap-3')}>
          <View testID={ids.DOT(key)} style={[tw('h-3 w-0.5 rounded-full'), { backgroundColor }]} />
          <View testID={ids.ICON(key)} style={tw('w-6 items-center')}>
            {iconName ? <Icon name={iconName} size={IconSize.Md} /> : <Text>{SLICE_ICON_SYMBOLS[key]}</Text>}
          </View>
        </View>
      }
      title={getSliceLabel(key)}
      titleEndAccessory={
        <View style={tw('flex-row items-center gap-2')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.PERCENTAGE(key)}>
            {isHidden ? '' : formatShare(slice)}
          </Text>
          {ApyTag ? <ApyTag testID={ids.APY} skeletonTestID={ids.APY_SKELETON} /> : null}
        </View>
      }
      value={
        status === 'loading' ? (
          <Skeleton width={72} testID={ids.SKELETON(key)} />
        ) : status === 'error' ? (
          strings('homepage.unavailable')
        ) : (
          value
        )
      }
      valueProps={{ testID: ids.VALUE(key) }}
      endAccessory={
        onPress && (
          <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} testID={ids.ARROW(key)} />
        )
      }
    />
  );
}
