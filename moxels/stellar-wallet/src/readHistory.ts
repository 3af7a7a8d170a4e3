import { type ChainAccount, toAmount } from '@nembra/chain-moxel';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { coin, scope, type Token, toAsset } from './assets';
import { type Horizon, readAmount, readObject } from './horizon';

type Side = KeyringTransaction['from'][number];
type Entry = { type: KeyringTransaction['type']; from: Side[]; to: Side[] };

export async function readHistory(
  horizon: Horizon,
  account: ChainAccount,
  page: { limit: number; next?: string | null },
): Promise<{ data: KeyringTransaction[]; next: string | null }> {
  const records = await horizon.listOperations(account.address, page);
  const found = new Map<string, KeyringTransaction>();
  for (const record of records) {
    const one = readRecord(record, account);
    if (!one) continue;
    const known = found.get(one.id);
    // A transaction can do several things at once.
    found.set(one.id, known ? { ...known, from: [...known.from, ...one.from], to: [...known.to, ...one.to] } : one);
  }
  const last = records.at(-1)?.paging_token;
  return { data: [...found.values()], next: records.length === page.limit && typeof last === 'string' ? last : null };
}

/** One that cannot be read costs only itself. */
function readRecord(record: Record<string, unknown>, account: ChainAccount): KeyringTransaction | undefined {
  try {
    const { transaction_hash: id, transaction_successful: isDone, created_at: at, transaction } = record;
    const { source_account: payer, fee_charged: fee } = readObject(transaction);
    const isOwn = payer === account.address;
    if (typeof id !== 'string' || (!isDone && !isOwn)) return undefined;
    return {
      id,
      chain: scope,
      account: account.id,
      status: isDone ? 'confirmed' : 'failed',
      timestamp: Math.floor(Date.parse(String(at)) / 1000),
      ...readMovements(record, account.address),
      fees: isOwn ? [{ type: 'base', asset: toAmount(coin, BigInt(String(fee))) }] : [],
    };
  } catch {
    return undefined;
  }
}

function readMovements(record: Record<string, unknown>, own: string): Entry {
  const side = (address: unknown, amount: unknown, token?: Token): Side => ({
    address: String(address),
    asset: toAmount(toAsset(token), readAmount(amount)),
  });
  const kind = (from: unknown) => (from === own ? 'send' : 'receive');
  switch (record.type) {
    case 'payment': {
      const { from, to, amount } = record;
      const token = readToken(record);
      return { type: kind(from), from: [side(from, amount, token)], to: [side(to, amount, token)] };
    }
    case 'create_account': {
      const { funder, account, starting_balance: amount } = record;
      return { type: kind(funder), from: [side(funder, amount)], to: [side(account, amount)] };
    }
    case 'path_payment_strict_send':
    case 'path_payment_strict_receive': {
      const { from, to, amount, source_amount: given } = record;
      const sent = side(from, given, readToken(record, 'source_'));
      return { type: from === to ? 'swap' : kind(from), from: [sent], to: [side(to, amount, readToken(record))] };
    }
    case 'change_trust': {
      const isOpened = readAmount(record.limit) > 0n;
      return {
        type: isOpened ? 'token:approve' : 'token:disapprove',
        from: [],
        to: [side(record.trustor, '0', readToken(record))],
      };
    }
    default:
      return { type: 'unknown', from: [], to: [] };
  }
}

function readToken(record: Record<string, unknown>, prefix = ''): Token | undefined {
  const [type, code, issuer] = ['asset_type', 'asset_code', 'asset_issuer'].map((name) => record[`${prefix}${name}`]);
  if (type === 'native') return undefined;
  if (typeof code !== 'string' || typeof issuer !== 'string') throw new Error('This is no asset that the wallet knows');
  return { code, issuer };
}
