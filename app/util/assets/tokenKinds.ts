import { MAINNET_KUSD_TOKEN_ADDRESS } from '~/constants/tokens';

export function isKusdToken(address: string | undefined): boolean {
  return address?.toLowerCase() === MAINNET_KUSD_TOKEN_ADDRESS;
}

/** Whether a token's symbol is that of its network's own coin, which any contract may claim. */
export function isPosingAsCoin(symbol: string | undefined, coinTicker: string | undefined): boolean {
  return Boolean(symbol) && symbol?.normalize('NFKC').toUpperCase() === coinTicker?.toUpperCase();
}
