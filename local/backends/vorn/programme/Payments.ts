import { VORN_TOKEN_ABI } from '@nembra/vorn-protocol';
import type { Address, Hex } from 'viem';
import { encodeFunctionData, isAddressEqual, parseEventLogs } from 'viem/utils';
import { VORN_CHAIN_ID, vornPlaces } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';
import { Refusal } from '../refusal';

export type Transfer = { txHash: Hex; logIndex: number };
export type Payment = { token: Address; from: Address; to: Address; amount: string };
export type Payout = { from: 'collector' | 'treasury'; token: Address; to: Address; amount: string };

const RECEIPT_WAIT_MS = 1500;

/** Checks payments on the chain. A transfer pays for one purpose only, and each purpose is paid out once. */
export class Payments {
  readonly #world: Surroundings;
  readonly #purposes = new Map<string, string>();
  readonly #payouts = new Map<string, Hex>();

  constructor(world: Surroundings) {
    this.#world = world;
  }

  /** Reserves a transfer for a purpose. Refuses a transfer that is already used or doesn't match. */
  async take(transfer: Transfer, payment: Payment, purpose: string): Promise<void> {
    const key = keyOf(transfer);
    const taken = this.#purposes.get(key);
    if (taken && taken !== purpose) throw new Refusal(409, 'PAYMENT_ALREADY_USED');
    if ((await this.check(transfer, payment)) === false) throw new Refusal(422, 'PAYMENT_MISMATCH');
    this.#purposes.set(key, purpose);
  }

  /** Whether the transfer matches the payment; undefined until it is mined. */
  async check({ txHash, logIndex }: Transfer, { token, from, to, amount }: Payment): Promise<boolean | undefined> {
    const receipt = await this.#chain.getTransactionReceipt({ hash: txHash }).catch(() => undefined);
    if (!receipt) return undefined;
    const transfers = parseEventLogs({ abi: VORN_TOKEN_ABI, eventName: 'Transfer', logs: receipt.logs });
    return transfers.some(
      (log) =>
        log.logIndex === logIndex &&
        isAddressEqual(log.address, token) &&
        isAddressEqual(log.args.from, from) &&
        isAddressEqual(log.args.to, to) &&
        log.args.value === BigInt(amount),
    );
  }

  /** Pays out once for each purpose, also when called again. Undefined until the payout is mined. */
  async payOut(purpose: string, { from, token, to, amount }: Payout): Promise<Transfer | undefined> {
    const args = [to, BigInt(amount)] as const;
    const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'transfer', args });
    const hash =
      this.#payouts.get(purpose) ??
      (await this.#world.sendAs(`vorn-${from}`, { chainId: VORN_CHAIN_ID, to: token, data, gas: 200_000n }));
    this.#payouts.set(purpose, hash);
    const waiting = this.#chain.waitForTransactionReceipt({ hash, timeout: RECEIPT_WAIT_MS });
    const receipt = await waiting.catch(() => undefined);
    if (!receipt) return undefined;
    if (receipt.status !== 'success') throw new Error(`The VORN ${from} could not pay for ${purpose}`);
    return { txHash: hash, logIndex: receipt.logs[0]!.logIndex };
  }

  /** Refunds a payment. Burned tokens can't be returned, so the same amount is minted. */
  async payBack(purpose: string, { token, from, to, amount }: Payment): Promise<Transfer | undefined> {
    if (isAddressEqual(to, vornPlaces.burn) && !this.#payouts.has(purpose)) {
      await this.#chain.mint({ token, to: vornPlaces.collector, amount: BigInt(amount) });
    }
    return this.payOut(purpose, { from: 'collector', token, to: from, amount });
  }

  get #chain() {
    return this.#world.chain(VORN_CHAIN_ID);
  }
}

const keyOf = ({ txHash, logIndex }: Transfer) => `${txHash.toLowerCase()} ${logIndex}`;
