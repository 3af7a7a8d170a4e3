import type { PayToken } from '~/selectors/payTokens';
import { isMatchingPayToken, isTokenOf, type PayTokenReference, type TokensByChain } from '~/util/pay';

type Choice = {
  /** Sorted by value, the highest first. */
  tokens: readonly PayToken[];
  /** The token that the transaction needs. Paying with it needs no exchange. */
  requiredToken?: PayTokenReference;
  lastUsedToken?: PayTokenReference;
  stablecoins: TokensByChain;
  /** The amount to pay, in dollars. */
  amountUsd: number;
};

/**
 * The default token for paying: the required token, the one used last, a stablecoin or the most valuable one; each only
 * if its balance is sufficient. If none is, the most valuable one is returned, to show how much is missing.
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
