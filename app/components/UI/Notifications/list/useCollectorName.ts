import { isKnownCardToken } from '@nembra/card-controller';
import { type ProcessedNotification, TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { type Hex, isObject, toEvmCaipChainId, toHex } from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import {
  selectCardFeatureFlag,
  selectHasCardholderAccounts,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import type { RootState } from '~/store/types';
import { getOwnContractName } from '~/util/address';
import { getProviderByChainId } from '~/util/networks';
import { isOfTypeNodeGuard } from '../kinds/guards';

const isTokenPayment = isOfTypeNodeGuard([TRIGGER_TYPES.ERC20_SENT]);

/**
 * The name of the contract that has taken a payment with the card. The notification only tells the address to which the
 * contract has passed the money, which means nothing to the user.
 */
export function useCollectorName(notification: ProcessedNotification): string | undefined {
  const cardFlag = useSelector(selectCardFeatureFlag);
  const hasCard = useSelector(
    (state: RootState) => selectIsCardAuthenticated(state) || selectHasCardholderAccounts(state),
  );
  const payment = hasCard && isTokenPayment(notification) ? notification.payload : undefined;
  const chainId = toHex(payment?.chain_id ?? 0);
  const hash = payment?.tx_hash;
  const token = { caipChainId: toEvmCaipChainId(chainId), address: payment?.data.token.address ?? '' };
  const { data: called } = useQuery({
    queryKey: ['notifications', 'calledContract', chainId, hash],
    queryFn: hash && isKnownCardToken(cardFlag, token) ? () => readCalledContract(chainId, hash) : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
  return called && getOwnContractName(called, chainId, cardFlag);
}

async function readCalledContract(chainId: Hex, hash: string): Promise<string> {
  const request = { method: 'eth_getTransactionByHash', params: [hash] };
  const transaction = await getProviderByChainId(chainId)?.request(request);
  if (!isObject(transaction) || typeof transaction.to !== 'string')
    throw new Error('The transaction could not be read');
  return transaction.to;
}
