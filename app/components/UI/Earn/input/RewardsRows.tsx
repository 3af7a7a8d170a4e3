import { KeyValueRow, TextColor } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';
import type { EarnToken } from '../earnTokens/types';
import { InfoButton } from '../lending/InfoButton';
import { getYearlyReward } from './getYearlyReward';
import { EarnInputSelectorsIDs } from './testIds';

/** Estimated yearly rewards of an amount. */
export function RewardsRows({ token, amount }: { token: EarnToken; amount: string }) {
  const currency = useSelector(selectCurrentCurrency);
  const { experience, symbol, tokenFiatRate } = token;
  if (!experience.apr) return null;
  const reward = getYearlyReward(amount, experience.apr);
  return (
    <View testID={EarnInputSelectorsIDs.REWARDS}>
      <KeyValueRow
        variant="input"
        keyLabel={strings('earn_amount.rewards')}
        keyTextProps={{ variant: 'body-md' }}
        keyEndAccessory={
          <InfoButton title={strings('earn_amount.rewards')}>{strings('earn_amount.rewards_info')}</InfoButton>
        }
        value={`+${formatTokenQuantity(reward.toFixed(), locale)} ${symbol}`}
        valueTextProps={{ variant: 'body-md', color: TextColor.SuccessDefault }}
      />
      <KeyValueRow
        variant="input"
        keyLabel={strings('earn_amount.rewards_rate')}
        value={tokenFiatRate > 0 ? formatFiat(reward.times(tokenFiatRate), currency, 2) : ''}
        valueTextProps={{ color: TextColor.TextAlternative, fontWeight: 'regular' }}
      />
    </View>
  );
}
