import { getAddress } from 'viem/utils';
import { localAddress } from './keys';

const at = (name: string) => getAddress(localAddress(name));

/** Tokens on Ethereum with security warnings, and tokenised stocks. None has initial balances. */
export const judgedTokens = {
  risky: { address: at('risky token'), name: 'Local Risky', symbol: 'LRISKY', decimals: 18 },
  spam: { address: at('spam token'), name: 'Local Spam', symbol: 'LSPAM', decimals: 18 },
  trap: { address: at('trap token'), name: 'Local Trap', symbol: 'LTRAP', decimals: 18 },
  stock: { address: at('stock token'), name: 'Local Stock', symbol: 'LSTOCK', decimals: 18 },
  robotics: { address: at('robotics stock'), name: 'Halden Robotics', symbol: 'HLDN', decimals: 18 },
  energy: { address: at('energy stock'), name: 'Norvik Energy', symbol: 'NRVK', decimals: 18 },
} as const;
