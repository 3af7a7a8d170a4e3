import { strings } from '~/locales/i18n';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { formatSecondaryTokenAmount } from '~/util/swaps';
import type { PostTradeParams } from './types';

const write = (amount: string) => formatAmountWithLocaleSeparators(formatSecondaryTokenAmount(amount) ?? amount);

/** For example "0.25 ETH to 844.87 USDC". Undefined while any part is missing. */
export function getTradeSubtitle({
  sourceAmount,
  destAmount,
  sourceToken,
  destToken,
}: Pick<PostTradeParams, 'sourceAmount' | 'destAmount' | 'sourceToken' | 'destToken'>): string | undefined {
  if (!sourceAmount || !destAmount || !sourceToken?.symbol || !destToken?.symbol) return undefined;
  return strings('bridge.post_trade_modal.trade_subtitle', {
    sourceAmount: write(sourceAmount),
    sourceSymbol: sourceToken.symbol,
    destAmount: write(destAmount),
    destSymbol: destToken.symbol,
  });
}
