import { DEPOSIT_CONSTANTS } from '@nembra/perps-controller';
import { TransactionType } from '@nembra/transaction-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useExchangeableTokens } from '~/components/UI/TransactionPay';
import type { PayToken } from '~/selectors/payTokens';
import {
  selectPerpsNetwork,
  selectPerpsPayWithToken,
  selectPerpsSelectedAccountAddress,
} from '~/selectors/perpsController';
import { isMatchingPayToken } from '~/util/pay';
import { RESERVE } from './useOrdersOnTheirWay';

/** The cost of changing a token to dollars is only known once the payment is prepared, so this share is left for it. */
const COST_SHARE = 0.05;

export type OrderPayToken = PayToken & {
  /** The dollars that it provides for an order. */
  availableBalance: number;
};

/** The tokens that can pay for an order, and the one that the user chose. Without it, the perps balance pays. */
export function useOrderPayTokens(): { tokens: OrderPayToken[]; payToken?: OrderPayToken } {
  const isMainnet = useSelector(selectPerpsNetwork) === 'mainnet';
  const held = useExchangeableTokens(
    useSelector(selectPerpsSelectedAccountAddress),
    TransactionType.perpsDepositAndOrder,
  );
  const chosen = useSelector(selectPerpsPayWithToken);
  return useMemo(() => {
    const tokens = (isMainnet ? held : []).flatMap((token) => {
      // Deposits are whole dollars.
      const dollars = Math.floor((token.balanceUsd ?? 0) * (1 - COST_SHARE));
      const isEnough = dollars >= Number(DEPOSIT_CONSTANTS.MinAmount);
      return isEnough ? [{ ...token, availableBalance: dollars / RESERVE }] : [];
    });
    return { tokens, payToken: tokens.find((token) => isMatchingPayToken(chosen, token)) };
  }, [isMainnet, held, chosen]);
}
