/*
 * Watches the live price of a market order that is about to be paid for and opens a sheet when the
 * price is beyond the worst one the order accepts. The sheet offers to pay anyway or to go back.
 * Both buttons only start closing it; the outcome is settled in the callback that the sheet
 * receives as `goBack`, which dismisses the notice and, after going back, also rejects the pending
 * approval.
 */
import { type BottomSheetRef, Button, ButtonRow, Text, TextColor } from '@nembra/design-system';
import { getPerpsDisplaySymbol, getWorstPrice, type PerpsOrderParams } from '@nembra/perps-controller';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { formatPerpsPrice } from '~/util/perps';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { PerpsProModalPortal } from '../pro/PerpsProModalPortal';
import { PerpsQuoteExpiredSelectorsIDs as ids } from '../testIds';

/**
 * `transactionId` also serves as the id of the pending approval to reject.
 */
type Props = { transactionId: string; order: PerpsOrderParams };

/** Warns once, before the payment for an order, that the price is now outside the order's slippage limit. */
export function PerpsQuoteExpiredNotice({ transactionId, order }: Props) {
  // Until a price arrives this is NaN, which fails both comparisons below, so no warning appears.
  const price = Number(usePerpsLivePrices({ symbols: [order.symbol] })[order.symbol]?.price);
  const [isTold, setTold] = useState(false);
  const worst = Number(getWorstPrice(order));
  // The worst price itself is still accepted. With a worst price of 101, a purchase expires at
  // 101.5 but not at 101; a sale with 99 expires at 98.5.
  const isExpired = order.orderType === 'market' && (order.isBuy ? price > worst : price < worst);
  // The sheet also disappears if the price returns within the limit before the user answers. Once
  // dismissed, it stays away for as long as this component is mounted.
  if (!isExpired || isTold) return null;
  const close = () => setTold(true);
  return (
    <PerpsProModalPortal onRequestClose={close}>
      <PerpsQuoteExpiredModal transactionId={transactionId} order={order} price={price} onClose={close} />
    </PerpsProModalPortal>
  );
}

function PerpsQuoteExpiredModal({ transactionId, order, price, onClose }: Props & { price: number; onClose(): void }) {
  const sheet = useRef<BottomSheetRef>(null);
  // A ref, since the choice is only read when the sheet closes and needs no render.
  const isGivenUp = useRef(false);
  const close = () => sheet.current?.onCloseBottomSheet();
  const leave = () => {
    onClose();
    // Closing the payment returns to the order form, which shows the current price.
    if (isGivenUp.current) Engine.rejectPendingApproval(transactionId, undefined, { ignoreMissing: true });
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.quote_expired.title')}
      goBack={leave}
      testID={ids.CONTAINER}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={close} testID={ids.KEEP_BUTTON}>
            {strings('perps.quote_expired.pay_anyway')}
          </Button>
          <Button
            isFullWidth
            onPress={() => {
              // Must be set before closing, because `leave` reads it to decide whether to reject
              // the payment.
              isGivenUp.current = true;
              close();
            }}
            testID={ids.BACK_BUTTON}
          >
            {strings('perps.quote_expired.back')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>
        {strings('perps.quote_expired.text', {
          market: getPerpsDisplaySymbol(order.symbol),
          seen: formatPerpsPrice(order.currentPrice ?? 0),
          price: formatPerpsPrice(price),
        })}
      </Text>
    </TitledSheet>
  );
}
