import type { Hex } from '@nembra/primitives';
import type { SignatureRequest, ValueTree } from '@nembra/signature-controller';
import { useGetTokenStandardAndDetails } from '../tokens/useGetTokenStandardAndDetails';
import { isRecognizedOrder, isRecognizedPermit } from './permits';
import { getBeneficiary } from './signedDeals';

/** The decimals of the token whose amounts the data hold; nothing while they are looked up or when nobody tells them. */
export function useTokenDecimalsInTypedSignRequest(
  request: SignatureRequest | undefined,
  message: ValueTree,
  contractAddress: Hex | undefined,
): number | undefined {
  const isRecognized =
    isRecognizedPermit(request) || isRecognizedOrder(request) || getBeneficiary(request) !== undefined;
  // That of the request, not the one that the wallet has selected: another token may have the same address there.
  const networkClientId = request?.networkClientId ?? '';
  const contract = useGetTokenStandardAndDetails(isRecognized ? contractAddress : undefined, networkClientId);
  const named = useGetTokenStandardAndDetails(getTokenContractInDataTree(message), networkClientId);
  return named.details.decimalsNumber ?? contract.details.decimalsNumber;
}

/** The one token that the data name. Nothing when there are several: one's decimals would belie the other's amount. */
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
