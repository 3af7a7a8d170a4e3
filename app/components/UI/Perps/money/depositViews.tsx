import { KeyValueRow } from '@nembra/design-system';
import { DEPOSIT_CONSTANTS, decodeUsdcTransfer, USDC_DECIMALS, USDC_SYMBOL } from '@nembra/perps-controller';
import type { Hex } from '@nembra/primitives';
import { createPayView, type PayArea } from '~/components/UI/TransactionPay';
import { strings } from '~/locales/i18n';
import { useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { formatPerpsPrice } from '~/util/perps';
import { describeCoins } from '../orders/describeCoins';
import { findOrderOfDeposit } from '../trading/orderRecords';
import { PerpsQuoteExpiredNotice } from './PerpsQuoteExpiredModal';
import { usePayReports } from './usePayReports';

const DEPOSIT: PayArea = {
  title: 'perps.deposit.title',
  // The USDC that the bridge accepts, on the transaction's own network.
  getToken: ({ chainId, txParams }) => ({
    address: txParams.to as Hex,
    chainId,
    symbol: USDC_SYMBOL,
    decimals: USDC_DECIMALS,
  }),
  minimumUsd: Number(DEPOSIT_CONSTANTS.MinAmount),
  returnsToSource: true,
};

/** Deposits dollars to the perps balance, paid with any token. */
export const perpsDepositView = createPayView(DEPOSIT);

/** Deposits dollars for an order, which is placed once they arrive. */
export const perpsDepositAndOrderView = createPayView({
  ...DEPOSIT,
  title: 'perps.deposit.title_with_order',
  // The transaction already contains the amount that the order needs.
  getInitialUsd: ({ txParams }) => decodeUsdcTransfer(txParams.data)?.amount,
  Rows: OrderRow,
  useReports: usePayReports,
});

function OrderRow() {
  const { id } = useTransactionMetadataOrThrow();
  const order = findOrderOfDeposit(id);
  if (!order) return null;
  const { symbol, isBuy, size, leverage = 1, price, orderType } = order;
  const side = strings(isBuy ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
  const at = orderType === 'limit' && price ? formatPerpsPrice(price) : strings('perps.order.market');
  return (
    <>
      <KeyValueRow
        keyLabel={strings('perps.deposit.followed_by')}
        value={`${describeCoins(size, symbol)}, ${leverage}x ${side}, ${at}`}
      />
      <PerpsQuoteExpiredNotice transactionId={id} order={order} />
    </>
  );
}
