import { formatPrice } from '@nembra/predict-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectTickerByChainId } from '~/selectors/networkController';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { roundFunds } from '../parts/formatFunds';

/** The received token, if no other is known. */
const DOLLAR = 'USDC';

export type WithdrawTokenInfo = {
  /** True if the money was converted to another token on its way. */
  isPostQuote: boolean;
  /** The expected value in dollars. */
  targetFiat?: number;
  tokenSymbol: string;
};

export function resolveWithdrawTokenInfo(state: RootState, transactionId?: string): WithdrawTokenInfo {
  const pay = transactionId ? selectTransactionMetadataById(state, transactionId)?.nembraPay : undefined;
  if (!pay?.isPostQuote) return { isPostQuote: false, tokenSymbol: DOLLAR };
  const { chainId, tokenSymbol } = pay;
  const targetFiat = Number(pay.targetFiat);
  const ticker = chainId ? selectTickerByChainId(state, chainId) : undefined;
  return {
    isPostQuote: true,
    ...(Number.isFinite(targetFiat) && targetFiat > 0 && { targetFiat }),
    // From the payment: the wallet lists a token that it has never held only some time after its arrival.
    tokenSymbol: tokenSymbol || ticker || DOLLAR,
  };
}

/** The message for a completed withdrawal. `amount` is in dollars, and undefined if it is no longer known. */
export function getWithdrawConfirmedMessage(transactionId: string | undefined, amount: number | undefined) {
  const { isPostQuote, targetFiat, tokenSymbol } = resolveWithdrawTokenInfo(
    ReduxService.store.getState(),
    transactionId,
  );
  const title = strings('predict.withdraw.withdraw_completed');
  const arrived = isPostQuote ? (targetFiat ?? amount) : amount;
  if (arrived === undefined) return { title, description: strings('predict.withdraw.completed_unknown') };
  return {
    title,
    description: isPostQuote
      ? strings('predict.withdraw.withdraw_any_token_completed_subtitle', {
          amount: formatPrice(roundFunds(arrived)),
          token: tokenSymbol,
        })
      : strings('predict.withdraw.withdraw_completed_subtitle', { amount: formatPrice(roundFunds(arrived)) }),
  };
}
