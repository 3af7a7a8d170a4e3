import { type Hex, isWithinSlippage } from '@nembra/primitives';
import { getSlippage } from '../flags';
import type { PayServiceName, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';

/** Whether a service may have a contract called on a chain, or allowed to take tokens. */
export function createContractCheck(
  messenger: TransactionPayControllerMessenger,
  service: PayServiceName,
  chainId: Hex,
): (address: Hex) => boolean {
  const { isAllowedContract } = messenger.call('TransactionPayController:getServices');
  return (address) => isAllowedContract(service, chainId, address);
}

/** Whether no more is missing of what was promised than the slippage of the paid token allows. */
export const isNearlyAll = (
  amounts: { guaranteed: bigint; promised: bigint },
  { sourceChainId, sourceTokenAddress }: Pick<TransactionPayQuoteRequest, 'sourceChainId' | 'sourceTokenAddress'>,
  messenger: TransactionPayControllerMessenger,
): boolean =>
  isWithinSlippage({ ...amounts, slippagePercent: 100 * getSlippage(messenger, sourceChainId, sourceTokenAddress) });
