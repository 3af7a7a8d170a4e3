import { BannerAlert, BannerAlertSeverity, Box, Button, Figure, Screen, Text, TextColor } from '@nembra/design-system';
import { isUserRejection } from '@nembra/primitives';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { ErrorView, PaymentMethodIcon } from '~/components/UI/Ramp';
import { SaleError, sendSaleTransaction, trackEvent } from '~/core/Ramps';
import { strings } from '~/locales/i18n';
import type { AggregatorFiatOrder } from '~/reducers/fiatOrders';
import { requestConfirmation } from '~/screens/Confirmations';
import { getOrderById } from '~/selectors/fiatOrders';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { leadBack } from '../details/RampOrderDetailsScreen';
import { writeCrypto, writeMoney } from '../formatOrder';
import { readFiatOrder } from '../orderFacts';
import { RampSendSelectorsIDs as IDs } from '../testIds';
import { useSalePayment } from './useSalePayment';

export function RampSendScreen() {
  const { orderId } = useParams<{ orderId: string }>();
  const { goBack } = useNavigation();
  const order = useSelector((state: RootState) => getOrderById(state, orderId));
  if (order?.provider === 'AGGREGATOR' && order.orderType === 'SELL') return <Sale order={order} />;
  return <ErrorView asScreen description={strings('ramps_order_details.not_found')} {...leadBack(goBack)} />;
}

function Sale({ order }: { order: AggregatorFiatOrder }) {
  const navigation = useNavigation();
  const { status } = useSalePayment(order);
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState<string>();
  const [isDone, setDone] = useState(false);
  const facts = readFiatOrder(order);
  const amount = `${writeCrypto(facts)} ${facts.cryptoSymbol}`;
  const hasLeft = status === 'asked' || status === 'sent';
  const method = order.data.paymentMethod;

  // The confirmation may still be on top of this screen.
  const hasEnded = useIsFocused() && isDone;
  useEffect(() => {
    if (hasEnded) navigation.goBack();
  }, [hasEnded, navigation]);

  const send = async () => {
    const properties = getEventProperties(order);
    setBusy(true);
    setMessage(undefined);
    trackEvent('OFFRAMP_SEND_TRANSACTION_INVOKED', properties);
    try {
      if (!(await sendSaleTransaction(order.id, requestConfirmation))) return;
      trackEvent('OFFRAMP_SEND_TRANSACTION_CONFIRMED', properties);
      setDone(true);
    } catch (error) {
      trackEvent('OFFRAMP_SEND_TRANSACTION_REJECTED', properties);
      if (isUserRejection(error)) return;
      const obstacle = error instanceof SaleError ? error.obstacle : 'failed';
      if (obstacle === 'failed') AppLogger.error(error, 'The crypto of a sale could not be sent');
      setMessage(strings(`ramps_order_details.send.obstacles.${obstacle}`));
    } finally {
      setBusy(false);
    }
  };

  return (
    <Screen
      title={strings('ramps_order_details.send.title')}
      onBack={navigation.goBack}
      testID={IDs.CONTAINER}
      footer={
        <Button
          size="lg"
          isFullWidth
          isLoading={isBusy}
          isDisabled={hasLeft || order.state !== 'CREATED'}
          onPress={send}
          testID={IDs.CONFIRM}
        >
          {strings(hasLeft ? 'ramps_order_details.send.sent' : 'ramps_order_details.send.confirm', { amount })}
        </Button>
      }
    >
      <Figure amount={writeCrypto(facts) ?? '…'} unit={facts.cryptoSymbol} testID={IDs.AMOUNT} />
      <Text color={TextColor.TextAlternative}>
        {strings('ramps_order_details.send.to_provider', { provider: facts.provider ?? '' })}
      </Text>
      <Box twClassName="flex-row items-center gap-4 py-6">
        <Box twClassName="h-10 w-10 items-center justify-center rounded-full bg-muted">
          <PaymentMethodIcon paymentMethodType={method.id.slice(method.id.lastIndexOf('/') + 1)} />
        </Box>
        <Box twClassName="shrink">
          <Text color={TextColor.TextAlternative}>{strings('ramps_order_details.send.you_receive')}</Text>
          <Text>
            {strings('ramps_order_details.send.payout', {
              amount: writeMoney(facts.fiatAmount, facts) ?? facts.currency,
              method: method.name ?? '',
            })}
          </Text>
        </Box>
      </Box>
      {message ? <BannerAlert severity={BannerAlertSeverity.Warning} description={message} /> : null}
    </Screen>
  );
}

const getEventProperties = ({
  amount,
  cryptoAmount,
  cryptocurrency,
  currency,
  data,
  network,
}: AggregatorFiatOrder) => ({
  crypto_amount: String(cryptoAmount),
  fiat_out: Number(amount),
  payment_method_id: data.paymentMethod.id,
  currency_source: cryptocurrency,
  currency_destination: currency,
  chain_id_source: network,
  provider_offramp: data.provider.name,
});
