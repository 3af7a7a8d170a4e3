import { PaymentMethodIcon } from '~/components/UI/Ramp';
import { strings } from '~/locales/i18n';
import { renderDelayToken, timeToDescription } from '~/util/ramps';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { ChoiceModal } from './ChoiceModal';

export function PaymentMethodSelectorModal() {
  const { isBuy, paymentMethods, selectedPaymentMethodId, setSelectedPaymentMethodId } = useRampSDK();
  return (
    <ChoiceModal
      title={strings('fiat_on_ramp_aggregator.payment_method_title')}
      disclaimer={strings(`fiat_on_ramp_aggregator.payment_method_disclaimer.${isBuy ? 'buy' : 'sell'}`)}
      choices={paymentMethods.map(({ id, name, delay }) => ({
        id,
        title: name ?? id,
        description: delay && timeToDescription(delay).map(renderDelayToken).join(' '),
        avatar: <PaymentMethodIcon paymentMethodType={id.split('/').at(-1)} />,
        isSelected: id === selectedPaymentMethodId,
        onPress: () => setSelectedPaymentMethodId(id),
      }))}
    />
  );
}
