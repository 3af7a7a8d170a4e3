import { CHAIN_IDS, type Hex, isSameAddress } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, namehash, parseAbi, zeroAddress } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { cacheENSName } from '~/util/address';
import { type EnsContent, readContentHash } from './readContentHash';

export type { EnsContent } from './readContentHash';

const LONGEST_NAME = 60;
const ENS_REGISTRY = '0x00000000000C2E074eC69A0dFb2997BA6C7d2e1e';

const ABI = parseAbi([
  'function resolver(bytes32 node) view returns (address)',
  'function addr(bytes32 node) view returns (address)',
  'function contenthash(bytes32 node) view returns (bytes)',
  'function name(bytes32 node) view returns (string)',
]);

/** Accepts ASCII letters only: with others, a name can be made to look like a different one. */
export function isEnsName(text: string): boolean {
  return /^([a-z\d_-]+\.)+eth$/i.test(text);
}

/** The checksummed address of a name on Ethereum, if it has one. Rejects if the network does not respond. */
export async function resolveEnsName(name: string): Promise<Hex | undefined> {
  const node = namehash(name.toLowerCase());
  const resolver = await readAddress(ENS_REGISTRY, 'resolver', node);
  return resolver && readAddress(resolver, 'addr', node);
}

/** Looks up the ENS name of an address and caches it. */
export async function doENSReverseLookup(address: string, chainId: string): Promise<string | undefined> {
  const name = await findEnsName(address, chainId);
  cacheENSName(address, chainId, name);
  return name;
}

/** The name must resolve to the address again: any address can claim any name. */
async function findEnsName(address: string, chainId: string): Promise<string | undefined> {
  if (chainId !== CHAIN_IDS.MAINNET) return undefined;
  const node = namehash(`${address.slice(2).toLowerCase()}.addr.reverse`);
  const resolver = await readAddress(ENS_REGISTRY, 'resolver', node);
  const name = resolver && (await read(resolver, 'name', node));
  if (!name || name.length > LONGEST_NAME || !isEnsName(name)) return undefined;
  return isSameAddress((await resolveEnsName(name)) ?? '', address) ? name : undefined;
}

/**
 * The contents of the page that a name points to, if any. It is always looked up on Ethereum, whatever network is
 * selected.
 */
export async function resolveEnsToIpfsContentId(name: string): Promise<EnsContent | undefined> {
  const node = namehash(name.toLowerCase());
  const resolver = await readAddress(ENS_REGISTRY, 'resolver', node);
  const contentHash = resolver && (await read(resolver, 'contenthash', node));
  return contentHash && contentHash !== '0x' ? readContentHash(contentHash as Hex) : undefined;
}

async function readAddress(to: Hex, functionName: 'resolver' | 'addr', node: Hex): Promise<Hex | undefined> {
  const address = await read(to, functionName, node);
  return address === zeroAddress ? undefined : (address as Hex | undefined);
}

async function read(to: Hex, functionName: (typeof ABI)[number]['name'], node: Hex): Promise<string | undefined> {
  const { NetworkController } = EngineHolder.context;
  const { provider } = NetworkController.getNetworkClientById(
    NetworkController.findNetworkClientIdByChainId(CHAIN_IDS.MAINNET),
  );
  const call = { to, data: encodeFunctionData({ abi: ABI, functionName, args: [node] }) };
  const data = await provider.request<Hex>({ method: 'eth_call', params: [call, 'latest'] });
  return data === '0x' ? undefined : decodeFunctionResult({ abi: ABI, functionName, data });
}
