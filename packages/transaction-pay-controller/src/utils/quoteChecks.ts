import { type Hex, isWithinSlippage } from '@nembra/primitives';
import { getSlippage } from '../flags';
import type { PayServiceName, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';

/** Whether a service may call a contract on a chain, or have it approved to take tokens. */
export function createContractCheck(
  messenger: TransactionPayControllerMessenger,
  service: PayServiceName,
  chainId: Hex,
): (address: Hex) => boolean {
  const { isAllowedContract } = messenger.call('TransactionPayController:getServices');
  return (address) => isAllowedContract(service, chainId, address);
}

/** Whether the guaranteed amount is within the paid token's slippage of the promised one. */
export const isNearlyAll = (
  amounts: { guaranteed: bigint; promised: bigint },
  { sourceChainId, sourceTokenAddress }: Pick<TransactionPayQuoteRequest, 'sourceChainId' | 'sourceTokenAddress'>,
  messenger: TransactionPayControllerMessenger,
): boolean =>
  isWithinSlippage({ ...amounts, slippagePercent: 100 * getSlippage(messenger, sourceChainId, sourceTokenAddress) });
