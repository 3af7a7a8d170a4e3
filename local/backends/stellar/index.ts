/*
 * Serves a simulated Horizon API from one `StellarNode`. Routes turn accounts and closed
 * transactions into JSON, and a POST hands envelopes to the node. A timer set up at creation
 * advances the node, so a submitted transaction can be looked up only after it has been closed.
 * All scenarios and commands share this node and its books, so changes made under one remain
 * visible under the next. Funding writes balances straight into the books, while mentions go
 * through signed transactions like a client's.
 */
import {
  Account,
  Asset,
  Claimant,
  Keypair,
  Networks,
  Operation,
  StrKey,
  TransactionBuilder,
} from '@stellar/stellar-base';
import * as v from 'valibot';
import { formatUnits, parseUnits } from 'viem/utils';
import { foreignAssets } from '../../chain/foreignAssets';
import { testWallets } from '../../wallets';
import { type Answer, type Backend, command, type Surroundings } from '../backend';
import { endpoints } from '../route';
import { describeOperations, describeTransaction } from './describe';
import { BASE_FEE, BASE_RESERVE, type StellarAccount } from './StellarBooks';
import { RESULT_CODES, StellarNode } from './StellarNode';

/** The balance of a newly funded account. Dollars need a trust line. */
const FIRST_MONEY = { coins: '2000', dollars: '500' };
const { xlm, stellarDollar } = foreignAssets;
/**
 * Trust lines are keyed by code and issuer with a colon between them; `describeAccount` splits the
 * key at that colon again.
 */
const DOLLAR = `${stellarDollar.symbol}:${stellarDollar.address}`;
/**
 * The largest signed 64-bit integer, which is the network's limit for an amount. With seven
 * decimals it reads 922337203685.4775807.
 */
const MOST = 2n ** 63n - 1n;
const STATUSES = { PENDING: 201, DUPLICATE: 409, TRY_AGAIN_LATER: 503, ERROR: 400 } as const;

/** The Horizon API: accounts, their history, and submitting transactions. */
export function createStellar(world: Surroundings) {
  const node = new StellarNode(world.now);
  const { accounts } = node.books;
  // Returns the account, creating it if needed; a known one keeps its balance, sequence and lines.
  // A new account's sequence starts at the current ledger number shifted by 32 bits: opened in
  // ledger 60000000, it starts at 257698037760000000, and its first transaction must carry the
  // number after that.
  const open = (id: string) => {
    const known = accounts.get(id);
    const opened = known ?? { balance: 0n, sequence: BigInt(node.ledger.sequence) << 32n, lines: new Map() };
    accounts.set(id, opened);
    return opened;
  };
  // Adds to the balances and returns a sentence saying what was paid. Without a trust line the
  // dollars are left out of both: '2000' and '500' then add only the 2000 coins.
  const fund = ({ address, coins, dollars }: { address: string; coins: string; dollars: string }) => {
    const account = open(address);
    account.balance += parseUnits(coins, xlm.decimals);
    const line = account.lines.get(DOLLAR);
    if (line) line.balance += parseUnits(dollars, stellarDollar.decimals);
    return `${coins} ${xlm.symbol}${line ? ` and ${dollars} ${stellarDollar.symbol}` : ''} on Stellar`;
  };
  open(stellarDollar.address).balance = parseUnits('1000', xlm.decimals);
  // The line has to exist before `fund` runs, or the account would start without dollars.
  open(testWallets.funded.stellar).lines.set(DOLLAR, { balance: 0n, limit: MOST });
  fund({ address: testWallets.funded.stellar, ...FIRST_MONEY });
  // Most ticks do nothing, because `advance` returns early unless a transaction waits or the
  // ledger is old enough. The short interval lets a submitted transaction close after about a
  // quarter of a second. In `held` the ledger number stands still as well.
  world.every(250, () => {
    if (world.scenarioOf('stellar') !== 'held') node.advance();
  });

  const normal = endpoints({
    'GET /ledgers': () => toPage([describeLedger(node)]),
    'GET /fee_stats': () => ({ body: describeFees(node) }),
    'GET /accounts/:id': ({ values: [id = ''] }) => {
      const account = accounts.get(id);
      return account ? { body: describeAccount(id, account) } : missing;
    },
    'GET /accounts/:id/operations': ({ values: [id = ''], query }) => {
      const all = node.closed.flatMap(describeOperations).filter((operation) => concerns(operation, id));
      // A closed account keeps its history.
      if (!accounts.has(id) && all.length === 0) return missing;
      // Failed operations are left out unless the request asks for them.
      const shown = query.include_failed === 'true' ? all : all.filter((record) => record.transaction_successful);
      const ordered = query.order === 'desc' ? shown.toReversed() : shown;
      // Continues after the record that the cursor names. `findIndex` gives -1 for a missing or
      // unknown cursor, which becomes 0, the first record; a cursor found at index 4 starts the
      // page at 5. The search must follow the sorting, since "after" depends on the order.
      const start = ordered.findIndex((record) => record.paging_token === query.cursor) + 1;
      // Ten records unless the request sets a limit, and no more than 200.
      const records = ordered.slice(start, start + Math.min(Number(query.limit ?? 10), 200));
      if (query.join === 'transactions') return toPage(records);
      // The embedded transaction is removed unless the request joins it.
      return toPage(records.map(({ transaction, ...record }) => record));
    },
    // Only the effects of closing an account are known here.
    'GET /operations/:id/effects': ({ values: [id] }) => {
      const credits = node.closed.flatMap((closed) =>
        describeOperations(closed).flatMap((record, index) => {
          // The books key the merged coins by the operation object itself. The index finds that
          // object because `describeOperations` keeps the order of the operations. Anything but a
          // merge yields undefined and so no effects.
          const coins = node.books.mergedCoins.get(closed.transaction.operations[index]!);
          if (record.id !== id || coins === undefined) return [];
          const { account, into }: Record<string, unknown> = record;
          const money = { asset_type: 'native', amount: toUnits(coins) };
          return [
            { type: 'account_debited', account, ...money },
            { type: 'account_credited', account: into, ...money },
          ];
        }),
      );
      // An unknown operation gets an empty page, not a 404.
      return toPage(credits);
    },
    'GET /transactions/:hash': ({ values: [hash] }) => {
      const found = node.closed.find((closed) => closed.hash === hash);
      return found ? { body: describeTransaction(found) } : missing;
    },
    'POST /transactions_async': ({ body }) => {
      const envelope = new URLSearchParams(String(body)).get('tx') ?? '';
      let taken: ReturnType<StellarNode['take']>;
      try {
        taken = node.take(envelope);
      } catch {
        // Fee bumps end here too, since `take` throws for them as it does for text it can't parse.
        return problem(400, 'transaction_malformed', 'Transaction Malformed');
      }
      const { hash, status, code } = taken;
      // Only the status ERROR comes with a code. Otherwise `reason` is undefined, and spreading it
      // adds no field.
      const reason = code && { error_result_xdr: writeResult(RESULT_CODES[code]) };
      return { status: STATUSES[status], body: { tx_status: status, hash, ...reason } };
    },
  });

  return {
    scenarios: {
      normal,
      /** Accepts transactions but never closes a ledger. */
      held: normal,
      /** No account exists. */
      empty: (request) => (request.path.startsWith('/accounts/') ? missing : normal(request)),
      /** Behaves like several servers out of step: new balances appear before their transactions. */
      behind: (request) => {
        // The slash at the end matters: `/transactions_async` doesn't match, so submitting still
        // works. Account requests also reach `normal` and show the current balances.
        if (request.path.startsWith('/transactions/')) return missing;
        return request.path.endsWith('/operations') ? toPage([]) : normal(request);
      },
      /**
       * Receives each transaction twice, the second time after it is in a ledger: browsers repeat unanswered
       * requests.
       */
      twice: (request) => {
        if (request.path === '/transactions_async') {
          // The first answer is dropped. Closing the ledger before the second call empties the
          // queue, so the repeat isn't reported as DUPLICATE but has to pass the account checks
          // again.
          void normal(request);
          node.advance();
        }
        return normal(request);
      },
      /** Refuses every transaction because of its fee, even if that is the fee that the server itself named. */
      costly: (request) => {
        // The node never sees the envelope, so nothing waits and the account's sequence doesn't
        // move.
        if (request.path !== '/transactions_async') return normal(request);
        const hash = '0'.repeat(64);
        const error_result_xdr = writeResult(RESULT_CODES.tx_insufficient_fee);
        return { status: STATUSES.ERROR, body: { tx_status: 'ERROR', hash, error_result_xdr } };
      },
      wrong: () => ({ body: { balances: 'a lot', _embedded: { records: [7] }, sequence: null } }),
    },
    commands: {
      fund: command({
        input: v.object({ address: AddressSchema, coins: v.optional(v.string()), dollars: v.optional(v.string()) }),
        // Values in the request replace the defaults one by one: giving only `dollars` still pays
        // 2000 coins.
        run: (wish) => fund({ ...FIRST_MONEY, ...wish }),
        button: { label: 'Pay an account on Stellar', example: { address: 'G…', ...FIRST_MONEY } },
      }),
      /** Mentions an account in `times` transactions of a stranger that don't move its money. */
      mention: command({
        input: v.object({ address: AddressSchema, times: v.number() }),
        run({ address, times }) {
          const keys = Keypair.random();
          const stranger = open(keys.publicKey());
          // Sets the balance instead of adding to it. Fees and gifts are paid from these 100
          // coins, and a refusal by `take` is not reported, so a very large `times` may yield
          // fewer mentions.
          stranger.balance = parseUnits('100', xlm.decimals);
          const gift = { asset: Asset.native(), amount: '0.0000001', claimants: [new Claimant(address)] };
          const options = { fee: String(BASE_FEE), networkPassphrase: Networks.PUBLIC };
          for (let count = 0; count < times; count += 1) {
            // Building a transaction raises the number in the `Account` object, not in the books.
            // Reading the books anew in each round keeps the two in step.
            const source = new Account(keys.publicKey(), String(accounts.get(keys.publicKey())!.sequence));
            const builder = new TransactionBuilder(source, options).addOperation(
              Operation.createClaimableBalance(gift),
            );
            // The builder insists on a time limit being chosen; 0 chooses none.
            const transaction = builder.setTimeout(0).build();
            transaction.sign(keys);
            node.take(transaction.toXDR());
            // The node holds one waiting transaction per account, so each must be closed before
            // the stranger sends the next.
            node.advance();
          }
        },
      }),
    },
    /** The exact balances of an account. */
    balancesOf(id: string) {
      // Amounts are whole numbers of the smallest unit. An unknown account or a missing trust line
      // counts as 0.
      const account = accounts.get(id);
      return { coins: account?.balance ?? 0n, dollars: account?.lines.get(DOLLAR)?.balance ?? 0n };
    },
  } satisfies Backend;
}

const AddressSchema = v.pipe(
  v.string(),
  v.check((text) => StrKey.isValidEd25519PublicKey(text), 'No address of Stellar'),
);

const toPage = (records: object[]): Answer => ({ body: { _embedded: { records } } });
const problem = (status: number, type: string, title: string): Answer => ({ status, body: { type, title, status } });
const missing = problem(404, 'not_found', 'Resource Missing');

/**
 * Writes an amount with all its decimals, as `formatUnits` drops trailing zeros: with seven
 * decimals, 999999700 becomes 99.99997 and then 99.9999700.
 */
const toUnits = (stroops: bigint) => {
  const [whole, part = ''] = formatUnits(stroops, xlm.decimals).split('.');
  return `${whole}.${part.padEnd(xlm.decimals, '0')}`;
};

const describeLedger = ({ ledger }: StellarNode) => ({
  sequence: ledger.sequence,
  closed_at: new Date(ledger.closedAt).toISOString(),
  base_fee_in_stroops: Number(BASE_FEE),
  base_reserve_in_stroops: Number(BASE_RESERVE),
});

/**
 * Every fee figure is the base fee, so whichever one a client picks, it offers exactly what the
 * node demands per operation.
 */
function describeFees({ ledger }: StellarNode) {
  const fee = String(BASE_FEE);
  const spread = { max: fee, min: fee, mode: fee, p50: fee, p90: fee, p99: fee };
  return {
    last_ledger: String(ledger.sequence),
    last_ledger_base_fee: fee,
    ledger_capacity_usage: '0.1',
    fee_charged: spread,
    max_fee: spread,
  };
}

/**
 * Token balances come first and the native one last. Thresholds of 0 with a single signer of
 * weight 1 say that the account's own key is enough.
 */
function describeAccount(id: string, { balance, sequence, lines }: StellarAccount) {
  const liabilities = { buying_liabilities: '0.0000000', selling_liabilities: '0.0000000' };
  const tokens = [...lines].map(([asset, line]) => {
    const [code = '', issuer] = asset.split(':');
    return {
      balance: toUnits(line.balance),
      limit: toUnits(line.limit),
      ...liabilities,
      is_authorized: true,
      asset_type: code.length > 4 ? 'credit_alphanum12' : 'credit_alphanum4',
      asset_code: code,
      asset_issuer: issuer,
    };
  });
  return {
    id,
    account_id: id,
    sequence: String(sequence),
    subentry_count: lines.size,
    num_sponsoring: 0,
    num_sponsored: 0,
    thresholds: { low_threshold: 0, med_threshold: 0, high_threshold: 0 },
    balances: [...tokens, { balance: toUnits(balance), ...liabilities, asset_type: 'native' }],
    signers: [{ weight: 1, key: id, type: 'ed25519_public_key' }],
  };
}

/**
 * Matches an account in any role, such as sender, receiver, funder or issuer, because it compares
 * all top-level values. Claimants are nested and need their own check. The embedded transaction is
 * an object and isn't searched.
 */
const concerns = (operation: ReturnType<typeof describeOperations>[number], id: string) =>
  Object.values(operation).includes(id) || operation.claimants?.some(({ destination }) => destination === id);

/** Writes the network's binary result: the charged fee, the result code and an extension field. */
function writeResult(code: number): string {
  // The buffer starts zeroed, so the eight bytes of the fee and the last four stay 0. The code
  // goes between them as a big-endian signed integer: -9 fills bytes 8 to 11 with ff ff ff f7.
  const bytes = Buffer.alloc(16);
  bytes.writeInt32BE(code, 8);
  return bytes.toString('base64');
}
