import { type Asset, type ChainAccount, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import type { CaipChainId } from '@nembra/primitives';
import type { Node, NodeTransaction } from './node';

type Place = { scope: CaipChainId; coin: Asset; account: ChainAccount };

export async function readHistory(
  node: Node,
  place: Place,
  { limit, next }: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const found = await node.getHistory(place.account.address, next);
  // The unconfirmed transactions come first, and the next page can only begin after a confirmed one.
  const unconfirmedCount = found.filter(({ status }) => !status.confirmed).length;
  const page = found.slice(0, Math.max(limit, unconfirmedCount + 1));
  const last = page.at(-1);
  return {
    data: page.map((transaction) => readOne(place, transaction)),
    next: found.length >= limit && last?.status.confirmed ? last.txid : null,
  };
}

function readOne(
  { scope, coin, account }: Place,
  { txid, vin, vout, fee, status }: NodeTransaction,
): KeyringTransaction {
  const own = account.address;
  const sum = (outputs: { value: number }[]) => BigInt(outputs.reduce((total, { value }) => total + value, 0));
  const inputs = vin.flatMap(({ prevout }) => prevout ?? []);
  const isOwn = ({ scriptpubkey_address }: { scriptpubkey_address?: string }) => scriptpubkey_address === own;
  const given = sum(inputs.filter(isOwn));
  const others = vout.filter((output) => !isOwn(output) && output.scriptpubkey_address);
  const amount = (value: bigint) => toAmount(coin, value);
  const isSent = given > 0n;
  const taken = sum(vout.filter(isOwn));
  const targets = others.length > 0 ? others : vout.filter(isOwn);
  const senders = [...new Set(inputs.flatMap(({ scriptpubkey_address = '' }) => scriptpubkey_address || []))];
  return {
    id: txid,
    chain: scope,
    account: account.id,
    status: status.confirmed ? 'confirmed' : 'unconfirmed',
    timestamp: status.block_time ?? null,
    type: isSent ? 'send' : 'receive',
    from: isSent
      ? [{ address: own, asset: amount(sum(targets)) }]
      : senders.map((address) => ({ address, asset: null })),
    to: isSent
      ? targets.map(({ scriptpubkey_address, value }) => ({
          address: scriptpubkey_address!,
          asset: amount(BigInt(value)),
        }))
      : [{ address: own, asset: amount(taken) }],
    fees: isSent ? [{ type: 'base', asset: amount(BigInt(fee)) }] : [],
  };
}
