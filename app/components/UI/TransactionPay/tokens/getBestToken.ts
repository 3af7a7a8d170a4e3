import type { PayToken } from '~/selectors/payTokens';
import { isMatchingPayToken, isTokenOf, type PayTokenReference, type TokensByChain } from '~/util/pay';

type Choice = {
  /** The dearest first. */
  tokens: readonly PayToken[];
  /** What the transaction needs. Paying with it costs no exchange. */
  requiredToken?: PayTokenReference;
  lastUsedToken?: PayTokenReference;
  stablecoins: TokensByChain;
  /** What is to be paid, in dollars. */
  amountUsd: number;
};

/**
 * What pays while the user has not chosen: the very token that is needed, the one used last, a stablecoin, or whatever
 * is worth most; each only if it suffices. When nothing does, the most valuable one shows how much is missing.
 */
export function getBestToken({
  tokens,
  requiredToken,
  lastUsedToken,
  stablecoins,
  amountUsd,
}: Choice): PayToken | undefined {
  const sufficient = tokens.filter(({ balanceUsd = 0 }) => balanceUsd > 0 && balanceUsd >= amountUsd);
  const find = (wanted: PayTokenReference | undefined) => sufficient.find((token) => isMatchingPayToken(wanted, token));
  return (
    find(requiredToken) ??
    find(lastUsedToken) ??
    sufficient.find((token) => isTokenOf(stablecoins, token)) ??
    sufficient[0] ??
    tokens[0]
  );
}
