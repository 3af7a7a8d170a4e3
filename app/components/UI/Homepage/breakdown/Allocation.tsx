import {
  Graduations,
  type Share,
  ShareRuler,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { getIntlNumberFormatter } from '@nembra/primitives';
import { memo, type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';
import { isDeepEqual } from '~/util/isDeepEqual';
import { HomepageBalanceBreakdownTestIds as ids } from '../testIds';
import { getSliceLabel } from './sliceLooks';
import { type BalanceSummary, joinSmallest, type SliceShare } from './summarizeSlices';

export type AllocationProps = BalanceSummary & { isOld: boolean; isHidden: boolean; hasLegend: boolean };

/**
 * The slices as shares of the total. Its height stays the same while it loads or is hidden, so that the page does not
 * jump.
 */
export const Allocation = memo(function Allocation({
  shares,
  status,
  totalFiat,
  isOld,
  isHidden,
  hasLegend,
}: AllocationProps) {
  useTexts();
  if (status === 'loading' || shares.some((slice) => slice.status === 'loading'))
    return <BlankRuler>{hasLegend && <Skeleton height={20} width={88} />}</BlankRuler>;
  if (isHidden) {
    return (
      <BlankRuler testID={ids.ALLOCATION_PRIVATE}>
        {hasLegend && (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('homepage.amounts_hidden')}
          </Text>
        )}
      </BlankRuler>
    );
  }
  if (status !== 'ready' || totalFiat === 0) return null;
  const shown = hasLegend ? joinSmallest(shares) : { own: shares };
  const drawn = shown.own.map(toShare);
  if (shown.others)
    drawn.push({ ...toShare(shown.others), label: strings('homepage.other_shares'), testID: undefined });
  return <ShareRuler shares={drawn} isStale={isOld} hasLegend={hasLegend} testID={ids.ALLOCATION_BAR} />;
}, isDeepEqual);

/** Empty when the share is unknown. */
export function formatShare({ percent, valueFiat }: SliceShare): string {
  if (percent === undefined) return '';
  const formatter = getIntlNumberFormatter(locale, { style: 'percent' });
  return percent === 0 && valueFiat > 0 ? `<${formatter.format(0.01)}` : formatter.format(percent / 100);
}

function toShare(slice: SliceShare): Share {
  const { key, valueFiat } = slice;
  return {
    label: getSliceLabel(key),
    part: valueFiat,
    value: formatShare(slice),
    color: key,
    testID: ids.ALLOCATION_SEGMENT(key),
  };
}

function BlankRuler({ children, testID }: { children: ReactNode; testID?: string }) {
  const tw = useTailwind();
  const color = useThemeColors()['tick-default'] ?? '';
  const ticks = useMemo(() => Array.from({ length: 50 }, (_, at) => ({ color, length: at % 5 ? 12 : 18 })), [color]);
  return (
    <View testID={testID} style={tw('gap-3')}>
      <Graduations ticks={ticks} height={28} />
      {children}
    </View>
  );
}
