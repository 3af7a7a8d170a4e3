import {
  FontWeight,
  Icon,
  IconColor,
  SensitiveText,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFunds } from '../parts/formatFunds';
import { PredictBuyPreviewSelectorsIDs as ids } from './testIds';
import { usePredictBuyAvailableBalance } from './usePredictBuyAvailableBalance';
import { usePredictPaymentToken } from './usePredictPaymentToken';

/** The payment method. Pressing it opens the list if there are several. */
export function PredictPayWithRow({ onPress }: { onPress: (() => void) | undefined }) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const isHidden = useSelector(selectPrivacyMode);
  const { selectedPaymentToken } = usePredictPaymentToken();
  const { availableBalance, isBalanceLoading } = usePredictBuyAvailableBalance();
  const name = selectedPaymentToken?.symbol ?? strings('predict.order.predict_balance');
  return (
    <Touchable
      isDisabled={!onPress}
      onPress={onPress}
      style={tw('min-h-12 flex-row items-center justify-between gap-x-3', isEnlarged && 'flex-wrap')}
      pressedStyle={{ opacity: 0.7 }}
      testID={ids.PAY_WITH_ROW}
    >
      <Text color={TextColor.TextAlternative}>{strings('predict.order.pay_with')}</Text>
      <View style={tw('shrink flex-row items-center gap-x-2', isEnlarged && 'ml-auto flex-wrap justify-end')}>
        <Text fontWeight={FontWeight.Medium} numberOfLines={1} style={tw('shrink')}>
          {name}
        </Text>
        {isBalanceLoading ? null : (
          <SensitiveText isHidden={isHidden} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {formatFunds(availableBalance)}
          </SensitiveText>
        )}
        {onPress ? <Icon name="ArrowRight" color={IconColor.IconAlternative} /> : null}
      </View>
    </Touchable>
  );
}
