import {
  FontWeight,
  Icon,
  IconColor,
  Skeleton,
  Text,
  Touchable,
  type TouchableProps,
  useTailwind,
} from '@nembra/design-system';
import type { RampsPaymentMethod } from '@nembra/ramps-controller';
import { strings } from '~/locales/i18n';
import { PaymentMethodIcon } from '../PaymentMethodIcon';

type PaymentMethodPillProps = Pick<TouchableProps, 'onPress' | 'testID'> & {
  paymentMethod: RampsPaymentMethod | null;
  isLoading: boolean;
};

/** The selected payment method. A press changes it. */
export function PaymentMethodPill({ paymentMethod, isLoading, ...props }: PaymentMethodPillProps) {
  const tw = useTailwind();
  if (isLoading && !paymentMethod) return <Skeleton width={160} height={44} />;
  return (
    <Touchable
      {...props}
      accessibilityHint={strings('fiat_on_ramp.change_payment_method')}
      style={[tw('min-h-11 flex-row items-center gap-2 self-start rounded-lg bg-section px-3'), PILL]}
      pressedStyle={tw('bg-muted-pressed')}
    >
      <PaymentMethodIcon paymentMethodType={paymentMethod?.paymentType} />
      <Text fontWeight={FontWeight.Medium} maxFontSizeMultiplier={1.4} twClassName="shrink">
        {paymentMethod?.name ?? strings('fiat_on_ramp.payment_method')}
      </Text>
      <Icon name="ArrowDown" color={IconColor.IconAlternative} />
    </Touchable>
  );
}

const PILL = { minWidth: 120, maxWidth: '100%' } as const;
