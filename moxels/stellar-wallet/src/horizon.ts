import { request, ServiceError } from '@nembra/chain-moxel';
import { isObject, toTokenMinimalUnit } from '@nembra/primitives';
import { base64 } from '@scure/base';
import { coin, type Token } from './assets';
import { XdrReader } from './Xdr';

type Answer = Record<string, unknown>;

export type Line = Token & {
  balance: bigint;
  /** The amount that is reserved for open offers on the exchange. */
  promised: bigint;
  /** The amount that the account can still receive. */
  room: bigint;
  isAuthorized: boolean;
};
export type Account = {
  coins: bigint;
  /** The minimum balance, which cannot be sent. */
  reserve: bigint;
  sequence: bigint;
  lines: Line[];
  needsMemo: boolean;
};
export type Ledger = { closedAt: number; baseFee: bigint; baseReserve: bigint };
/** "taken": the network has the transaction, or had it. "later": it may accept the transaction in a moment. */
export type Taking = 'taken' | 'later' | { code: number };

/** A tenth of a coin, which is a thousand times the fee of a quiet network. */
const MOST_FEE = 1_000_000n;

/** Exchanges set this data entry to "MQ==", which is "1", on accounts where the memo identifies the customer. */
const NEEDS_MEMO = 'config.memo_required';

export function createHorizon(url: string) {
  const get = (path: string) => request<unknown>(`${url}${path}`).then(readObject);
  /** Undefined when the network does not know the record. */
  const find = async (path: string) => {
    try {
      return await get(path);
    } catch (error) {
      if (error instanceof ServiceError && error.status === 404) return undefined;
      throw error;
    }
  };
  const listRecords = (page: Answer | undefined): Answer[] => {
    if (!page) return [];
    const { records } = readObject(page._embedded);
    if (!Array.isArray(records)) throw new Error('Expected a list');
    return records.filter((record): record is Answer => isObject(record));
  };

  /** The record of a closed account does not contain the coins that it passed on, but their credit does. */
  const addMergedCoins = async (record: Answer): Promise<Answer> => {
    if (record.type !== 'account_merge' || !record.transaction_successful) return record;
    const effects = await get(`/operations/${readWhole(record.id)}/effects`).then(listRecords, () => []);
    const credit = effects.find(({ account, type }) => type === 'account_credited' && account === record.into);
    return { ...record, amount: credit?.amount };
  };

  return {
    async fetchLedger(): Promise<Ledger> {
      const [ledger] = listRecords(await get('/ledgers?order=desc&limit=1'));
      const {
        closed_at: closedAt,
        base_fee_in_stroops: baseFee,
        base_reserve_in_stroops: baseReserve,
      } = readObject(ledger);
      const time = Date.parse(String(closedAt));
      if (Number.isNaN(time)) throw new Error('The ledger has no time');
      return { closedAt: Math.floor(time / 1000), baseFee: readWhole(baseFee), baseReserve: readWhole(baseReserve) };
    },

    /** The current fee for a place in the next ledger. */
    async fetchFee(): Promise<bigint> {
      const { fee_charged: charged, last_ledger_base_fee: base } = await get('/fee_stats');
      const [usual, least] = [readWhole(readObject(charged).p90), readWhole(base)];
      if (least > MOST_FEE) throw new Error('The service gave no possible fee');
      if (usual > MOST_FEE) return MOST_FEE;
      if (usual > least) return usual;
      return least;
    },

    async findAccount(id: string, { baseReserve }: Pick<Ledger, 'baseReserve'>): Promise<Account | undefined> {
      const account = await find(`/accounts/${id}`);
      if (!account) return undefined;
      const { balances, sequence, data } = account;
      if (!Array.isArray(balances)) throw new Error('The account has no balances');
      const records = balances.map(readObject);
      const native = records.find((record) => record.asset_type === 'native');
      const entries =
        2n + readWhole(account.subentry_count) + readWhole(account.num_sponsoring) - readWhole(account.num_sponsored);
      return {
        coins: readAmount(native?.balance),
        reserve: entries * baseReserve + readAmount(native?.selling_liabilities),
        sequence: readWhole(sequence),
        lines: records.flatMap(readLine),
        needsMemo: isObject(data) && (data as Answer)[NEEDS_MEMO] === 'MQ==',
      };
    },

    async listOperations(id: string, { limit, next }: { limit: number; next?: string | null }): Promise<Answer[]> {
      const query = new URLSearchParams({
        order: 'desc',
        limit: `${limit}`,
        join: 'transactions',
        include_failed: 'true',
      });
      if (next) query.set('cursor', next);
      return Promise.all(listRecords(await find(`/accounts/${id}/operations?${query}`)).map(addMergedCoins));
    },

    /** Whether the transaction succeeded; undefined while it is in no ledger. */
    async findOutcome(hash: string): Promise<boolean | undefined> {
      const found = await find(`/transactions/${hash}`);
      return found && found.successful === true;
    },

    async submit(envelope: string): Promise<Taking> {
      const json = await post(`${url}/transactions_async`, envelope);
      switch (json.tx_status) {
        case 'PENDING':
        case 'DUPLICATE':
          return 'taken';
        case 'TRY_AGAIN_LATER':
          return 'later';
        case 'ERROR':
          // Older servers use another field name.
          return { code: readResultCode(json.error_result_xdr ?? json.errorResultXdr) };
        default:
          throw new Error('The network gave no answer');
      }
    },
  };
}

export type Horizon = ReturnType<typeof createHorizon>;

/** Sends a transaction. Each kind of result has its own HTTP status. */
async function post(url: string, envelope: string): Promise<Answer> {
  try {
    return readObject(await request<unknown>(url, { method: 'POST', body: new URLSearchParams({ tx: envelope }) }));
  } catch (error) {
    if (error instanceof ServiceError && isObject(error.body) && 'tx_status' in error.body) return error.body as Answer;
    throw error;
  }
}

/** The result code follows the charged fee. */
function readResultCode(result: unknown): number {
  const xdr = new XdrReader(base64.decode(String(result)));
  xdr.long();
  return xdr.number();
}

function readLine(record: Answer): Line[] {
  const { asset_type: type, asset_code: code, asset_issuer: issuer } = record;
  if (!String(type).startsWith('credit_alphanum') || typeof code !== 'string' || typeof issuer !== 'string') return [];
  const balance = readAmount(record.balance);
  return [
    {
      code,
      issuer,
      balance,
      promised: readAmount(record.selling_liabilities),
      room: readAmount(record.limit) - balance - readAmount(record.buying_liabilities),
      isAuthorized: record.is_authorized !== false,
    },
  ];
}

export function readObject(value: unknown): Answer {
  if (!isObject(value)) throw new Error('The service answered with something else');
  return value as Answer;
}

export const readAmount = (value: unknown): bigint => toTokenMinimalUnit(String(value ?? '0'), coin.decimals);

function readWhole(value: unknown): bigint {
  if (!/^\d{1,30}$/.test(String(value ?? 0))) throw new Error('The service gave no whole number');
  return BigInt(String(value ?? 0));
}
