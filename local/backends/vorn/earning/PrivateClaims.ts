import { randomBytes } from 'node:crypto';
import {
  buildVornPrivateClaimTypedData,
  getVornPrivateClaimSalt,
  hashVornPrivateClaim,
  VornPrivateClaimStatus as Status,
  type VornPrivateClaim,
} from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { isAddressEqual, isHex, parseEther, recoverTypedDataAddress } from 'viem/utils';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';
import { toTime } from '../programme/Orders';
import type { Payments } from '../programme/Payments';
import { type Own, Records } from '../programme/Records';
import { PAYMENT_WINDOW_MS } from '../programme/terms';
import { NETWORK_PROFILE } from '../publicConfig';
import { Refusal } from '../refusal';
import { USDT_TO_WAD, VORN_FOR_USDT } from './Ledger';

export const POINTS_EPOCH = 'points-2026';
const FEE_WEI = String(parseEther('0.0002'));
const HELD: readonly string[] = [Status.Signed, Status.Confirming, Status.Queued];
const salt = getVornPrivateClaimSalt({
  accountingMode: 'PRIVATE_POINTS',
  chainId: VORN_CHAIN_ID,
  networkProfile: NETWORK_PROFILE,
  pointsEpoch: POINTS_EPOCH,
});

type Claim = Own & Omit<VornPrivateClaim, 'digest'> & { completedAt?: number };

/** Converts points into VORN: the wallet signs, pays a fee, and is paid out once. */
export class PrivateClaims {
  readonly #claims = new Records<Claim>();
  readonly #feesTaken = new Map<string, string>();

  constructor(
    readonly world: Surroundings,
    readonly payments: Payments,
    readonly earnedBy: (wallet: Hex) => bigint,
  ) {}

  balanceOf(wallet: Hex) {
    const own = this.#claims.listOf(wallet);
    const sum = (claims: Claim[]) => claims.reduce((total, { amountUWad }) => total + BigInt(amountUWad), 0n);
    const balance = this.earnedBy(wallet) - sum(this.completedOf(wallet));
    const held = sum(own.filter(({ status }) => HELD.includes(status)));
    return { balance, held, available: balance - held };
  }

  completedOf = (wallet: Hex) => this.#claims.listOf(wallet).filter(({ status }) => status === Status.Completed);

  /** Opens a claim; a repeated request returns the existing one. */
  quote(wallet: Hex, body: Record<string, unknown>): Promise<Claim> {
    return this.#claims.make(wallet, body, () => {
      const { amountUWad, vornRecipient, requestId } = body;
      const amount = BigInt(String(amountUWad));
      if (amount <= 0n || amount > this.balanceOf(wallet).available) throw new Refusal(422, 'INSUFFICIENT_POINTS');
      const [vornUnits, usdt] = VORN_FOR_USDT;
      const now = this.world.now();
      return this.#claims.add({
        wallet,
        requestId: String(requestId),
        epoch: POINTS_EPOCH,
        chainId: VORN_CHAIN_ID,
        amountUWad: String(amount),
        vornToken: vornTokens.vorn.address,
        vornFromAddress: vornPlaces.treasury,
        vornRecipient: vornRecipient as Hex,
        pricing: {
          vornAmount: String((amount * vornUnits) / (usdt * USDT_TO_WAD)),
          feeWei: FEE_WEI,
          feePolicy: { recipient: vornPlaces.collector, version: '1' },
        },
        nonce: randomBytes(16).toString('hex'),
        expiresAt: toTime(now + PAYMENT_WINDOW_MS),
        status: Status.Quoted,
        createdAt: toTime(now),
      });
    });
  }

  get = (wallet: Hex, id?: string) => this.#claims.get(wallet, id);
  find = (id: string) => this.#claims.find(id);
  get all() {
    return this.#claims.all;
  }

  async sign(wallet: Hex, id: string | undefined, { signature }: Record<string, unknown>): Promise<Claim> {
    const claim = this.get(wallet, id);
    if (claim.status !== Status.Quoted) return claim;
    if (Date.parse(claim.expiresAt) < this.world.now()) throw new Refusal(409, 'QUOTE_EXPIRED');
    const typedData = buildVornPrivateClaimTypedData(claim, salt);
    const signer = isHex(signature)
      ? await recoverTypedDataAddress({ ...typedData, signature } as never).catch(() => undefined)
      : undefined;
    if (signer !== wallet) throw new Refusal(422, 'INVALID_SIGNATURE');
    if (BigInt(claim.amountUWad) > this.balanceOf(wallet).available) throw new Refusal(422, 'INSUFFICIENT_POINTS');
    return Object.assign(claim, { status: Status.Signed });
  }

  /** Assigns a fee payment to one claim. A late payment still counts, because the wallet has already spent it. */
  async attachFee(wallet: Hex, id: string | undefined, { txHash }: Record<string, unknown>): Promise<Claim> {
    const claim = this.get(wallet, id);
    const hash = String(txHash).toLowerCase() as Hex;
    if (claim.feeTxHash === hash) return claim;
    if (claim.status !== Status.Signed) throw new Refusal(409, 'CLAIM_TAKES_NO_FEE');
    if ((this.#feesTaken.get(hash) ?? claim.id) !== claim.id) throw new Refusal(409, 'PAYMENT_ALREADY_USED');
    if ((await this.#isFeePaid(claim, hash)) === false) throw new Refusal(422, 'PAYMENT_MISMATCH');
    this.#feesTaken.set(hash, claim.id);
    return Object.assign(claim, { status: Status.Confirming, feeTxHash: hash });
  }

  cancel(wallet: Hex, id?: string): Claim {
    const claim = this.get(wallet, id);
    if (claim.feeTxHash) throw new Refusal(409, 'CLAIM_HAS_PAYMENT');
    return Object.assign(claim, { status: Status.Cancelled });
  }

  async step(claim: Claim): Promise<boolean> {
    const isLate = Date.parse(claim.expiresAt) < this.world.now();
    if (claim.status === Status.Quoted && isLate) return this.#move(claim, Status.Expired);
    if (claim.status === Status.Confirming && claim.feeTxHash) {
      const isPaid = await this.#isFeePaid(claim, claim.feeTxHash);
      if (isPaid === undefined) return false;
      if (isPaid) return this.#move(claim, Status.Queued);
      claim.feeTxHash = undefined;
      return this.#move(claim, Status.Signed);
    }
    if (claim.status !== Status.Queued) return false;
    const { vornToken: token, vornRecipient: to, pricing } = claim;
    const payout = { from: 'treasury', token, to, amount: pricing.vornAmount } as const;
    const paid = await this.payments.payOut(`private claim ${claim.id}`, payout);
    if (!paid) return false;
    Object.assign(claim, { payoutTxHash: paid.txHash, completedAt: this.world.now() });
    return this.#move(claim, Status.Completed);
  }

  describe({ completedAt, ...claim }: Claim): VornPrivateClaim {
    return { ...claim, digest: hashVornPrivateClaim(claim, salt) };
  }

  /** Undefined until the payment is mined. */
  async #isFeePaid({ wallet, pricing }: Claim, hash: Hex): Promise<boolean | undefined> {
    const chain = this.world.chain(VORN_CHAIN_ID);
    const receipt = await chain.getTransactionReceipt({ hash }).catch(() => undefined);
    if (!receipt) return undefined;
    const { from, to, value } = await chain.getTransaction({ hash });
    const isToCollector = to !== null && isAddressEqual(to, pricing.feePolicy.recipient);
    return (
      receipt.status === 'success' && isToCollector && from === wallet.toLowerCase() && value === BigInt(pricing.feeWei)
    );
  }

  #move(claim: Claim, status: string): true {
    claim.status = status;
    return true;
  }
}
