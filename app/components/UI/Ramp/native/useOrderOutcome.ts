/*
 * Turns an order's status into the outcome to show, and trusts a reported completion only after
 * finding the arrival on the chain. The hook starts the chain lookup when the order is completed
 * and has a transaction hash; until the lookup returns true, the outcome stays "sent".
 */
import { findArrival } from '@nembra/network-controller';
import { type Hex, isHex, parseCaipAssetType, ZERO_ADDRESS } from '@nembra/primitives';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { useQuery } from '@tanstack/react-query';
import { SECOND } from '~/constants/time';
import { getProviderByChainId } from '~/util/networks';
import { getEvmHexChainId } from '~/util/ramps';

/** `sent`: the provider reports the crypto as sent, but the chain has not confirmed it, or cannot be reached. */
export type OrderOutcome = 'pending' | 'sent' | 'completed' | 'failed';

/**
 * Typed as unknown so that includes accepts the undefined status of a missing order, which then
 * counts as pending.
 */
const FAILED: readonly unknown[] = [RampsOrderStatus.Failed, RampsOrderStatus.Cancelled, RampsOrderStatus.IdExpired];

/** The state of a purchase. A report of the provider is checked against the chain. */
export function useOrderOutcome(order: RampsOrder | undefined): OrderOutcome {
  const isSent = order?.status === RampsOrderStatus.Completed;
  const { data: hasArrived } = useQuery({
    queryKey: ['ramps', 'arrival', order?.txHash],
    queryFn: () => (order ? lookForArrival(order) : false),
    enabled: isSent && Boolean(order.txHash),
    // Asks every 5 seconds until an arrival is found. A failed lookup leaves no data, so polling
    // goes on.
    refetchInterval: ({ state }) => (state.data ? false : 5 * SECOND),
  });
  if (isSent) return hasArrived ? 'completed' : 'sent';
  return FAILED.includes(order?.status) ? 'failed' : 'pending';
}

async function lookForArrival({ cryptoCurrency, network, txHash, walletAddress }: RampsOrder): Promise<boolean> {
  const chainId = getEvmHexChainId(network?.chainId);
  const provider = chainId && getProviderByChainId(chainId);
  // False means "not confirmed", not "failed": a network without a provider here keeps the outcome
  // at "sent".
  if (!provider || !txHash || !cryptoCurrency?.assetId) return false;
  const { assetNamespace, assetReference } = parseCaipAssetType(cryptoCurrency.assetId);
  // An "erc20" asset is looked up by its contract address, anything else by the zero address.
  const token = assetNamespace === 'erc20' && isHex(assetReference) ? assetReference : ZERO_ADDRESS;
  const arrival = await findArrival({ provider, account: walletAddress as Hex, token, txHash });
  return arrival !== undefined && arrival.amount !== 0n;
}
