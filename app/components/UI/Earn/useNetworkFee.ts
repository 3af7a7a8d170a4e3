import { GWEI_DECIMALS, type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useUsualFees } from '~/screens/Send';

// The wallet sends with so much more than a call needs today, and fees rise while somebody types.
const GAS_BUFFER = 1.5;

/** The most that a call will cost, in wei. Nothing until the network has told. */
export function useNetworkFee(chainId: string, call: TransactionParams | undefined): bigint | undefined {
  const networkClientId = useMemo(() => findNetworkClientId(chainId), [chainId]);
  const { priceGwei } = useUsualFees(chainId as Hex, networkClientId);
  const { value: gas } = useAsyncResult(async () => {
    if (!call || !networkClientId) return undefined;
    const { TransactionController } = EngineHolder.context;
    return BigInt((await TransactionController.estimateGasBuffered(call, GAS_BUFFER, networkClientId)).gas);
  }, [networkClientId, call?.from, call?.to, call?.data, call?.value]);
  if (gas === undefined || priceGwei === undefined) return undefined;
  return gas * toTokenMinimalUnit(new BigNumber(priceGwei).toFixed(GWEI_DECIMALS), GWEI_DECIMALS);
}

function findNetworkClientId(chainId: string): string | undefined {
  try {
    return EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId as Hex);
  } catch {
    return undefined;
  }
}
