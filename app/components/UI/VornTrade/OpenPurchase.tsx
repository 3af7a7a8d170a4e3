/*
 * Shows one purchase that has been opened but is not complete, with its amounts, its status and
 * what the user can do next. What is offered depends on two facts: the status reported for the
 * purchase, and whether a payment has already been sent. Before payment the user can pay or
 * cancel; while a payment is on its way there is no button; afterwards the purchase can be closed.
 * Both buttons call the exchange service, and its new state comes back through the props.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  ButtonVariant,
  Figure,
  KeyValueRow,
  Tag,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  getVornSettlementSymbol,
  isFinalVornStatus,
  type VornPublicConfig,
  VornPurchaseStatus,
} from '@nembra/vorn-protocol';
import { View } from 'react-native';
import { writeAmount } from '~/components/UI/VornCommerce';
import { describeVornError, VornPageFooter } from '~/components/UI/VornProgramme';
import type { VornDirectExchange, VornExchangeState } from '~/core/VornExchange';
import { strings, type TextKey } from '~/locales/i18n';
import { VornTradeSelectorsIDs as IDs } from './testIds';

type OpenPurchaseProps = { config: VornPublicConfig; exchange: VornDirectExchange; state: VornExchangeState };

/**
 * Keyed by plain strings, so a status that is not listed gives undefined instead of a type error.
 * COMPLETE has no entry because ExchangePanel doesn't show this component for it.
 */
const STATUS_KEYS = new Map<string, { status: TextKey; next: TextKey }>(
  Object.entries({
    [VornPurchaseStatus.WaitingPayment]: {
      status: 'vorn_trade.purchase.waiting',
      next: 'vorn_trade.purchase.waiting_next',
    },
    [VornPurchaseStatus.Confirming]: { status: 'vorn_trade.purchase.paid', next: 'vorn_trade.purchase.paid_next' },
    [VornPurchaseStatus.Expired]: { status: 'vorn_trade.purchase.expired', next: 'vorn_trade.purchase.expired_next' },
    [VornPurchaseStatus.Cancelled]: { status: 'vorn_trade.purchase.cancelled', next: 'vorn_trade.purchase.ended_next' },
    [VornPurchaseStatus.Refunded]: { status: 'vorn_trade.purchase.refunded', next: 'vorn_trade.purchase.ended_next' },
  } as const),
);

/** An open purchase, which replaces the form. */
export function OpenPurchase({ config, exchange, state }: OpenPurchaseProps) {
  const tw = useTailwind();
  const { purchase, action, error, isPending } = state;
  // The state type allows no purchase, so this narrows it for the lines below.
  if (!purchase) return null;
  const paid = `${writeAmount(purchase.paymentAmount, config.usdtDecimals)} ${getVornSettlementSymbol(config.chainId)}`;
  // The hash may not be recorded yet while the transaction is pending, so either one counts as
  // sent. This is what removes the pay button and prevents a second payment.
  const isSent = Boolean(purchase.paymentTxHash) || isPending;
  const isPayable = purchase.status === VornPurchaseStatus.WaitingPayment && !isSent;
  // The payment is out but the status still says waiting. It is shown as Confirming, so that the
  // user isn't asked to pay again.
  const isBooking = isSent && purchase.status === VornPurchaseStatus.WaitingPayment;
  // For an unlisted status the tag shows the raw status and the explanation is left out.
  const known = STATUS_KEYS.get(isBooking ? VornPurchaseStatus.Confirming : purchase.status);
  // Once a paid purchase has reached a final status, nothing more is awaited, so the close button
  // returns.
  const isPaidAndOver = Boolean(purchase.paymentTxHash) && isFinalVornStatus(purchase.status);
  // A payment was sent but the purchase expired, which needs other words than an expiry without
  // payment.
  const isLate = isSent && purchase.status === VornPurchaseStatus.Expired;
  // Paying and cancelling exclude each other: while one runs, its button shows progress and the
  // other is disabled. The second button is called cancel while the purchase can be paid and close
  // in all other cases, and both names run cancelPurchase.
  return (
    <View style={tw('gap-6')} testID={IDs.PURCHASE}>
      <View>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('vorn_trade.you_receive')}
        </Text>
        <Figure amount={writeAmount(purchase.vornAmount, config.vornDecimals)} unit="VORN" testID={IDs.RECEIVED} />
      </View>
      <View>
        <KeyValueRow keyLabel={strings('vorn_trade.you_pay')} value={paid} />
        <KeyValueRow
          keyLabel={strings('vorn_trade.purchase.status')}
          value={<Tag>{known ? strings(known.status) : purchase.status}</Tag>}
        />
      </View>
      {known ? <Text>{strings(isLate ? 'vorn_trade.purchase.late_next' : known.next)}</Text> : null}
      <VornPageFooter>
        {error ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={describeVornError(error)}
            testID={IDs.MESSAGE}
          />
        ) : null}
        {isPayable ? (
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            isLoading={action === 'buy'}
            isDisabled={action === 'cancel'}
            onPress={() => exchange.purchase(BigInt(purchase.paymentAmount), 0n)}
            testID={IDs.SUBMIT}
          >
            {strings('vorn_trade.purchase.pay', { amount: paid })}
          </Button>
        ) : null}
        {isSent && !isPaidAndOver ? null : (
          <Button
            size={ButtonSize.Lg}
            variant={isPayable ? ButtonVariant.Tertiary : ButtonVariant.Primary}
            isFullWidth
            isLoading={action === 'cancel'}
            isDisabled={action === 'buy'}
            onPress={exchange.cancelPurchase}
            testID={IDs.CANCEL}
          >
            {strings(isPayable ? 'vorn_trade.purchase.cancel' : 'vorn_trade.purchase.close')}
          </Button>
        )}
      </VornPageFooter>
    </View>
  );
}
