import { DECIMAL_PRECISION_CONFIG, getPerpsDisplaySymbol, type PerpsOrder } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat } from '~/util/perps';
import { useMarketLeverage } from '../hooks/useMarketLeverage';
import { useMinimumOrderAmount } from '../hooks/useMinimumOrderAmount';
import { usePerpsLiveAccount } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import {
  canonicalizeOrderPrice,
  getIncrementalMarginInsufficientBalanceError,
  isLimitPassed,
} from '../maths/orderAmounts';
import { getPerpsOrderTpSlWarnings } from '../maths/tpsl';
import { describeExits } from '../order/useOrderFigures';
import { KeypadEntrySheet } from '../parts/KeypadEntrySheet';
import { PerpsOrderDetailsViewSelectorsIDs as ids } from '../testIds';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTrading } from '../trading/usePerpsTrading';

/** Changes the price or size of an open order. Everything else stays the same. */
export function EditOrderSheet({
  order,
  field,
  onClose,
  onEdited,
  onSending,
}: {
  order: PerpsOrder;
  field: 'price' | 'size';
  onClose: () => void;
  onEdited?: () => void;
  /** Called when the change is sent and when it has been answered. */
  onSending?: (isSending: boolean) => void;
}) {
  const { symbol, price, remainingSize, size, reduceOnly, takeProfitPrice, stopLossPrice } = order;
  const direction = order.side === 'buy' ? 'long' : 'short';
  const left = remainingSize || size;
  const isPrice = field === 'price';
  const mask = useMask();
  const { editOrder } = usePerpsTrading();
  const [trader] = useState(readTrader);
  const [entry, setEntry] = useState(() => new BigNumber(isPrice ? price : left).toFixed());
  const { marketData, isLoading } = usePerpsMarketData({ asset: symbol, isHeld: true });
  const { minimumOrderAmount } = useMinimumOrderAmount({ asset: symbol });
  const { account } = usePerpsLiveAccount({ throttleMs: 500 });
  const leverage = useMarketLeverage(symbol);
  const marketPrice = Number(usePerpsLivePrices({ symbols: [symbol], throttleMs: 500 })[symbol]?.price) || 0;
  const szDecimals = marketData?.szDecimals ?? DECIMAL_PRECISION_CONFIG.FallbackSizeDecimals;

  /** The exchange only accepts a limited number of digits in a price. */
  const toSendable = (typed: string) => {
    const price = isPrice && marketData && canonicalizeOrderPrice(typed, szDecimals);
    return !price || new BigNumber(price).eq(typed) ? typed : price;
  };
  // Rounds again when the rules arrive later, so that the shown price is the one sent.
  const text = toSendable(entry);
  const next = {
    price: (isPrice && canonicalizeOrderPrice(text, szDecimals)) || price,
    size: isPrice ? left : new BigNumber(text || 0).decimalPlaces(szDecimals).toFixed(),
  };
  const worth = Number(next.size) * Number(next.price);
  const isUnchanged = new BigNumber(text || 0).eq(isPrice ? price : left);
  const limit = { limitPrice: next.price, direction, marketPrice } as const;
  const isFilledAtOnce = isLimitPassed({ type: 'limit', ...limit });
  const warnings = getPerpsOrderTpSlWarnings({ orderType: 'limit', ...limit, takeProfitPrice, stopLossPrice });
  const error = findError();

  function findError(): string | undefined {
    if (!(Number(text) > 0) || isUnchanged) return undefined;
    if (worth < minimumOrderAmount && !reduceOnly) {
      return strings('perps.order.validation.minimum_amount', { amount: formatPerpsFiat(minimumOrderAmount) });
    }
    const missing = getIncrementalMarginInsufficientBalanceError({
      editedNotionalUsd: worth,
      currentNotionalUsd: Number(left) * Number(price),
      spendableBalance: Number(account?.spendableBalance),
      leverage,
      reduceOnly,
      mask,
    });
    return missing || describeExits(warnings, direction)[0];
  }

  const change = (typed: string) => {
    if (toSendable(typed) === typed) setEntry(typed);
  };

  const confirm = async () => {
    const newOrder = {
      symbol,
      isBuy: order.side === 'buy',
      size: next.size,
      price: next.price,
      orderType: 'limit' as const,
      ...(reduceOnly && { reduceOnly }),
      ...(takeProfitPrice && { takeProfitPrice }),
      ...(stopLossPrice && { stopLossPrice }),
    };
    onSending?.(true);
    const { success } = await editOrder({ orderId: order.orderId, newOrder }, { trader });
    onSending?.(false);
    if (success) onEdited?.();
  };

  return (
    <KeypadEntrySheet
      title={strings('perps.order_details.edit_title')}
      text={text}
      prefix={isPrice ? '$' : undefined}
      unit={isPrice ? undefined : getPerpsDisplaySymbol(symbol)}
      // Until the rules are known, only as many decimals can be typed as every market allows.
      decimals={isPrice ? DECIMAL_PRECISION_CONFIG.MaxPriceDecimals : (marketData?.szDecimals ?? 0)}
      note={isFilledAtOnce ? strings('perps.order.filled_at_once') : formatPerpsFiat(worth)}
      error={error}
      // Rounding with another market's rules could change the price or size.
      obstacle={marketData || isLoading ? undefined : strings('perps.order.validation.no_rules')}
      isConfirmDisabled={isUnchanged || !marketData}
      confirmLabel={strings('perps.order_details.save')}
      onChange={change}
      onConfirm={() => void confirm()}
      onClose={onClose}
      testID={isPrice ? ids.EDIT_PRICE_SHEET : ids.EDIT_SIZE_SHEET}
    />
  );
}
