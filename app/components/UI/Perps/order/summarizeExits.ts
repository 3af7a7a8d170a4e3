import { formatPercent } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat, PRICE_RANGES_UNIVERSAL } from '~/util/perps';
import { calculateRoEForPrice } from '../maths/tpsl';
import type { PerpsOrderForm } from './orderForm';

type Exits = Pick<PerpsOrderForm, 'direction' | 'leverage' | 'takeProfitPrice' | 'stopLossPrice'>;

const formatPrice = (price: string) => formatPerpsFiat(price, { ranges: PRICE_RANGES_UNIVERSAL });

/** For example "TP 30%, SL off", in percent of the order's margin. */
export function summarizeExits(form: Exits, entryPrice = 0): string {
  const { direction, leverage, takeProfitPrice, stopLossPrice } = form;
  const write = (price: string, isProfit: boolean) => {
    if (!price || !(entryPrice > 0) || !leverage) return strings('perps.order.off');
    const roe = calculateRoEForPrice(price, isProfit, false, { direction, leverage, entryPrice });
    const percent = Math.abs(Number(roe || 0));
    // An exit on the wrong side has no return, so its price is shown.
    return percent > 0 ? formatPercent(Math.round(percent)) : formatPrice(price);
  };
  if (!takeProfitPrice && !stopLossPrice) return strings('app_settings.notifications_opts.status_off');
  const takeProfit = `${strings('perps.order.tp')} ${write(takeProfitPrice, true)}`;
  return `${takeProfit}, ${strings('perps.order.sl')} ${write(stopLossPrice, false)}`;
}

/** For example "$99,747, $95,389". */
export const listExitPrices = ({ takeProfitPrice, stopLossPrice }: Exits): string =>
  [takeProfitPrice, stopLossPrice].filter(Boolean).map(formatPrice).join(', ');
