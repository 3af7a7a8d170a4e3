import type { Hex } from '@nembra/primitives';
import type { SignatureRequest, ValueTree } from '@nembra/signature-controller';
import { useGetTokenStandardAndDetails } from '../tokens/useGetTokenStandardAndDetails';
import { isRecognizedOrder, isRecognizedPermit } from './permits';
import { getBeneficiary } from './signedDeals';

/**
 * The decimals of the token whose amounts are in the data. Undefined while they load, and if the token does not return
 * them.
 */
export function useTokenDecimalsInTypedSignRequest(
  request: SignatureRequest | undefined,
  message: ValueTree,
  contractAddress: Hex | undefined,
): number | undefined {
  const isRecognized =
    isRecognizedPermit(request) || isRecognizedOrder(request) || getBeneficiary(request) !== undefined;
  // The request's own network, not the selected one, where another token may have the same address.
  const networkClientId = request?.networkClientId ?? '';
  const contract = useGetTokenStandardAndDetails(isRecognized ? contractAddress : undefined, networkClientId);
  const named = useGetTokenStandardAndDetails(getTokenContractInDataTree(message), networkClientId);
  return named.details.decimalsNumber ?? contract.details.decimalsNumber;
}

/**
 * The only token in the data. Undefined if there are several: one token's decimals would falsify the other's amount.
 */
export function getTokenContractInDataTree(tree: ValueTree): Hex | undefined {
  const [token, ...others] = new Set(listTokens(tree));
  return others.length === 0 ? token : undefined;
}

export function listTokens(tree: ValueTree): Hex[] {
  return Object.entries(tree).flatMap(([name, { type, value }]) => {
    if (typeof value === 'object') return listTokens(value);
    return name === 'token' && type === 'address' ? [String(value).toLowerCase() as Hex] : [];
  });
}
