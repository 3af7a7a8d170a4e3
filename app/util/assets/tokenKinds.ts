import { isSameHex } from '@nembra/primitives';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';

export function isKusdToken(address: string | undefined): boolean {
  return Object.values(KUSD_TOKEN_ADDRESS_BY_CHAIN).some((kusd) => isSameHex(kusd, address));
}

/** Whether a token's symbol is that of its network's native coin. Any contract can use that symbol. */
export function isPosingAsCoin(symbol: string | undefined, coinTicker: string | undefined): boolean {
  return Boolean(symbol) && symbol?.normalize('NFKC').toUpperCase() === coinTicker?.toUpperCase();
}
