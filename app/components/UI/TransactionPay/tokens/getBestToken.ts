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
  /** Whether the network fee of a payment with the token can be paid. */
  canPayFee(token: PayToken): boolean;
};

/**
 * The default token for paying: the required token, the one used last, a stablecoin or the most valuable one; each only
 * if its balance is sufficient and its network fee can be paid. If none can pay, one is still returned, to show what is
 * missing.
 */
export function getBestToken({
  tokens,
  requiredToken,
  lastUsedToken,
  stablecoins,
  amountUsd,
  canPayFee,
}: Choice): PayToken | undefined {
  const sufficient = tokens.filter(({ balanceUsd = 0 }) => balanceUsd > 0 && balanceUsd >= amountUsd);
  const payable = sufficient.filter(canPayFee);
  const candidates = payable.length > 0 ? payable : sufficient;
  const find = (wanted: PayTokenReference | undefined) => candidates.find((token) => isMatchingPayToken(wanted, token));
  return (
    find(requiredToken) ??
    find(lastUsedToken) ??
    candidates.find((token) => isTokenOf(stablecoins, token)) ??
    candidates[0] ??
    tokens[0]
  );
}
