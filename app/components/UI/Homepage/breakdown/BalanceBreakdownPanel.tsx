import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY,
  HOMEPAGE_BALANCE_BREAKDOWN_EXPOSURE_OPTIONS,
  HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import type { Holdings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { BALANCE_BREAKDOWN_SECTION_TEST_ID, HomepageBalanceBreakdownTestIds as ids } from '../testIds';
import { Allocation } from './Allocation';
import { BalanceHero } from './BalanceHero';
import { computeAggregateHero24hDelta } from './computeAggregateHero24hDelta';
import { SliceRow } from './SliceRow';
import { sliceSources } from './sliceSources';
import type { SliceKey } from './slices';
import { summarizeSlices } from './summarizeSlices';
import { useCaveat } from './useCaveat';
import { useHomepageBalanceBreakdownNavigation } from './useHomepageBalanceBreakdownNavigation';

export type BalanceBreakdownProps = {
  holdings: Holdings;
  onRetry: () => void;
  /** Receives whether an account without tokens has money elsewhere, such as in perps. */
  onOtherMoney: (hasOtherMoney: boolean) => void;
};

export function BalanceBreakdownSection(props: BalanceBreakdownProps) {
  return (
    <View testID={BALANCE_BREAKDOWN_SECTION_TEST_ID}>
      <BalanceBreakdownPanel {...props} />
    </View>
  );
}

/** The selected account's total balance, and how it is distributed. */
export function BalanceBreakdownPanel({ holdings, onRetry, onOtherMoney }: BalanceBreakdownProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const getOpener = useHomepageBalanceBreakdownNavigation();
  const { showRows } = useABTest(
    HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY,
    HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS,
    HOMEPAGE_BALANCE_BREAKDOWN_EXPOSURE_OPTIONS,
  ).variant;

  const summary = summarizeSlices(sliceSources.lines().map(([, { useSlice: readSlice }]) => readSlice(holdings)));
  const { shares, status, totalFiat } = summary;
  const hasOtherMoney = holdings.isEmpty && totalFiat > 0;
  useEffect(() => onOtherMoney(hasOtherMoney), [onOtherMoney, hasOtherMoney]);
  const isEmpty = holdings.isEmpty && !hasOtherMoney;
  const isOld = holdings.isOld || shares.some((slice) => slice.isOld);
  const caveat = useCaveat(holdings, summary);
  const deltaOf = (key: SliceKey) => shares.find((slice) => slice.key === key && slice.status === 'ready')?.delta;
  const delta = computeAggregateHero24hDelta({
    tokensDelta: deltaOf('tokens'),
    includePerpsContribution: deltaOf('perps') !== undefined,
    perpsFiatContribution: deltaOf('perps')?.amount ?? 0,
    totalFiat,
  });

  return (
    <View testID={ids.CONTAINER} style={tw('gap-6')}>
      <BalanceHero {...{ status, totalFiat, delta, caveat, isOld, isEmpty, onRetry }} />
      {isEmpty ? null : showRows ? (
        <View style={tw('gap-2')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.ALLOCATION_TITLE}>
            {strings('homepage.allocation')}
          </Text>
          <Allocation {...summary} isOld={isOld} isHidden={isHidden} hasLegend={false} />
          <View testID={ids.ROWS}>
            {shares.map((slice) => (
              <SliceRow key={slice.key} slice={slice} isHidden={isHidden} onPress={getOpener(slice.key)} />
            ))}
          </View>
        </View>
      ) : (
        // Also shown for a single slice: most others load after the tokens, and the page would jump.
        <Allocation {...summary} isOld={isOld} isHidden={isHidden} hasLegend />
      )}
    </View>
  );
}
