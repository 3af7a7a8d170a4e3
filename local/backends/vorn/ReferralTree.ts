import { VornReferralErrorCode as Code, type VornReferralMode } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { getAddress } from 'viem/utils';
import { Refusal } from './refusal';

/** The first inviter. There is no key for this address. */
export const VORN_ROOT_WALLET = getAddress('0x5eed0f7bee000000000000000000000000c0ffee');
export const MAX_DEPTH = 20;

type Place = { inviterWallet?: string; depth: number };

/** Records who invited whom. Addresses are checksummed. */
export class ReferralTree {
  readonly #places = new Map<string, Place>([[VORN_ROOT_WALLET, { depth: 0 }]]);
  readonly #users = new Set<string>([VORN_ROOT_WALLET]);

  /** Adds a wallet at its first sign-in. A wallet keeps its first inviter, whatever it names later. */
  join({ wallet, inviterWallet, mode }: { wallet: string; inviterWallet?: string; mode: VornReferralMode }): void {
    if (this.#places.has(wallet)) return;
    const inviter = inviterWallet ?? (mode === 'OPTIONAL_DEFAULT_ROOT' ? VORN_ROOT_WALLET : undefined);
    if (inviter) this.#places.set(wallet, { inviterWallet: inviter, depth: this.#depthBelow(inviter) });
    else if (mode === 'REQUIRED') throw new Refusal(422, Code.InviterRequired);
    this.#users.add(wallet);
  }

  describe(wallet: string) {
    const place = this.#places.get(wallet);
    const bound = place?.inviterWallet !== undefined;
    return { wallet, ...place, bound, isRoot: wallet === VORN_ROOT_WALLET, immutable: place !== undefined };
  }

  /** All wallets that have signed in. */
  get wallets(): Hex[] {
    return [...this.#users] as Hex[];
  }

  invitedBy(inviter: string): Hex[] {
    const places = [...this.#places].filter(([, { inviterWallet }]) => inviterWallet === inviter);
    return places.map(([wallet]) => wallet as Hex);
  }

  /** For each wallet, the total volume of all wallets below it in the tree. */
  volumesBelow(own: ReadonlyMap<Hex, bigint>): Map<Hex, bigint> {
    const volumes = new Map<Hex, bigint>();
    for (const [wallet, amount] of own) {
      let above = this.#places.get(wallet)?.inviterWallet as Hex | undefined;
      while (above) {
        volumes.set(above, (volumes.get(above) ?? 0n) + amount);
        above = this.#places.get(above)?.inviterWallet as Hex | undefined;
      }
    }
    return volumes;
  }

  #depthBelow(inviter: string): number {
    if (!this.#users.has(inviter)) throw new Refusal(422, Code.InviterNotPlatformUser);
    const place = this.#places.get(inviter);
    if (!place || place.depth >= MAX_DEPTH) throw new Refusal(422, Code.InviterNotEligible);
    return place.depth + 1;
  }
}
