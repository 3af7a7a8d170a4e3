/*
 * Answers a Tron node's HTTP requests from one `TronNode` held in memory, and offers commands that
 * change its state. Requests read `books` for accounts and `node.mined` for histories; a broadcast
 * goes to `node.take`, and a timer lets the node mine it afterwards. Addresses come in as base58
 * or hex and are turned by `toHex` into the lower-case hex that the maps and comparisons rely on,
 * then back into base58 in many of the answers. Amounts are bigints inside and become numbers or
 * strings on the way out, because JSON has no bigint.
 */
import { utils } from 'tronweb';
import * as v from 'valibot';
import { parseUnits } from 'viem/utils';
import { foreignAssets } from '../../chain/foreignAssets';
import { RequestError } from '../../http';
import { testWallets } from '../../wallets';
import { type Answer, type Backend, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import type { TronTransaction } from './readTransaction';
import { EXCHANGE, PER_STAKED_COIN, PRICES, rewardsOf, TronRefusal } from './TronBooks';
import { type MinedTransaction, type TronBlock, TronNode } from './TronNode';

/** The balance of a newly funded account. */
const FIRST_MONEY = { coins: '2000', dollars: '500' };
/**
 * The limits below are this weight times `PER_STAKED_COIN`, so a client that divides total limit
 * by total weight gets back the amount per staked coin.
 */
const TOTAL_WEIGHT = 1_000_000;
const { trx, tronDollar } = foreignAssets;

/** A full node's API below /wallet, and account histories below /v1. */
export function createTron(world: Surroundings) {
  const node = new TronNode(world.now);
  // The same object the node executes on, so whatever a command changes here counts for the next
  // transaction.
  const { books } = node;
  const dollar = toHex(tronDollar.address);
  const { name, symbol, decimals } = tronDollar;
  books.tokens.set(dollar, { name, symbol, decimals, balances: new Map(), allowances: new Map() });
  // Adds to what an account already has: paying 500 dollars twice leaves 1,000. With coins of '0'
  // the account stays unopened and just the token balance changes.
  const fund = ({ address, coins, dollars }: { address: string; coins: string; dollars: string }) => {
    const owner = toHex(address);
    const { balances } = books.tokens.get(dollar)!;
    // Receiving tokens doesn't create an account on Tron.
    if (Number(coins) > 0) books.open(owner, world.now()).balance += parseUnits(coins, trx.decimals);
    // `decimals` is the value read at the start, so `tellDecimals` doesn't change how many units a
    // payment adds.
    balances.set(owner, (balances.get(owner) ?? 0n) + parseUnits(dollars, decimals));
    return `${coins} ${trx.symbol} and ${dollars} ${symbol} on Tron`;
  };
  fund({ address: testWallets.funded.tron, ...FIRST_MONEY });
  // The timer asks four times a second, but `advance` returns early unless something is waiting or
  // the newest block is three seconds old. In the held scenario the timer adds no blocks at all,
  // so the newest block's timestamp, from which `take` measures expirations, stands still too.
  world.every(250, () => {
    if (world.scenarioOf('tron') !== 'held') node.advance();
  });

  // Serves both the wallet route and the account history route, which passes its address in the
  // shape of a body. An account that was never opened is an empty object, not an error.
  const describeAccount = (body: unknown): object => {
    const { address } = readAddressed(body);
    const account = books.accounts.get(address);
    if (!account) return {};
    const { staked, unstaking, votes, rewards, claimedAt } = account;
    // An account without stake, votes or rewards still lists three `frozenV2` entries, with no
    // amounts. An entry without a type means bandwidth, in `frozenV2` as in `unfrozenV2`.
    // `allowance` shows the rewards as stored, whereas `getReward` works them out for the present
    // moment through `rewardsOf`.
    return {
      address,
      // The node leaves out zero balances.
      ...(account.balance > 0n && { balance: Number(account.balance) }),
      create_time: account.createdAt,
      ...(rewards > 0n && { allowance: Number(rewards) }),
      ...(claimedAt > 0 && { latest_withdraw_time: claimedAt }),
      frozenV2: [
        staked.bandwidth > 0n ? { amount: Number(staked.bandwidth) } : {},
        { type: 'ENERGY', ...(staked.energy > 0n && { amount: Number(staked.energy) }) },
        { type: 'TRON_POWER' },
      ],
      ...(votes.given.length > 0 && {
        votes: votes.given.map(({ witness, count }) => ({
          vote_address: toBase58(witness),
          vote_count: Number(count),
        })),
      }),
      ...(unstaking.length > 0 && {
        unfrozenV2: unstaking.map(({ resource, amount, readyAt }) => ({
          ...(resource === 'energy' && { type: 'ENERGY' }),
          unfreeze_amount: Number(amount),
          unfreeze_expire_time: readyAt,
        })),
      }),
    };
  };

  // `getblock` ignores its body and describes the newest block. `getnowblock` adds an empty
  // transaction list, whatever that block holds; mined transactions are found through their id or
  // an account's history.
  const normal = endpoints({
    'POST /wallet/getblock': () => ({ body: describeBlock(node.head) }),
    'POST /wallet/getnowblock': () => ({ body: { ...describeBlock(node.head), transactions: [] } }),
    'POST /wallet/getchainparameters': () => ({
      body: {
        chainParameter: [
          { key: 'getTransactionFee', value: Number(PRICES.byte) },
          { key: 'getEnergyFee', value: Number(PRICES.energy) },
          { key: 'getCreateAccountFee', value: Number(PRICES.openAccountBandwidth) },
          { key: 'getMemoFee', value: Number(PRICES.memo) },
          { key: 'getCreateNewAccountFeeInSystemContract', value: Number(PRICES.openAccount) },
        ],
      },
    }),
    'POST /wallet/getaccount': ({ body }) => ({ body: describeAccount(body) }),
    'POST /wallet/getReward': ({ body }) => {
      const account = books.accounts.get(readAddressed(body).address);
      return { body: { reward: account ? Number(rewardsOf(account, world.now())) : 0 } };
    },
    'POST /wallet/getaccountresource': ({ body }) => {
      const account = books.accounts.get(readAddressed(body).address);
      if (!account) return { body: {} };
      // Worked out for the present moment, so the figures can differ between two requests without
      // a transaction in between.
      const { free, energy, bandwidth } = books.resourcesOf(account, world.now());
      const given = {
        freeNetUsed: free.used,
        freeNetLimit: free.limit,
        NetUsed: bandwidth.used,
        NetLimit: bandwidth.limit,
        EnergyUsed: energy.used,
        EnergyLimit: energy.limit,
        TotalNetLimit: TOTAL_WEIGHT * PER_STAKED_COIN.bandwidth,
        TotalNetWeight: TOTAL_WEIGHT,
        TotalEnergyLimit: TOTAL_WEIGHT * PER_STAKED_COIN.energy,
        TotalEnergyWeight: TOTAL_WEIGHT,
      };
      // Zero figures are left out, as with balances: an account that has used nothing has no
      // `freeNetUsed`, `NetUsed` or `EnergyUsed`, and a client has to read a missing figure as
      // zero.
      return { body: Object.fromEntries(Object.entries(given).filter(([, figure]) => figure > 0)) };
    },
    'POST /wallet/triggerconstantcontract': ({ body }) => ({ body: callToken(node, body) }),
    'POST /wallet/broadcasthex': ({ body }) => {
      const { transaction } = readInput(v.object({ transaction: HexSchema }), body);
      try {
        const taken = node.take(transaction);
        // The transaction is repeated as JSON text inside the JSON answer, so a client has to
        // parse it a second time.
        const repeated = JSON.stringify(describeSigned(taken));
        return { body: { result: true, code: 'SUCCESS', txid: taken.id, message: '', transaction: repeated } };
      } catch (error) {
        // A refusal is a regular answer with `result: false` and the code from `take`. Anything
        // else is a real failure and goes on to the caller.
        if (!(error instanceof TronRefusal)) throw error;
        return { body: { result: false, code: error.code, message: error.message, txid: '' } };
      }
    },
    'POST /wallet/gettransactioninfobyid': ({ body }) => {
      const { value } = readInput(v.object({ value: HexSchema }), body);
      // Searches mined transactions alone, so one that is waiting and one that was dropped in
      // `advance` both give an empty object.
      const found = node.mined.find(({ id }) => id === value.toLowerCase());
      return { body: found ? describeReceipt(found) : {} };
    },
    'GET /v1/accounts/:address': ({ values: [address = ''] }) => {
      const owner = toHex(address);
      const account = books.accounts.get(owner);
      // A balance of 0n counts as false, so tokens that were spent completely drop out along with
      // those never held.
      const held = [...books.tokens].filter(([, { balances }]) => balances.get(owner));
      const trc20 = held.map(([token, { balances }]) => ({ [toBase58(token)]: String(balances.get(owner)) }));
      // Tokens held by an unopened account don't appear: without an account the page is empty,
      // even if `held` has entries.
      return toPage(account ? [{ ...describeAccount({ address }), trc20 }] : []);
    },
    'GET /v1/accounts/:address/transactions': ({ values: [address = ''], query }) => {
      const owner = toHex(address);
      // Looks at the parties named in the transaction itself. Whoever receives a token through a
      // contract is found by the next route, which looks at the logged transfer.
      const own = node.mined.filter(({ value }) => value.owner_address === owner || value.to_address === owner);
      return toPage(newest(own, query).map(describeMined));
    },
    'GET /v1/accounts/:address/transactions/trc20': ({ values: [address = ''], query }) => {
      const owner = toHex(address);
      // A transaction without a transfer compares undefined with the owner and falls out, which is
      // what lets `describeTransfer` assume that there is one.
      const own = node.mined.filter(({ outcome: { transfer } }) => transfer?.from === owner || transfer?.to === owner);
      return toPage(newest(own, query).map((mined) => describeTransfer(node, mined)));
    },
  });

  return {
    scenarios: {
      normal,
      /** Accepts transactions but never mines them. */
      held: normal,
      /** No account exists. */
      empty: (request) => {
        // Histories have to be caught first, since they need an empty page rather than an empty
        // object. Blocks, prices, calls and broadcasts still get their normal answers.
        if (request.path.startsWith('/v1/')) return toPage([]);
        return /getaccount|getaccountresource/.test(request.path) ? { body: {} } : normal(request);
      },
      // The same body for every path, with text where a balance or a list belongs and a number in
      // place of the price list.
      wrong: () => ({ body: { balance: 'a lot', data: 'none', chainParameter: 7 } }),
    },
    commands: {
      /** Adds blocks without the waiting transactions. */
      addEmptyBlocks: command({
        input: v.object({ blocks: v.number() }),
        // After 65,536 blocks the newest ones have taken over every four-digit key, so a
        // transaction that references an older block is refused by `take`.
        run: ({ blocks }) => node.addEmptyBlocks(blocks),
      }),
      fund: command({
        input: v.object({ address: AddressSchema, coins: v.optional(v.string()), dollars: v.optional(v.string()) }),
        // The wish comes last and overrides the defaults: an address alone gets 2000 coins and 500
        // dollars.
        run: (wish) => fund({ ...FIRST_MONEY, ...wish }),
        button: { label: 'Pay an account on Tron', example: { address: 'T…', ...FIRST_MONEY } },
      }),
      /** Changes the decimals that the node reports for the dollar. */
      tellDecimals: command({
        input: v.object({ decimals: v.number() }),
        run(told) {
          // Balances keep their units and just read differently: 1,000,000 units are 1 dollar at
          // six decimals and 100 at four. Transfers already in the history change too, because
          // `describeTransfer` looks the decimals up at each request.
          books.tokens.get(dollar)!.decimals = told.decimals;
        },
      }),
      /** Makes a stranger's contract log a transfer that never happened. */
      forge: command({
        input: v.object({ from: AddressSchema, to: AddressSchema }),
        run({ from, to }) {
          const token = `41${'f0'.repeat(20)}`;
          // The token must be registered before its transfer can be described. It shares name,
          // symbol and decimals with the dollar, so the contract address is what tells them apart,
          // and its balances stay empty.
          books.tokens.set(token, { name, symbol, decimals, balances: new Map(), allowances: new Map() });
          const transfer = { token, from: toHex(from), to: toHex(to), value: 1_000_000_000n };
          // The stranger's contract is entered as owner, so the transfer shows up in the token
          // histories of both parties but not in their plain ones.
          node.forge({ value: { owner_address: token }, transfer });
        },
      }),
      /**
       * Sends an account one piece of each of `times` strangers' tokens. The contracts of the first `silent` of them
       * answer nothing.
       */
      giveTokens: command({
        input: v.object({ address: AddressSchema, times: v.number(), silent: v.optional(v.number(), 0) }),
        run({ address, times, silent }) {
          for (let count = 1; count <= times; count += 1) {
            // The count becomes the end of the address: 26 gives 41f2, then zeros, then 1a, 42
            // digits in all. Running the command again therefore reaches the same tokens.
            const token = `41f2${count.toString(16).padStart(38, '0')}`;
            // The entry is replaced below, so the earlier balances are carried over. Otherwise a
            // second account's gifts would wipe out those of the first.
            const known = books.tokens.get(token)?.balances ?? new Map<string, bigint>();
            const balances = known.set(toHex(address), (known.get(toHex(address)) ?? 0n) + 1n);
            const words = { name: `Gift ${count}`, symbol: `GIFT${count}` };
            books.tokens.set(token, {
              ...words,
              decimals: 0,
              balances,
              allowances: new Map(),
              isSilent: count <= silent,
            });
            const transfer = { token, from: token, to: toHex(address), value: 1n };
            // Each gift is a millisecond later than the one before, so a client that pages with
            // `max_timestamp` can tell them apart.
            node.forge({ value: { owner_address: token }, transfer, after: count });
          }
        },
      }),
      /** Sends an account `times` transfers of an outdated kind of token, which the wallet doesn't show. */
      mention: command({
        input: v.object({ address: AddressSchema, times: v.number() }),
        run({ address, times }) {
          const value = { owner_address: `41${'f1'.repeat(20)}`, to_address: toHex(address) };
          // These entries carry no logged transfer, so the token history skips them. What they are
          // can be read from `raw_data_hex` alone, as the contract list of a forged entry is
          // empty.
          const rawDataHex = writeOldTransfer(value.owner_address, value.to_address);
          for (let after = 1; after <= times; after += 1) node.forge({ value, rawDataHex, after });
        },
      }),
      /** Stakes coins of an account for daily resources. */
      stake: command({
        input: v.object({ address: AddressSchema, coins: v.string(), resource: v.picklist(['energy', 'bandwidth']) }),
        run({ address, coins, resource }) {
          const account = books.accounts.get(toHex(address));
          const amount = parseUnits(coins, trx.decimals);
          // Staking the whole balance is allowed; an unopened account is turned down like a poor
          // one.
          if (!account || account.balance < amount) throw new RequestError(400, 'The account has less than that');
          // Moves the coins straight from one figure to the other, so the sum stays the same and
          // no transaction appears in the history.
          account.balance -= amount;
          account.staked[resource] += amount;
        },
      }),
    },
    /** The exact balances of an account. */
    balancesOf(address: string) {
      // Stays in bigints and so has no rounding, unlike the answers above. Unknown accounts have
      // zero of both.
      const owner = toHex(address);
      return {
        coins: books.accounts.get(owner)?.balance ?? 0n,
        dollars: books.tokens.get(dollar)!.balances.get(owner) ?? 0n,
      };
    },
  } satisfies Backend;
}

/** A transfer of a TRC-10 token, which has a number instead of a contract. */
function writeOldTransfer(from: string, to: string): string {
  // Tag 2 marks a field that states its length: field 1 starts with byte 10, field 11 with byte
  // 90. The length takes a single byte, which protobuf allows up to 127. The longest content here
  // is 115 bytes, so a longer token number or more fields could soon need a two-byte length.
  const field = (place: number, bytes: Buffer) => Buffer.concat([Buffer.from([(place << 3) | 2, bytes.length]), bytes]);
  const [name, url] = ['1000001', 'type.googleapis.com/protocol.TransferAssetContract'].map((text) =>
    Buffer.from(text),
  );
  // The last two bytes are field 4 as a plain number, (4 << 3) | 0 = 32, with an amount of 1.
  const parties = [field(2, Buffer.from(from, 'hex')), field(3, Buffer.from(to, 'hex')), Buffer.from([32, 1])];
  const parameter = Buffer.concat([field(1, url!), field(2, Buffer.concat([field(1, name!), ...parties]))]);
  // Bytes 8 and 2 set field 1 to 2, the contract type of a TRC-10 transfer.
  return field(11, Buffer.concat([Buffer.from([8, 2]), field(2, parameter)])).toString('hex');
}

/**
 * Whole bytes in either case, without a 0x prefix; an odd number of digits fails.
 */
const HexSchema = v.pipe(v.string(), v.regex(/^([\da-f]{2})*$/i));
const AddressSchema = v.pipe(
  v.string(),
  v.check((text) => utils.crypto.isAddressValid(text), 'No address of Tron'),
);

const toBase58 = (hex: string) => utils.address.fromHex(hex);
/**
 * Gives each address one spelling, 41 and 40 lower-case digits. Map keys and the history filters
 * compare plain strings, so an address that skips this step would look like an unknown account.
 */
function toHex(address: string): string {
  if (/^41[\da-f]{40}$/i.test(address)) return address.toLowerCase();
  if (!utils.crypto.isAddressValid(address)) throw new RequestError(400, `${address} is no address of Tron`);
  return utils.address.toHex(address).toLowerCase();
}

const readAddressed = (body: unknown) => ({
  address: toHex(readInput(v.object({ address: v.string() }), body).address),
});

/**
 * Relies on the order in which entries were added and doesn't sort by time. `max_timestamp` is
 * inclusive, so asking again with the last entry's time returns that entry once more. A limit of
 * 500 is cut to 200.
 */
const newest = (
  mined: MinedTransaction[],
  { limit = '20', max_timestamp: latest = 'Infinity' }: Record<string, string>,
) =>
  mined
    .filter(({ block }) => block.timestamp <= Number(latest))
    .toReversed()
    .slice(0, Math.min(Number(limit), 200));
/**
 * `page_size` is the number of entries returned, not the limit asked for.
 */
const toPage = (data: object[]): Answer => ({
  body: { data, success: true, meta: { at: Date.now(), page_size: data.length } },
});

/**
 * A client takes its block reference from here: the last four hex digits of the number, and digits
 * 16 to 32 of `blockID`. `TronNode.take` checks both.
 */
const describeBlock = ({ id, number, timestamp }: TronBlock) => ({
  blockID: id,
  block_header: { raw_data: { number, timestamp, version: 31 } },
});

function describeReceipt({ id, block, outcome }: MinedTransaction) {
  // A failure appears twice, as the exact result inside `receipt` and as FAILED outside it;
  // success is shown by leaving both out. Claimed amounts of 0n are left out in the same way.
  const { fee, netFee, netUsage, energyFee, energyUsage, result, claimed } = outcome;
  return {
    id,
    fee: Number(fee),
    blockNumber: block.number,
    blockTimeStamp: block.timestamp,
    contractResult: [''],
    ...(claimed?.coins && { withdraw_expire_amount: Number(claimed.coins) }),
    ...(claimed?.rewards && { withdraw_amount: Number(claimed.rewards) }),
    receipt: {
      net_fee: Number(netFee),
      net_usage: netUsage,
      energy_fee: Number(energyFee),
      energy_usage: energyUsage,
      ...(result !== 'SUCCESS' && { result }),
    },
    ...(result !== 'SUCCESS' && { result: 'FAILED' }),
  };
}

const describeSigned = ({ id, rawData, rawDataHex, signatures }: TronTransaction) => ({
  txID: id,
  signature: signatures,
  raw_data: rawData,
  raw_data_hex: rawDataHex,
});

/**
 * The rest pattern strips block and outcome, leaving the signed part for `describeSigned`. Unlike
 * the receipt, `contractRet` names the result even on success.
 */
function describeMined({ block, outcome, ...transaction }: MinedTransaction) {
  return {
    ...describeSigned(transaction),
    ret: [{ contractRet: outcome.result, fee: Number(outcome.fee) }],
    blockNumber: block.number,
    block_timestamp: block.timestamp,
    net_usage: outcome.netUsage,
    net_fee: Number(outcome.netFee),
    energy_usage: outcome.energyUsage,
    energy_fee: Number(outcome.energyFee),
    internal_transactions: [],
  };
}

function describeTransfer({ books }: TronNode, { id, block, outcome }: MinedTransaction) {
  // Both lookups assume success: callers pass entries with a transfer, and its token must be
  // registered in `books`.
  const { token, from, to, value } = outcome.transfer!;
  const { name, symbol, decimals } = books.tokens.get(token)!;
  return {
    transaction_id: id,
    token_info: { name, symbol, decimals, address: toBase58(token) },
    block_timestamp: block.timestamp,
    from: toBase58(from),
    to: toBase58(to),
    type: 'Transfer',
    value: String(value),
  };
}

/**
 * The event's topic is the hash of its signature; `slice` removes the 0x, which Tron's logs don't
 * have.
 */
const TRANSFER_EVENT = utils.ethersUtils.id('Transfer(address,address,uint256)').slice(2);

const CallSchema = v.object({
  owner_address: v.string(),
  contract_address: v.string(),
  function_selector: v.optional(v.string()),
  parameter: v.optional(HexSchema, ''),
  data: v.optional(HexSchema),
});

/** Simulates a token call without changing anything. */
function callToken({ books }: TronNode, body: unknown) {
  const {
    owner_address: from,
    contract_address: contract,
    function_selector: method,
    parameter,
    data,
  } = readInput(CallSchema, body);
  // A contract picks its method by the first four bytes of the signature's hash:
  // `transfer(address,uint256)` becomes a9059cbb. The slice starts at 2 to skip the 0x.
  const selector = method ? utils.ethersUtils.id(method).slice(2, 10) : '';
  // Complete call data takes precedence over a selector with its parameter.
  const call = { from: toHex(from), contract: toHex(contract), data: data ?? `${selector}${parameter}` };
  // The copy reflects mined transactions but not waiting ones, so an estimate can differ from what
  // `take` finds, which replays the queue first.
  const { energy, result, isReverted, transfer, coins } = books.copy().call(call);
  // Event topics are 32 bytes wide: the leading 41 goes and 24 zeros fill up the 40 digits left.
  const toTopic = (address: string) => address.slice(2).padStart(64, '0');
  return {
    // The request succeeds even if the contract reverts.
    result: { result: true, ...(isReverted && { message: Buffer.from('REVERT opcode executed').toString('hex') }) },
    energy_used: energy,
    constant_result: [result],
    ...(transfer && {
      logs: [
        {
          address: transfer.token.slice(2),
          topics: [TRANSFER_EVENT, toTopic(transfer.from), toTopic(transfer.to)],
          data: transfer.value.toString(16).padStart(64, '0'),
        },
      ],
    }),
    ...(coins && {
      internal_transactions: [
        { caller_address: EXCHANGE, transferTo_address: call.from, callValueInfo: [{ callValue: Number(coins) }] },
      ],
    }),
    transaction: { ret: [isReverted ? { ret: 'FAILED' } : {}] },
  };
}
