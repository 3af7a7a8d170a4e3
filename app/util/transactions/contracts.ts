import { type Hex, toChecksumAddress } from '@nembra/primitives';
import { DELEGATION_PREFIX } from '@nembra/transaction-controller';
import { decodeFunctionResult, encodeFunctionData, parseAbi } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';

/** Whether the address is a contract. An account that only delegates to a contract's code (EIP-7702) does not count. */
export async function isSmartContractAddress(
  address: string | undefined,
  chainId: Hex,
  networkClientId?: string,
): Promise<boolean> {
  if (!address) return false;
  const { NetworkController } = EngineHolder.context;
  const clientId = networkClientId ?? NetworkController.findNetworkClientIdByChainId(chainId);
  const { provider } = NetworkController.getNetworkClientById(clientId);
  const params = [toChecksumAddress(address), 'latest'];
  return isSmartContractCode(await provider.request<string | null>({ method: 'eth_getCode', params }));
}

export function isSmartContractCode(code: string | null | undefined): boolean {
  return Boolean(code) && code !== '0x' && code !== '0x0' && !code?.toLowerCase().startsWith(DELEGATION_PREFIX);
}

const INTERFACES_ABI = parseAbi(['function supportsInterface(bytes4 interfaceId) view returns (bool)']);
const COLLECTIBLE_INTERFACES = ['0x80ac58cd', '0xd9b67a26'] as const;

/** Whether the address is an NFT contract (ERC-721 or ERC-1155) on the selected network. */
export async function isCollectibleAddress(address: string, _tokenId?: string): Promise<boolean> {
  const provider = EngineHolder.context.NetworkController.getSelectedNetworkClient()?.provider;
  if (!provider) return false;
  const answers = await Promise.all(
    COLLECTIBLE_INTERFACES.map(async (interfaceId) => {
      const data = encodeFunctionData({ abi: INTERFACES_ABI, args: [interfaceId] });
      const answer = await provider.request<Hex>({ method: 'eth_call', params: [{ to: address, data }, 'latest'] });
      return answer !== '0x' && decodeFunctionResult({ abi: INTERFACES_ABI, data: answer });
    }),
  );
  return answers.includes(true);
}
