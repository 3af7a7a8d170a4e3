import type { Hex } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** What a transaction pays for its data on layer 1, in wei as hex digits without "0x"; nothing where none is charged. */
export async function fetchEstimatedMultiLayerL1Fee(
  _ethQuery: unknown,
  { txParams, ...network }: { chainId?: Hex; networkClientId?: string; txParams: TransactionParams },
): Promise<string | undefined> {
  const { TransactionController } = EngineHolder.context;
  const fee = await TransactionController.getLayer1GasFee({ ...network, transactionParams: txParams });
  return fee?.slice(2);
}
