import {
  Button,
  ButtonRow,
  Screen,
  StationRuler,
  Text,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectRampsOrders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { ErrorView } from '../errors/ErrorView';
import { useRampNavigation } from '../flowNavigation';
import { ORDER_PROCESSING_TEST_IDS as ids } from './testIds';
import { useOrderOutcome } from './useOrderOutcome';

/** The progress of a bank transfer until the crypto arrives. The user can leave this screen. */
export function OrderProcessing() {
  const tw = useTailwind();
  const navigation = useRampNavigation();
  const { orderId } = useParams<{ orderId: string }>();
  const order = useSelector((state: RootState) =>
    selectRampsOrders(state).find(({ providerOrderId }) => providerOrderId === orderId),
  );
  const outcome = useOrderOutcome(order);
  const crypto = `${formatTokenQuantity(order?.cryptoAmount ?? 0, locale)} ${order?.cryptoCurrency?.symbol ?? ''}`;
  const openOrder = () => navigation.showOrder({ orderId });
  return (
    <Screen
      onBack={navigation.dismissFlow}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" isDisabled={!order} onPress={openOrder}>
            {strings('deposit.order_processing.details')}
          </Button>
          <Button isFullWidth testID={ids.MAIN_ACTION_BUTTON} onPress={navigation.dismissFlow}>
            {strings('deposit.order_processing.done')}
          </Button>
        </ButtonRow>
      }
    >
      {order ? (
        <View style={tw('gap-6')}>
          <View style={tw('gap-2')}>
            <TitleStandard title={strings(`deposit.order_processing.${outcome}.title`, { crypto })} />
            <Text color={TextColor.TextAlternative}>
              {strings(`deposit.order_processing.${outcome}.description`, { crypto })}
            </Text>
          </View>
          {outcome === 'failed' ? null : (
            <StationRuler
              stations={(['ordered', 'transfer', 'arrived'] as const).map((station) =>
                strings(`deposit.order_processing.${station}`),
              )}
              position={outcome === 'completed' ? 2 : 1}
              accessibilityLabel={strings('deposit.order_processing.progress')}
            />
          )}
        </View>
      ) : (
        <ErrorView description={strings('deposit.order_processing.unknown')} />
      )}
    </Screen>
  );
}
