import { wait } from '@nembra/controller-host';
import { type Provider, readTransfers, type TokenTransfer } from '@nembra/network-controller';
import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { VornShortfallError, VornTransactionPendingError } from './errors';

type Delivery = {
  config: VornPublicConfig;
  wallet: Hex;
  provider: Provider;
  txHash: Hex;
  /** The least amount that was agreed, in raw VORN. */
  leastRaw: bigint;
};

const TRIES = 30;
const PAUSE_MS = 1000;

/**
 * Returns the VORN that a transaction has actually delivered to the wallet: a successful contract call may deliver less
 * than promised. Rejects as pending while no node has the receipt.
 */
export async function requireVornDelivery(delivery: Delivery): Promise<bigint> {
  const { config, wallet, leastRaw, txHash } = delivery;
  const transfers = await readWhenThere(delivery);
  const sum = (token: Hex, end: 'from' | 'to') =>
    transfers
      .filter(
        (one) => areAddressesEqual(one.token, token) && areAddressesEqual(one[end], wallet) && one.from !== one.to,
      )
      .reduce((total, { amount }) => total + amount, 0n);
  const receivedRaw = sum(config.vornToken, 'to');
  if (receivedRaw >= leastRaw) return receivedRaw;
  const { usdtDecimals, vornDecimals } = config;
  const paidRaw = sum(config.usdtToken, 'from');
  throw new VornShortfallError(
    txHash,
    { raw: receivedRaw, decimals: vornDecimals, symbol: 'VORN' },
    paidRaw > 0n ? { raw: paidRaw, decimals: usdtDecimals, symbol: 'USDT' } : undefined,
  );
}

async function readWhenThere({ provider, txHash }: Delivery): Promise<TokenTransfer[]> {
  for (let attempt = 0; attempt < TRIES; attempt++) {
    const read = await readTransfers(provider, txHash).catch(() => undefined);
    if (read) return read.transfers;
    await wait(PAUSE_MS);
  }
  throw new VornTransactionPendingError(txHash);
}
