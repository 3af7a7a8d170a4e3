/*
 * Builds a fiat quote for buying the money account's token straight from a seller, with no relay
 * quote in it. The seller is asked twice, because its fee is known only from an offer and has to
 * be added to the typed amount. The second offer supplies the fee that is shown, while the token
 * amounts come from the required token. Without a token address or either offer there is no quote.
 */
import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { CHAIN_ID_MONAD, TransactionPayStrategy } from '../../constants';
import type {
  TransactionPayControllerMessenger,
  TransactionPayFiatValue,
  TransactionPayQuote,
  TransactionPayRequiredToken,
} from '../../types';
import { getKusdAddress } from '../../utils/tokens';
import { type FiatQuote, getRampsProviderFee } from './fees';
import { getRampsQuote } from './rampsQuote';

const NO_VALUE: TransactionPayFiatValue = { fiat: '0', usd: '0' };
const NO_AMOUNT = { ...NO_VALUE, human: '0', raw: '0' };

/** Buys the money account's own dollars, which are delivered there without a conversion. */
export async function getDirectKusdFiatQuote({
  amountFiat,
  fiatPaymentMethod,
  messenger,
  moneyAccountAddress,
  requiredToken,
}: {
  amountFiat: string;
  fiatPaymentMethod: string;
  messenger: TransactionPayControllerMessenger;
  moneyAccountAddress: Hex;
  requiredToken: TransactionPayRequiredToken;
  transactionId: string;
}): Promise<TransactionPayQuote<FiatQuote> | undefined> {
  const address = getKusdAddress(messenger, CHAIN_ID_MONAD);
  if (!address) return undefined;
  const askSeller = (amount: BigNumber) =>
    getRampsQuote({
      amount,
      asset: { address, chainId: CHAIN_ID_MONAD },
      fiatPaymentMethod,
      messenger,
      walletAddress: moneyAccountAddress,
    });
  const firstOffer = await askSeller(new BigNumber(amountFiat));
  // With 100 typed and a fee of 3 in the first offer, the second request is for 103. A missing
  // first offer skips it.
  const rampsQuote = firstOffer && (await askSeller(getRampsProviderFee(firstOffer).plus(amountFiat)));
  if (!rampsQuote) return undefined;
  const fee = getRampsProviderFee(rampsQuote).toFixed();
  // The typed amount is taken as dollars, so both currencies carry the same number.
  const value = { fiat: amountFiat, usd: amountFiat };
  const { amountHuman: human, amountRaw: raw } = requiredToken;
  // Source amount, source balance and target minimum are the same raw number, since nothing is
  // converted on the way.
  return {
    strategy: TransactionPayStrategy.Fiat,
    request: {
      from: moneyAccountAddress,
      isPostQuote: true,
      sourceBalanceRaw: raw,
      sourceTokenAmount: raw,
      sourceChainId: CHAIN_ID_MONAD,
      sourceTokenAddress: address,
      targetAmountMinimum: raw,
      targetChainId: requiredToken.chainId,
      targetTokenAddress: requiredToken.address,
    },
    sourceAmount: { ...value, human, raw },
    targetAmount: value,
    dust: NO_VALUE,
    estimatedDuration: 0,
    fees: {
      nembra: NO_VALUE,
      provider: { fiat: fee, usd: fee },
      providerFiat: { fiat: fee, usd: fee },
      sourceNetwork: { estimate: NO_AMOUNT, max: NO_AMOUNT },
      targetNetwork: NO_VALUE,
    },
    original: { rampsQuote },
  };
}
