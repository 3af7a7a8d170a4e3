import type { SignedAuthorization } from '@nembra/transaction-controller';
import type { ServerAuthorization } from './serverApi';

/** As the server counts: with plain numbers. */
export const normalizeAuthorizationList = (list: readonly SignedAuthorization[]): ServerAuthorization[] =>
  list.map(({ address, chainId, nonce, r, s, yParity }) => ({
    chainId: Number(chainId),
    address,
    nonce: Number(nonce),
    yParity: Number(yParity),
    r,
    s,
  }));
