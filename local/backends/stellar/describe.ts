/*
 * Turns closed transactions from the node into the JSON records of the Horizon API. One function
 * describes the transaction as a whole; the other makes one record per operation, embeds the
 * transaction's description in it and merges in the fields that belong to the operation's type.
 * Nothing is looked up in the books, so amounts are those written in the operations.
 */
import type { Asset, Operation } from '@stellar/stellar-base';
import { BASE_FEE } from './StellarBooks';
import type { ClosedTransaction } from './StellarNode';

export function describeTransaction({ hash, transaction, envelope, ledger, closedAt, failure }: ClosedTransaction) {
  const { memo } = transaction;
  return {
    id: hash,
    hash,
    ledger,
    successful: !failure,
    created_at: new Date(closedAt).toISOString(),
    source_account: transaction.source,
    source_account_sequence: transaction.sequence,
    fee_account: transaction.source,
    fee_charged: String(BASE_FEE * BigInt(transaction.operations.length)),
    max_fee: transaction.fee,
    operation_count: transaction.operations.length,
    envelope_xdr: envelope,
    memo_type: memo.type,
    ...(memo.value !== null && { memo: memo.value.toString() }),
  };
}

/** Converts a transaction's operations into history records, the oldest first. */
export function describeOperations(closed: ClosedTransaction) {
  const { transaction, ledger, failure, hash, closedAt } = closed;
  return transaction.operations.map((operation, index) => {
    // An operation may name its own source account; otherwise it acts for the transaction's.
    const source = operation.source ?? transaction.source;
    // The ledger number fills the bits above the lower 32, and the operation's position, counted
    // from 1, the lower ones. The first operation in ledger 60000001 gets 257698042054967297,
    // which is beyond the exact range of a number, hence BigInt and a string.
    const id = String((BigInt(ledger) << 32n) + BigInt(index + 1));
    return {
      id,
      paging_token: id,
      transaction_successful: !failure,
      source_account: source,
      created_at: new Date(closedAt).toISOString(),
      transaction_hash: hash,
      transaction: describeTransaction(closed),
      ...describe(operation, source),
    };
  });
}

type Details = { type: string; claimants?: { destination: string }[] } & Record<string, unknown>;

/**
 * The account history finds records by comparing an account id with their top-level values and
 * their claimants. A new case has to put the accounts it involves in one of those places.
 */
function describe(operation: Operation, source: string): Details {
  switch (operation.type) {
    case 'createAccount': {
      const { destination: account, startingBalance: starting_balance } = operation;
      return { type: 'create_account', starting_balance, funder: source, account };
    }
    case 'payment': {
      const { destination: to, amount, asset } = operation;
      return { type: 'payment', ...describeAsset(asset), from: source, to, amount };
    }
    case 'pathPaymentStrictSend': {
      // `amount` is the least that the sender wants to arrive, not a measured result.
      const { destination: to, sendAmount: source_amount, destMin: amount, sendAsset, destAsset } = operation;
      // Prefixes the sent asset's fields, so that they can stand beside the received asset's:
      // `asset_type` becomes `source_asset_type`.
      const given = Object.entries(describeAsset(sendAsset)).map(([name, value]) => [`source_${name}`, value]);
      const type = 'path_payment_strict_send';
      return {
        type,
        ...describeAsset(destAsset),
        ...Object.fromEntries(given),
        from: source,
        to,
        amount,
        source_amount,
      };
    }
    case 'accountMerge':
      return { type: 'account_merge', account: source, into: operation.destination };
    case 'createClaimableBalance': {
      const { amount, asset, claimants } = operation;
      const named = claimants.map(({ destination }) => ({ destination, predicate: { unconditional: true } }));
      return { type: 'create_claimable_balance', asset: asset.toString(), amount, claimants: named };
    }
    case 'changeTrust': {
      const { limit } = operation;
      // The library's type also allows a liquidity pool here. The cast is needed to read an
      // issuer, which only an ordinary asset has.
      const line = operation.line as Asset;
      const parties = { trustee: line.getIssuer(), trustor: source };
      return { type: 'change_trust', ...describeAsset(line), limit, ...parties };
    }
    // Other operations keep the library's own type name and get no details.
    default:
      return { type: operation.type };
  }
}

const describeAsset = (asset: Asset) =>
  asset.isNative()
    ? { asset_type: 'native' }
    : { asset_type: asset.getAssetType(), asset_code: asset.getCode(), asset_issuer: asset.getIssuer() };
