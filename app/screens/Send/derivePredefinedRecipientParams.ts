import {
  isBtcMainnetAddress,
  isEthAddress,
  isSolanaAddress,
  isStellarAddress,
  isTronAddress,
} from '@nembra/primitives';
import { ChainType, type PredefinedRecipient } from './types';

const KINDS: [ChainType, (text: string) => boolean][] = [
  [ChainType.EVM, isEthAddress],
  [ChainType.SOLANA, isSolanaAddress],
  [ChainType.BITCOIN, isBtcMainnetAddress],
  [ChainType.TRON, isTronAddress],
  [ChainType.STELLAR, isStellarAddress],
];

/** Parses a scanned address into a recipient; undefined if the text is not an address. */
export function derivePredefinedRecipientParams(address: string): PredefinedRecipient | undefined {
  const [chainType] = KINDS.find(([, isAddress]) => isAddress(address)) ?? [];
  return chainType && { address, chainType };
}
