import {
  Figure,
  HeaderStandard,
  ListItem,
  Screen,
  SegmentedControl,
  Skeleton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { PooledStakingApiService } from '@nembra/earn-controller';
import { formatChainIdToCaip, formatChainIdToDec, fromTokenMinimalUnit } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import type { EarnTokenKey } from '../earnTokens/types';
import { fixDisplayAmount } from '../staking/banners';
import { EarningsHistoryChart } from './EarningsHistoryChart';
import {
  DateRange,
  EARNINGS_HISTORY_DAYS_LIMIT,
  EARNINGS_HISTORY_TIME_PERIOD_DEFAULT,
  groupEarnings,
} from './earningsHistory';

const RANGES = [
  { range: DateRange.DAILY, label: 'stake.history.days' },
  { range: DateRange.MONTHLY, label: 'stake.history.months' },
  { range: DateRange.YEARLY, label: 'stake.history.years' },
] as const;

const writeEther = (wei: bigint) => fixDisplayAmount(fromTokenMinimalUnit(wei, 18), 6);
const toEth = (wei: bigint) => `${writeEther(wei)} ETH`;

/** What the account has earned by staking, by day, month or year. */
export function EarningsHistoryView() {
  const tw = useTailwind();
  const mask = useMask();
  const isHidden = useSelector(selectPrivacyMode);
  const { goBack } = useNavigation();
  const { token } = useParams<{ token: EarnTokenKey & { chainId: string } }>();
  const address = useSelector(selectSelectedInternalAccountByScope)(formatChainIdToCaip(token.chainId))?.address;
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const [range, setRange] = useState<DateRange>(EARNINGS_HISTORY_TIME_PERIOD_DEFAULT);
  const { data: rewards, isError } = useQuery({
    queryKey: ['earn', 'rewards', token.chainId, address],
    queryFn:
      address && mayAsk
        ? () =>
            new PooledStakingApiService({ url: buildSettings.stakingUrl }).getUserDailyRewards(
              formatChainIdToDec(token.chainId),
              address,
              EARNINGS_HISTORY_DAYS_LIMIT,
            )
        : skipToken,
    staleTime: MINUTE,
  });
  const periods = rewards && groupEarnings(rewards, range);
  const total = periods?.reduce((sum, period) => sum + period.total, 0n) ?? 0n;
  const isMissing = isError || !mayAsk;
  return (
    <Screen header={<HeaderStandard onBack={goBack} title={strings('stake.history.title')} />}>
      {periods ? (
        <View style={tw('gap-4')}>
          <View>
            <Figure amount={writeEther(total)} unit="ETH" isHidden={isHidden} />
            <Text color={TextColor.TextAlternative}>{strings('stake.history.earned')}</Text>
          </View>
          <EarningsHistoryChart
            data={[...periods].reverse().map((period) => ({ value: Number(period.total) }))}
            accessibilityLabel={strings('stake.history.chart', { amount: mask(toEth(total)) })}
          />
          <SegmentedControl
            options={RANGES.map((choice) => ({ value: choice.range, label: strings(choice.label) }))}
            value={range}
            onChange={setRange}
          />
          <View>
            {periods.map((period) => (
              <ListItem key={period.key} variant="one-line" title={period.label} value={mask(toEth(period.total))} />
            ))}
          </View>
          {periods.length === 0 ? <Text color={TextColor.TextAlternative}>{strings('stake.history.none')}</Text> : null}
        </View>
      ) : isMissing ? (
        <Text color={TextColor.TextAlternative}>{strings('stake.history.failed')}</Text>
      ) : (
        <Skeleton height={200} />
      )}
    </Screen>
  );
}
