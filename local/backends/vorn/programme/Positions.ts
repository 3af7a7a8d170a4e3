/*
 * Keeps the VORN and the USDT principal of each bought position, and pays the VORN out in parts.
 * `open` adds a position for a funded order, `release` checks a signed request and reserves a part
 * with its share of the principal, and `step` pays that part from the treasury. Each part moves
 * from free to reserved to released, in VORN and in principal alike. A release has to be stepped
 * again until its payout is mined.
 */
import {
  VornPayoutStatus as PayoutStatus,
  VornPositionStatus as Status,
  type VornPosition,
  type VornPositionRelease,
} from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { Refusal } from '../refusal';
import type { Payments } from './Payments';
import { type Own, Records } from './Records';
import type { Signatures } from './Signatures';

/**
 * What is neither released nor reserved is free, for VORN and principal alike. The free amounts
 * are computed when needed and not stored.
 */
type Position = Own & {
  orderId: string;
  principal: bigint;
  releasedPrincipal: bigint;
  reservedPrincipal: bigint;
  vorn: bigint;
  released: bigint;
  reserved: bigint;
  createdAt: number;
};
type Release = Own & {
  /**
   * This is the stored position itself, not a copy, so `step` updates what `list` shows.
   */
  position: Position;
  amount: bigint;
  principal: bigint;
  recipient: Hex;
  requestId: string;
  status: string;
  txHash?: Hex;
  createdAt: number;
};
type Funding = { id: string; wallet: Hex; amountUsdt: string; vornAmount: string; updatedAt: number };

/** Positions opened by paid orders, and their payouts. */
export class Positions {
  readonly #positions = new Records<Position>();
  readonly #releases = new Records<Release>();

  constructor(
    readonly now: () => number,
    readonly payments: Payments,
    readonly signatures: Signatures,
  ) {}

  open({ id: orderId, wallet, amountUsdt, vornAmount, updatedAt }: Funding) {
    const nothing = { releasedPrincipal: 0n, reservedPrincipal: 0n, released: 0n, reserved: 0n };
    const bought = { principal: BigInt(amountUsdt), vorn: BigInt(vornAmount) };
    // The order's last change is taken as the creation time, so a past order gives a position with
    // a past date.
    this.#positions.add({ wallet, orderId, ...bought, ...nothing, createdAt: updatedAt });
  }

  /** The remaining principal of each wallet's positions, in raw USDT. */
  principals(): Map<Hex, bigint> {
    const principals = new Map<Hex, bigint>();
    for (const { wallet, principal, releasedPrincipal } of this.#positions.all) {
      // Reserved principal still counts here until its payout is mined, unlike in the
      // `activePrincipalUsdt` that `describePosition` reports.
      const active = principal - releasedPrincipal;
      // Fully released positions are skipped, so a wallet with nothing left has no entry.
      if (active > 0n) principals.set(wallet, (principals.get(wallet) ?? 0n) + active);
    }
    return principals;
  }

  list = (wallet: Hex) => this.#positions.listOf(wallet).map(describePosition);
  get = (wallet: Hex, id?: string) => this.#releases.get(wallet, id);
  find = (id: string) => this.#releases.find(id);
  get all() {
    return this.#releases.all;
  }

  release(wallet: Hex, positionId: string | undefined, body: Record<string, unknown>): Promise<Release> {
    const { vornAmount, vornRecipient, requestId } = body;
    // The signature fields are left out, so a retry with a new signature still returns the
    // existing release.
    const content = { requestId, positionId, vornAmount, vornRecipient };
    return this.#releases.make(wallet, content, async () => {
      // The lookup is by wallet, so a position of another wallet is refused as not found.
      const position = this.#positions.get(wallet, positionId);
      const terms = { positionId, vornToken: vornTokens.vorn.address, vornAmount, vornRecipient, requestId };
      await this.signatures.require(wallet, 'PositionRelease', body, terms);
      const amount = BigInt(String(vornAmount));
      // This is computed after the signature check, and no `await` follows before the reservation.
      // Another release therefore can't take the same VORN in between.
      const available = position.vorn - position.released - position.reserved;
      if (amount <= 0n || amount > available) throw new Refusal(422, 'INSUFFICIENT_POSITION');
      // The last part takes the whole remainder, so that rounding leaves nothing behind.
      const rest = position.principal - position.releasedPrincipal - position.reservedPrincipal;
      // Take a principal of 100 and 3 VORN released one at a time. The first two parts get 100 * 1
      // / 3 = 33 each, and the last gets 100 - 66 = 34.
      const principal = amount === available ? rest : (position.principal * amount) / position.vorn;
      position.reserved += amount;
      position.reservedPrincipal += principal;
      const recipient = vornRecipient as Hex;
      const fields = { wallet, position, amount, principal, recipient, requestId: String(requestId) };
      return this.#releases.add({ ...fields, status: PayoutStatus.Queued, createdAt: this.now() });
    });
  }

  async step(release: Release): Promise<boolean> {
    if (release.status !== PayoutStatus.Queued) return false;
    const { id, position, amount, principal, recipient: to } = release;
    const payout = { from: 'treasury', token: vornTokens.vorn.address, to, amount: String(amount) } as const;
    // The purpose is unique to the release, so a step that comes after a timeout waits for the
    // earlier transaction and sends no new one.
    const paid = await this.payments.payOut(`release ${id}`, payout);
    // Until the payout is mined the amounts stay reserved and the release stays queued.
    if (!paid) return false;
    // Both pairs must change together by the amounts that `release` reserved; otherwise the free
    // VORN or principal would shift.
    position.reserved -= amount;
    position.released += amount;
    position.reservedPrincipal -= principal;
    position.releasedPrincipal += principal;
    Object.assign(release, { status: PayoutStatus.Released, txHash: paid.txHash });
    return true;
  }

  /**
   * The bigint fields and the nested position are taken out by name because they need converting.
   * `rest` carries the request id, the status and the transaction hash.
   */
  describe({ id, wallet, position, amount, principal, recipient, createdAt, ...rest }: Release): VornPositionRelease {
    return {
      id,
      positionId: position.id,
      owner: wallet,
      chainId: VORN_CHAIN_ID,
      vornToken: vornTokens.vorn.address,
      vornFromAddress: vornPlaces.treasury,
      vornAmount: String(amount),
      principalAmountUsdt: String(principal),
      vornRecipient: recipient,
      createdAt: new Date(createdAt).toISOString(),
      ...rest,
    };
  }
}

/**
 * A position counts as released only when all its VORN is paid out. One that is fully reserved is
 * still active, although its active principal is already 0.
 */
function describePosition(position: Position): VornPosition {
  const { id, wallet, orderId, principal, releasedPrincipal, reservedPrincipal, vorn, released, reserved } = position;
  const createdAt = new Date(position.createdAt).toISOString();
  return {
    id,
    owner: wallet,
    orderId,
    kind: 'POWER',
    powerUsdtRaw: String(principal),
    initialPrincipalUsdt: String(principal),
    activePrincipalUsdt: String(principal - releasedPrincipal - reservedPrincipal),
    reservedPrincipalUsdt: String(reservedPrincipal),
    releasedPrincipalUsdt: String(releasedPrincipal),
    initialVorn: String(vorn),
    releasedVorn: String(released),
    reservedVorn: String(reserved),
    status: released === vorn ? Status.Released : Status.Active,
    fundedAt: createdAt,
    createdAt,
  };
}
