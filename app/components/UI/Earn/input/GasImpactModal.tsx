import {
  type BottomSheetRef,
  Button,
  ButtonSize,
  KeyValueRow,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatAmount, formatFiat, withDecimalMark } from '~/util/amounts';
import { useParams } from '~/util/navigation/navUtils';
import { EarnInputSelectorsIDs } from './testIds';

const { STAKING } = RouteNames;
type Params = NonNullable<RouteParams[typeof STAKING.MODALS.GAS_IMPACT]>;

/** Warns that the network fee of a stake is higher than its yearly rewards. */
export function GasImpactModal() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const currency = useSelector(selectCurrentCurrency);
  const sheet = useRef<BottomSheetRef>(null);
  const { amountWei, annualRewardsFiat, annualRewardsToken, chainId, ...fee } = useParams<Params>();
  const close = (then?: () => void) => sheet.current?.onCloseBottomSheet(then);
  const goOn = () =>
    close(() =>
      navigation.navigate('StakeScreens', {
        screen: STAKING.CONFIRMATION,
        params: { chainId, amountWei, action: 'STAKE' },
      }),
    );
  return (
    <TitledSheet
      ref={sheet}
      title={strings('earn_amount.gas_impact.title')}
      testID={EarnInputSelectorsIDs.GAS_IMPACT}
      footer={
        <View style={tw('gap-3')}>
          <Button size={ButtonSize.Lg} isFullWidth onPress={() => close()}>
            {strings('earn_amount.gas_impact.change')}
          </Button>
          <Button
            size={ButtonSize.Lg}
            variant="secondary"
            isFullWidth
            onPress={goOn}
            testID={EarnInputSelectorsIDs.GAS_IMPACT_CONTINUE}
          >
            {strings('earn_amount.gas_impact.continue')}
          </Button>
        </View>
      }
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-2">
        {strings('earn_amount.gas_impact.description')}
      </Text>
      <KeyValueRow
        keyLabel={strings('earn_amount.gas_impact.fee')}
        value={`${formatAmount(locale, new BigNumber(fee.estimatedGasFee))} ETH (${formatPercent(Number.parseFloat(fee.estimatedGasFeePercentage))})`}
      />
      <KeyValueRow
        keyLabel={strings('earn_amount.rewards')}
        value={`${withDecimalMark(locale, annualRewardsToken)} (${formatFiat(new BigNumber(annualRewardsFiat), currency, 2)})`}
      />
    </TitledSheet>
  );
}
