/*
 * Issues one-time nonces and checks the typed-data signatures made with them. A wallet asks for a
 * nonce, signs its terms under the returned domain and types, and sends nonce, deadline and
 * signature back. The nonce is removed only after a wait for the signature check, so two requests
 * with the same nonce must not overlap.
 */
import { randomBytes } from 'node:crypto';
import {
  VORN_TYPED_DATA_DOMAIN,
  VORN_TYPED_DATA_SCHEMAS,
  type VornPrimaryType,
  type VornTypedData,
} from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { isHex, keccak256, recoverTypedDataAddress, toHex } from 'viem/utils';
import { VORN_CHAIN_ID } from '../../../chain/vornTokens';
import { Refusal } from '../refusal';

const LIFETIME_SECONDS = 600;

const domain = { ...VORN_TYPED_DATA_DOMAIN, chainId: VORN_CHAIN_ID, salt: keccak256(toHex('local VORN')) };

/** Nonces and signatures of a wallet's requests. Each nonce is valid once. */
export class Signatures {
  readonly #nonces = new Map<unknown, { wallet: Hex; primaryType: VornPrimaryType; deadline: number }>();

  constructor(readonly now: () => number) {}

  issue(wallet: Hex, primaryType: VornPrimaryType) {
    const nonce = randomBytes(16).toString('hex');
    // In seconds, while now counts milliseconds: at 5500 the deadline is 5 + 600 = 605.
    const deadline = Math.floor(this.now() / 1000) + LIFETIME_SECONDS;
    this.#nonces.set(nonce, { wallet, primaryType, deadline });
    const expiresAt = new Date(deadline * 1000).toISOString();
    const types = { [primaryType]: VORN_TYPED_DATA_SCHEMAS[primaryType] } as VornTypedData['types'];
    return { nonce, deadline, expiresAt, expiresIn: LIFETIME_SECONDS, primaryType, domain, types };
  }

  /** Throws unless the wallet has signed exactly these terms with one of its nonces. */
  async require(
    wallet: Hex,
    primaryType: VornPrimaryType,
    { nonce, deadline, signature }: Record<string, unknown>,
    terms: Record<string, unknown>,
  ): Promise<void> {
    const issued = this.#nonces.get(nonce);
    const isIssued = issued?.wallet === wallet && issued.primaryType === primaryType && issued.deadline === deadline;
    if (!isIssued || issued.deadline * 1000 < this.now()) throw new Refusal(422, 'INVALID_NONCE');
    // Built from the caller's terms, so a signature over any other value recovers a different
    // address.
    const message = { chainId: VORN_CHAIN_ID, owner: wallet, nonce, deadline: String(deadline), ...terms };
    const types = { [primaryType]: VORN_TYPED_DATA_SCHEMAS[primaryType] };
    const signer = isHex(signature)
      ? await recoverTypedDataAddress({ domain, types, primaryType, message, signature }).catch(() => undefined)
      : undefined;
    // The recovered address is checksummed, so wallet must have that form too. A refusal keeps the
    // nonce for another try.
    if (signer !== wallet) throw new Refusal(422, 'INVALID_SIGNATURE');
    this.#nonces.delete(nonce);
  }
}
