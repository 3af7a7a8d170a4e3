import type { Hex, Json } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, parseAbi } from 'viem';
import { HexSchema, type NetworkRequest, rpcRequest } from './network';

/** The name and the arguments of a method, as far as a registry knows them. */
export type MethodData = { parsedRegistryMethod: { name: string; args: { type: string }[] } };

// A public contract on Ethereum where people register the signatures behind the first four bytes of call data.
const REGISTRY_ADDRESS = '0x44691B39d1a75dC4E0A0346CBB15E310e6ED1E86';
const REGISTRY_ABI = parseAbi(['function entries(bytes4 selector) view returns (string)']);

export async function lookUpMethod(selector: Hex, network: NetworkRequest): Promise<MethodData | undefined> {
  const answer = await rpcRequest({
    ...network,
    method: 'eth_call',
    params: [{ to: REGISTRY_ADDRESS, data: encodeFunctionData({ abi: REGISTRY_ABI, args: [selector] }) }, 'latest'],
    schema: HexSchema,
  });
  return answer === '0x' ? undefined : parseSignature(decodeFunctionResult({ abi: REGISTRY_ABI, data: answer }));
}

/** Parses a signature: "setOwner(address,uint256)" becomes "Set Owner" with two arguments. */
function parseSignature(signature: string): MethodData | undefined {
  const { method, types } = /^(?<method>[a-zA-Z_$][\w$]*)\((?<types>.*)\)$/.exec(signature)?.groups ?? {};
  if (!method) return undefined;
  const name = method.charAt(0).toUpperCase() + method.slice(1).replace(/([a-z0-9])([A-Z])/g, '$1 $2');
  return { parsedRegistryMethod: { name, args: types ? types.split(',').map((type) => ({ type })) : [] } };
}

export function isMethodData(value: Json | undefined): value is MethodData {
  return typeof value === 'object' && value !== null && 'parsedRegistryMethod' in value;
}
