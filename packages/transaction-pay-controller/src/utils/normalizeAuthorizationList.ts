import type { Hex } from '@nembra/primitives';
import type { SignedAuthorization } from '@nembra/transaction-controller';

export type PlainAuthorization = {
  chainId: number;
  address: Hex;
  nonce: number;
  yParity: number;
  r: Hex;
  s: Hex;
};

/** The services expect plain numbers instead of hex. */
export const normalizeAuthorizationList = (list: readonly SignedAuthorization[]): PlainAuthorization[] =>
  list.map(({ address, chainId, nonce, r, s, yParity }) => ({
    chainId: Number(chainId),
    address,
    nonce: Number(nonce),
    yParity: Number(yParity),
    r,
    s,
  }));
