import { type Hex, ORIGIN_NEMBRA, toHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { EngineHolder } from '~/core/Engine/holder';
import { addTransaction } from '~/util/transaction-controller';
import { generateTransferData } from '~/util/transactions';

export type PaymentToken = { address: string; chainId: string };

type Conversion = {
  from: string;
  payToken: PaymentToken;
  /** In the smallest units of kUSD. */
  amount?: bigint;
  isMaxAmount?: boolean;
};

/**
 * Creates the transaction that converts a token to kUSD on the token's own chain: a transfer of kUSD to the sender,
 * paid with the token. The account holds the token there, so the wallet has the network.
 */
export async function addConversion({
  from,
  payToken,
  amount = 0n,
  isMaxAmount,
}: Conversion): Promise<TransactionMeta> {
  const chainId = payToken.chainId.toLowerCase() as Hex;
  const kusd = Object.hasOwn(KUSD_TOKEN_ADDRESS_BY_CHAIN, chainId) ? KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId] : undefined;
  if (!kusd) throw new Error(`There is no kUSD on chain '${chainId}'`);
  const { NetworkController, TransactionPayController } = EngineHolder.context;
  const { result, transactionMeta } = await addTransaction(
    { from: from as Hex, to: kusd, data: generateTransferData('transfer', { toAddress: from, amount: toHex(amount) }) },
    {
      networkClientId: NetworkController.findNetworkClientIdByChainId(chainId),
      origin: ORIGIN_NEMBRA,
      type: TransactionType.kusdConversion,
    },
  );
  // The confirmation shows the result, and a toast after that.
  result.catch(() => undefined);
  const { id: transactionId } = transactionMeta;
  if (isMaxAmount) TransactionPayController.updateTransactionConfig({ transactionId, isMaxAmount });
  TransactionPayController.updatePaymentToken({ transactionId, tokenAddress: payToken.address as Hex, chainId });
  return transactionMeta;
}
