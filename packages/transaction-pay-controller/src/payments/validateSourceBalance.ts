import { toErrorMessage } from '@nembra/primitives';
import { TokenAddressTarget } from '../constants';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { projectLogger } from '../utils/log';
import { getLiveTokenBalance, normalizeTokenAddress } from '../utils/tokens';
import { PayError } from './errors';

/** Throws when the chain shows that the account no longer has enough of the payment token. */
export async function validateSourceBalance(
  { fees, request, sourceAmount }: TransactionPayQuote,
  messenger: TransactionPayControllerMessenger,
  provider: 'relay' | 'across' | 'server',
): Promise<void> {
  const { from, sourceChainId } = request;
  const sourceTokenAddress = normalizeTokenAddress(
    request.sourceTokenAddress,
    sourceChainId,
    TokenAddressTarget.Nembra,
  );
  let currentBalance: string;
  try {
    currentBalance = await getLiveTokenBalance(messenger, from, sourceChainId, sourceTokenAddress);
  } catch (error) {
    throw new Error(`Cannot validate payment token balance - ${toErrorMessage(error)}`);
  }
  // If the token also pays the gas, the balance must cover both, or the relay would refuse the payment.
  const gasCost = fees.isSourceGasFeeToken ? fees.sourceNetwork.estimate.raw : '0';
  const requiredAmount = (BigInt(sourceAmount.raw) + BigInt(gasCost)).toString();
  const details = { from, sourceChainId, sourceTokenAddress, currentBalance, requiredAmount };
  projectLogger('Validating source balance', details);
  if (BigInt(currentBalance) >= BigInt(requiredAmount)) return;
  throw new PayError(
    `Insufficient source token balance for ${provider} deposit. Required: ${requiredAmount}, Available: ${currentBalance}`,
    'spent',
  );
}
