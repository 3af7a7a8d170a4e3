import { useTailwind } from '@nembra/design-system';
import type { RampsPaymentMethod } from '@nembra/ramps-controller';
import { View } from 'react-native';
import { PaymentMethodIcon } from '~/components/UI/Ramp';

/** The icon of a payment method, in the size of a token icon. */
export function FiatMethodAvatar({ method }: { method: Pick<RampsPaymentMethod, 'id' | 'paymentType'> }) {
  const tw = useTailwind();
  return (
    <View style={tw('h-10 w-10 items-center justify-center rounded-full bg-muted')}>
      <PaymentMethodIcon paymentMethodType={method.paymentType ?? method.id.split('/').at(-1)} />
    </View>
  );
}
