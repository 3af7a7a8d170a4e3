import { getNativeAssetForChainId, ZERO_ADDRESS } from '@nembra/primitives';
import {
  type Address,
  encodeFunctionData,
  erc20Abi,
  type Hex,
  parseAbi,
  parseEventLogs,
  type SignedAuthorization,
  type TransactionReceipt,
} from 'viem';
import { formatUnits, isAddressEqual, keccak256 } from 'viem/utils';
import { readChainIndex } from '../../chain/ChainIndex';
import { accountOf } from '../../chain/keys';
import { solverContracts } from '../../chain/payPlaces';
import type { Surroundings } from '../backend';
import { createHyperliquid } from '../hyperliquid';
import { createPrices } from '../prices';

/**
 * An asset on a chain. The zero address is the chain's coin. Chain 1337 is the perps exchange, which has dollars
 * only.
 */
export type Holding = { chainId: number; token: Address };
export type Asset = Holding & { symbol: string; name: string; decimals: number; dollars: number };
export type SolverCall = { to: Address; data: Hex; value?: bigint };

export type Order = {
  /** 32 bytes. */
  id: Hex;
  /** The stand-in that sold the order. Its scenarios `held`, `failed` and `refunded` decide on the outcome. */
  by: string;
  source: Holding & { amount: bigint };
  target: Holding & { amount: bigint };
  recipient: Address;
  refundTo: Address;
  /** Calls that the runner contract makes with the output. The recipient gets the remainder. */
  calls?: SolverCall[];
  authorizationList?: SignedAuthorization[];
};

export type OrderState = 'waiting' | 'deposited' | 'filled' | 'refunded' | 'failed';
export type OrderRecord = Order & { state: OrderState; depositHash?: Hex; fillHash?: Hex; refundHash?: Hex };

/** The amounts on both sides, and the solver's fee. */
export type Terms = { source: Asset; target: Asset; sourceAmount: bigint; targetAmount: bigint; feeUsd: number };

export const HYPERCORE = 1337;
/** The address to which accounts of the perps exchange send their payments. */
export const solverAddress = accountOf('solver').address;

const HYPERCORE_DOLLAR = { symbol: 'USDC', name: 'USD Coin', decimals: 8, dollars: 1 };
const FEE_SHARE = 0.001;
const FILL_COST_USD = 0.02;
const FILL_GAS = 3_000_000n;

const deskAbi = parseAbi([
  'function deposit(bytes32 order, address token, uint256 amount) payable',
  'event Deposited(bytes32 indexed order, address indexed depositor, address token, uint256 amount)',
]);
const runnerAbi = parseAbi([
  'struct Call { address to; uint256 value; bytes data; }',
  'function fill(bytes32 order, address token, uint256 amount, address recipient, Call[] calls) payable',
]);

/**
 * Exchanges money between chains, for all stand-ins that pay across chains. Call `price`, then `open`; the payer
 * sends `getDepositCalls`. The solver pays out once, after the deposit is mined.
 */
export function createSolver(world: Surroundings) {
  const prices = world.use(createPrices);
  const orders = new Map<string, OrderRecord>();
  let turn: Promise<unknown> = Promise.resolve();

  const findAsset = async ({ chainId, token }: Holding): Promise<Asset | undefined> => {
    if (chainId === HYPERCORE) return { chainId, token, ...HYPERCORE_DOLLAR };
    const isCoin = isAddressEqual(token, ZERO_ADDRESS);
    const { tokens } = await readChainIndex(world, { chainId });
    const facts = isCoin
      ? getNativeAssetForChainId(chainId)
      : tokens.find(({ address }) => isAddressEqual(address, token));
    const dollars = prices.dollarsOf(`eip155:${chainId}/erc20:${token.toLowerCase()}`);
    if (!facts || !dollars) return undefined;
    const { symbol, name = symbol, decimals } = facts;
    return { chainId, token, symbol, name, decimals, dollars };
  };

  /** Makes the order's calls, then pays the remainder to the recipient. Throws if the transaction reverts. */
  const give = async ({
    id,
    chainId,
    token,
    amount,
    recipient,
    calls = [],
    authorizationList,
  }: Giving): Promise<Hex> => {
    if (chainId === HYPERCORE) {
      // The exchange's accounts have no smaller units.
      const dollars = formatUnits(amount / 100n, HYPERCORE_DOLLAR.decimals - 2);
      world.use(createHyperliquid).credit({ wallet: recipient, dollars });
      return keccak256(id);
    }
    const list = calls.map(({ value = 0n, ...call }) => ({ ...call, value }));
    const hash = await world.sendAs('solver', {
      chainId,
      to: solverContracts.runner,
      value: isAddressEqual(token, ZERO_ADDRESS) ? amount : 0n,
      data: encodeFunctionData({ abi: runnerAbi, functionName: 'fill', args: [id, token, amount, recipient, list] }),
      gas: FILL_GAS,
      authorizationList,
    });
    const { status } = await world.chain(chainId).waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error('The chain has undone it');
    return hash;
  };

  const advance = async (order: OrderRecord): Promise<void> => {
    const scenario = world.scenarioOf(order.by);
    if (order.state !== 'deposited' || scenario === 'held') return;
    const { id, recipient, refundTo, calls, authorizationList } = order;
    if (scenario === 'failed') {
      order.state = 'failed';
      return;
    }
    if (scenario !== 'refunded') {
      try {
        order.fillHash = await give({ ...order.target, id, recipient, calls, authorizationList });
        order.state = 'filled';
        return;
      } catch (error) {
        console.warn('The solver gives a deposit back:', error);
      }
    }
    order.refundHash = await give({ ...order.source, id: keccak256(id), recipient: refundTo });
    order.state = 'refunded';
  };

  /** Settles orders one after another: in parallel, a deposit could be paid out twice. */
  const advanceAll = (): Promise<void> => {
    const done = turn.then(async () => {
      for (const order of orders.values()) await advance(order);
    });
    turn = done.catch(() => {});
    return done;
  };

  const noteDeposit = (id: string, { chainId, token, amount, depositHash }: Deposit): void => {
    const order = orders.get(id);
    if (order?.state !== 'waiting' || order.source.chainId !== chainId) return;
    if (!isSameToken(order.source.token, token) || amount < order.source.amount) return;
    order.state = 'deposited';
    order.depositHash = depositHash;
  };

  const readDeposits = (chainId: number, { logs, transactionHash: depositHash }: TransactionReceipt): void => {
    for (const { address, args } of parseEventLogs({ abi: deskAbi, eventName: 'Deposited', logs })) {
      if (isAddressEqual(address, solverContracts.desk)) noteDeposit(args.order, { chainId, depositHash, ...args });
    }
    for (const { address: token, args } of parseEventLogs({ abi: erc20Abi, eventName: 'Transfer', logs })) {
      const id = [...orders.keys()].find((one) => isAddressEqual(getDepositAddress(one), args.to));
      if (id) noteDeposit(id, { chainId, depositHash, token, amount: args.value });
    }
  };

  world.followBlocks(async ({ chainId, receipts }) => {
    for (const receipt of receipts) if (receipt.status === 'success') readDeposits(chainId, receipt);
    await advanceAll();
  });

  return {
    findAsset,

    /** Computes the other amount from the given one. Undefined for unknown assets, and if the fee leaves too little. */
    async price({ source, target, ...given }: PriceRequest): Promise<Terms | undefined> {
      const [from, to] = await Promise.all([findAsset(source), findAsset(target)]);
      if (!from || !to) return undefined;
      if (given.targetAmount !== undefined) {
        const { targetAmount } = given;
        const worth = toUnits(targetAmount, to.decimals) * to.dollars;
        const feeUsd = worth * FEE_SHARE + FILL_COST_USD;
        const sourceAmount = fromUnits((worth + feeUsd) / from.dollars, from.decimals) + 1n;
        return { source: from, target: to, sourceAmount, targetAmount, feeUsd };
      }
      const sourceAmount = given.sourceAmount ?? 0n;
      const worth = toUnits(sourceAmount, from.decimals) * from.dollars;
      const feeUsd = worth * FEE_SHARE + FILL_COST_USD;
      const targetAmount = worth > feeUsd ? fromUnits((worth - feeUsd) / to.dollars, to.decimals) : 0n;
      return targetAmount > 0n ? { source: from, target: to, sourceAmount, targetAmount, feeUsd } : undefined;
    },

    open(order: Order): OrderRecord {
      const record: OrderRecord = { ...order, state: 'waiting' };
      orders.set(order.id, record);
      return record;
    },

    /** The payer's calls, in order: an approval if the allowance is too small, then the deposit. */
    async getDepositCalls(
      { id, source }: Order,
      payer: Address,
    ): Promise<{ approval?: SolverCall; deposit: SolverCall }> {
      const { chainId, token, amount } = source;
      const isCoin = isAddressEqual(token, ZERO_ADDRESS);
      const data = encodeFunctionData({ abi: deskAbi, functionName: 'deposit', args: [id, token, amount] });
      const deposit = { to: solverContracts.desk, data, value: isCoin ? amount : 0n } as const;
      if (isCoin) return { deposit };
      const contract = { address: token, abi: erc20Abi } as const;
      const allowance = { ...contract, functionName: 'allowance', args: [payer, solverContracts.desk] } as const;
      if ((await world.chain(chainId).readContract(allowance)) >= amount) return { deposit };
      const args = [solverContracts.desk, amount] as const;
      return {
        approval: { to: token, data: encodeFunctionData({ ...contract, functionName: 'approve', args }) },
        deposit,
      };
    },

    /** A plain transfer of the source token to this address also pays for the order. */
    getDepositAddress,

    /** Records a deposit that was made outside of the chains. */
    noteDeposit,

    /** Finds an order, updated from the chains. */
    async find(id: string): Promise<OrderRecord | undefined> {
      await advanceAll();
      return orders.get(id);
    },
  };
}

type Deposit = Holding & { amount: bigint; depositHash: Hex };
type Giving = Holding & Pick<Order, 'id' | 'recipient' | 'calls' | 'authorizationList'> & { amount: bigint };
type PriceRequest = { source: Holding; target: Holding } & (
  | { sourceAmount: bigint; targetAmount?: undefined }
  | { targetAmount: bigint; sourceAmount?: undefined }
);

const getDepositAddress = (id: string): Address => accountOf(`solver order ${id}`).address;

/** Compares addresses as texts: the exchange's dollar has a shorter one, which address helpers refuse. */
const isSameToken = (left: string, right: string) => left.toLowerCase() === right.toLowerCase();

const toUnits = (amount: bigint, decimals: number) => Number(amount) / 10 ** decimals;

/** Converts a number into units. Twelve digits are precise enough for a price. */
const fromUnits = (units: number, decimals: number) =>
  (BigInt(Math.floor(units * 1e12)) * 10n ** BigInt(decimals)) / 10n ** 12n;
