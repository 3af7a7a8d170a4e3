import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { usePatience } from '~/hooks/usePatience';
import { strings } from '~/locales/i18n';
import { PREDICT_ORDER_WAIT_TEST_ID } from './testIds';

type Props = {
  isPlacing: boolean;
  /** True while the order waits for its deposit. */
  isDepositing?: boolean;
};

/** Says that the sheet can be closed. An order may wait up to a minute for the result of an earlier one. */
export function OrderWaitNote({ isPlacing, isDepositing = false }: Props) {
  const tw = useTailwind();
  const isPatient = usePatience(isPlacing && 'order');
  if (!isDepositing && (!isPlacing || isPatient)) return null;
  return (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      aria-live="polite"
      style={tw('text-center')}
      testID={PREDICT_ORDER_WAIT_TEST_ID}
    >
      {strings(isDepositing ? 'predict.order.money_on_its_way' : 'predict.order.takes_long')}
    </Text>
  );
}
