import type { Hex } from '@nembra/primitives';
import type { PredictAccountState } from '../types/account';
import { resolveDepositWalletAddress } from './depositWalletAddress';
import { requestJson } from './fetchWithTimeout';
import { getPolymarketEndpoints } from './platform';
import { computeProxyAddress } from './safe';

/** The owner's Safe wallet if it has ever traded, otherwise the deposit wallet. Rejects rather than guess. */
export async function readAccountState({ ownerAddress }: { ownerAddress: Hex }): Promise<PredictAccountState> {
  const safeAddress = computeProxyAddress(ownerAddress);
  if (await hasPolymarketActivity({ address: safeAddress })) return { address: safeAddress, walletType: 'safe' };
  return { address: await resolveDepositWalletAddress({ ownerAddress }), walletType: 'deposit-wallet' };
}

async function hasPolymarketActivity({ address }: { address: string }): Promise<boolean> {
  const query = new URLSearchParams({ user: address, limit: '1' });
  const url = `${getPolymarketEndpoints().DATA_API_ENDPOINT}/activity?${query}`;
  const answer = await requestJson(url, 'Failed to fetch Polymarket activity');
  if (!Array.isArray(answer)) throw new Error('Polymarket activity response must be an array');
  return answer.length > 0;
}
