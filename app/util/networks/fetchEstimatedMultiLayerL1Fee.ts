import type { Hex } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** A transaction's layer 1 data fee, in wei as hex digits without "0x"; undefined on chains without such a fee. */
export async function fetchEstimatedMultiLayerL1Fee(
  _ethQuery: unknown,
  { txParams, ...network }: { chainId?: Hex; networkClientId?: string; txParams: TransactionParams },
): Promise<string | undefined> {
  const { TransactionController } = EngineHolder.context;
  const fee = await TransactionController.getLayer1GasFee({ ...network, transactionParams: txParams });
  return fee?.slice(2);
}
