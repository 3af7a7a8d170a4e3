import {
  Button,
  ButtonRow,
  HelpText,
  Screen,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { isTerminalOrderStatus } from '@nembra/ramps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { trackEvent } from '~/core/Ramps';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { showAlert } from '~/util/alert';
import { useFormatters } from '~/util/intl';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { ErrorView } from '../errors/ErrorView';
import { useRampNavigation } from '../flowNavigation';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { parseUserFacingError } from '../parseUserFacingError';
import { BankDetailRow } from './BankDetailRow';
import { isHttpUnauthorized } from './signIn';
import { useBankOrder } from './useBankOrder';
import { useOrderOutcome } from './useOrderOutcome';

const { RAMP } = RouteNames;
const ENDS = { CANCELLED: 'cancelled', FAILED: 'failed', ID_EXPIRED: 'expired' } as const;
/** With these statuses the provider has received the money, even if the user has not confirmed the transfer. */
const RECEIVED: readonly unknown[] = ['PENDING', 'COMPLETED'];

type BankDetailsParams = { orderId: string; headlessSessionId?: string };

/** The bank account to which the user has to transfer the money. The crypto is sent after it has arrived. */
export function V2BankDetails() {
  const tw = useTailwind();
  const navigation = useRampNavigation();
  const params = useParams<BankDetailsParams>();
  const { formatCurrency } = useFormatters();
  const { userRegion } = useRampsUserRegion();
  const signInAgain = () => navigation.advance(RAMP.ENTER_EMAIL, params);
  const { order, details, error: readError, readAgain } = useBankOrder(params.orderId, signInAgain);
  const [isHidden, setIsHidden] = useState(false);
  const [busyWith, setBusyWith] = useState<'transfer' | 'cancel'>();
  const [error, setError] = useState<string>();

  async function run(kind: 'transfer' | 'cancel', context: string, work: () => Promise<void>): Promise<void> {
    if (busyWith) return;
    setError(undefined);
    setBusyWith(kind);
    try {
      await work();
    } catch (failure) {
      if (isHttpUnauthorized(failure)) signInAgain();
      else {
        AppLogger.error(failure, context);
        setError(parseUserFacingError(failure, strings('deposit.bank_details.error_message')));
      }
    } finally {
      setBusyWith(undefined);
    }
  }
  /** A purchase started by another feature returns to that feature. */
  const leave = () => (params.headlessSessionId ? navigation.dismissFlow() : navigation.goBack());

  const handleBankTransferSent = () =>
    run('transfer', 'V2BankDetails: handleBankTransferSent', async () => {
      if (!order) return;
      const paymentMethodId = order.paymentMethod?.id;
      if (!paymentMethodId) throw new Error('Payment method not found or empty');
      await EngineHolder.context.RampsController.transakConfirmPayment(order.providerOrderId, paymentMethodId);
      trackEvent('RAMPS_TRANSACTION_CONFIRMED', {
        ramp_type: 'DEPOSIT',
        provider_order_id: order.providerOrderId,
        amount_source: Number(order.fiatAmount),
        amount_destination: Number(order.cryptoAmount),
        exchange_rate: Number(order.exchangeRate),
        gas_fee: 0,
        processing_fee: 0,
        total_fee: Number(order.totalFeesFiat),
        payment_method_id: paymentMethodId,
        country: userRegion?.country.isoCode,
        chain_id: order.network?.chainId ?? '',
        currency_destination: order.cryptoCurrency?.assetId ?? '',
        currency_source: order.fiatCurrency?.symbol ?? '',
      });
      if (params.headlessSessionId) navigation.dismissFlow();
      else navigation.advance(RAMP.ORDER_PROCESSING, { orderId: order.providerOrderId });
    });

  const cancel = () =>
    run('cancel', 'V2BankDetails: the order could not be cancelled', async () => {
      if (!order) return;
      const { RampsController } = EngineHolder.context;
      await RampsController.transakCancelOrder(order.providerOrderId);
      // The polling reports the end of the order. Here it only has to leave the "waiting for money" state.
      await RampsController.transakGetOrder(order.providerOrderId, order.walletAddress).catch(() => undefined);
      leave();
    });
  const askToCancel = () =>
    showAlert({
      title: strings('deposit.bank_details.cancel_title'),
      message: strings('deposit.bank_details.cancel_description'),
      buttons: [
        { text: strings('deposit.bank_details.keep'), style: 'cancel' },
        { text: strings('deposit.bank_details.cancel_order'), style: 'destructive', onPress: () => void cancel() },
      ],
    });

  const outcome = useOrderOutcome(order);
  const received = RECEIVED.includes(order?.status) && outcome;
  const isOpen = order !== undefined && !isTerminalOrderStatus(order.status) && !received && !order.isPaymentSent;
  const end = ENDS[order?.status as keyof typeof ENDS];
  const amount = order && formatCurrency(order.fiatAmount, order.fiatCurrency?.symbol ?? '');
  const crypto = `${formatTokenQuantity(order?.cryptoAmount ?? 0, locale)} ${order?.cryptoCurrency?.symbol ?? ''}`;
  return (
    <Screen
      title={strings('deposit.bank_details.bar_title')}
      onBack={leave}
      footer={
        <>
          {error ? (
            <HelpText severity="danger" showIcon>
              {error}
            </HelpText>
          ) : null}
          {isOpen ? (
            <ButtonRow>
              <Button
                isFullWidth
                variant="secondary"
                isLoading={busyWith === 'cancel'}
                isDisabled={busyWith === 'transfer'}
                onPress={askToCancel}
              >
                {strings('deposit.bank_details.cancel_order')}
              </Button>
              <Button
                isFullWidth
                isLoading={busyWith === 'transfer'}
                isDisabled={!details || busyWith === 'cancel'}
                onPress={handleBankTransferSent}
              >
                {strings('deposit.bank_details.sent')}
              </Button>
            </ButtonRow>
          ) : null}
        </>
      }
    >
      {end ? (
        // Money sent now would not belong to any order.
        <ErrorView
          title={strings(`ramps_order_details.${end}.title`)}
          description={strings(`ramps_order_details.${end}.buy`)}
        />
      ) : received ? (
        // If the bank details were still shown, the user might pay twice.
        <ErrorView
          icon="info"
          title={strings(`deposit.order_processing.${received}.title`, { crypto })}
          description={strings(`deposit.order_processing.${received}.description`, { crypto })}
        />
      ) : readError ? (
        <ErrorView description={readError} ctaOnPress={readAgain} />
      ) : (
        <View style={tw('gap-6')}>
          <View style={tw('gap-2')}>
            <TitleStandard title={strings('deposit.bank_details.title', { amount: amount ?? '' })} />
            <Text color={TextColor.TextAlternative}>{strings('deposit.bank_details.description', { crypto })}</Text>
          </View>
          {isHidden ? null : (
            <View style={tw('rounded-xl bg-section px-4 py-2')}>
              {details?.fields?.map(({ name, value }) => <BankDetailRow key={name} label={name} value={value} />) ??
                [0, 1, 2].map((index) => <Skeleton key={index} height={48} />)}
            </View>
          )}
          <View style={tw('flex-row')}>
            <TextButton startIconName={isHidden ? 'Eye' : 'EyeSlash'} onPress={() => setIsHidden(!isHidden)}>
              {strings(isHidden ? 'deposit.bank_details.show' : 'deposit.bank_details.hide')}
            </TextButton>
          </View>
        </View>
      )}
    </Screen>
  );
}
