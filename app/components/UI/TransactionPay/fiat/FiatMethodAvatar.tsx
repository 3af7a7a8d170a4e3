import { useTailwind } from '@nembra/design-system';
import type { RampsPaymentMethod } from '@nembra/ramps-controller';
import { View } from 'react-native';
import { PaymentMethodIcon } from '~/components/UI/Ramp';

/** As large as the picture of a token. */
export function FiatMethodAvatar({ method }: { method: Pick<RampsPaymentMethod, 'id' | 'paymentType'> }) {
  const tw = useTailwind();
  return (
    <View style={tw('h-10 w-10 items-center justify-center rounded-full bg-muted')}>
      <PaymentMethodIcon paymentMethodType={method.paymentType ?? method.id.split('/').at(-1)} />
    </View>
  );
}
