import { isHex } from '@nembra/primitives';
import { ChainType } from './types';

const NAMESPACES: Readonly<Record<ChainType, string>> = {
  [ChainType.EVM]: 'eip155',
  [ChainType.SOLANA]: 'solana',
  [ChainType.BITCOIN]: 'bip122',
  [ChainType.TRON]: 'tron',
  [ChainType.STELLAR]: 'stellar',
};

/** Whether a chain, given by hex or CAIP id, accepts this type of address. */
export function isOnChainType(chainId: string, type: ChainType): boolean {
  return (isHex(chainId) ? NAMESPACES[ChainType.EVM] : chainId.split(':')[0]) === NAMESPACES[type];
}
