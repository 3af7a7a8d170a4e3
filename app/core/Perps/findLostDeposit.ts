import { DEPOSIT_CONSTANTS, decodeUsdcTransfer, type PerpsDepositBridge } from '@nembra/perps-controller';
import { formatChainIdToHex, isSameAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { createMobileClientConfig } from './createMobileClientConfig';

let knownBridges: PerpsDepositBridge[] | undefined;

/**
 * Returns the exchange's minimum deposit if a transaction pays less to its bridge, since that money would be lost.
 * Checks the data to be signed, so it also covers transactions created by dapps.
 */
export function findLostDeposit({
  chainId,
  txParams,
  nestedTransactions = [],
}: Pick<TransactionMeta, 'chainId' | 'txParams' | 'nestedTransactions'>): string | undefined {
  knownBridges ??= Object.values(createMobileClientConfig().hyperliquid.bridges);
  const bridge = knownBridges.find((one) => formatChainIdToHex(one.chainId) === chainId);
  if (!bridge) return undefined;
  const isLost = [txParams, ...nestedTransactions].some(({ to, data }) => {
    const payment = to && isSameAddress(to, bridge.tokenAddress) ? decodeUsdcTransfer(data) : undefined;
    const isDeposit = payment && isSameAddress(payment.recipient, bridge.contractAddress);
    return isDeposit && Number(payment.amount) < Number(DEPOSIT_CONSTANTS.MinAmount);
  });
  return isLost ? DEPOSIT_CONSTANTS.MinAmount : undefined;
}
