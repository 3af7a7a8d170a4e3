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

/** The recipient that a scanned address stands for; nothing for a text that is no address. */
export function derivePredefinedRecipientParams(address: string): PredefinedRecipient | undefined {
  const [chainType] = KINDS.find(([, isAddress]) => isAddress(address)) ?? [];
  return chainType && { address, chainType };
}
