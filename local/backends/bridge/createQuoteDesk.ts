import { randomBytes, randomUUID } from 'node:crypto';
import type { BridgeAsset, EvmTransactionData, Quote, QuoteResponseV1 } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { type Address, encodeFunctionData, erc20Abi, type Hex, toHex } from 'viem';
import { accountOf } from '../../chain/keys';
import { swapContracts } from '../../chain/swapPlaces';
import type { Surroundings } from '../backend';
import { createPrices } from '../prices';
import type { Ask } from './ask';
import { bridgeAbi, routerAbi } from './abis';

const DEFAULT_FEE_PERCENT = 0.875;
const DEFAULT_SLIPPAGE_PERCENT = 2;
/** A quote can be sent for so long. */
const LIFETIME_S = 1200;
const APPROVAL_GAS = 70_000;

/** Each trades over the pools of its own market. */
const exchanges = [
  { id: 'quayside', market: 0n },
  { id: 'millrace', market: 1n },
];

/** The second is slower and keeps less, but wants coins for the carriage of a token. */
const bridges = [
  { id: 'ferry', keepsPercent: 0.1, carriageWei: 0n, seconds: 30 },
  { id: 'causeway', keepsPercent: 0.02, carriageWei: 200_000_000_000_000n, seconds: 180 },
];

export const feeCollector = accountOf('swap fees').address;
export const carrier = accountOf('bridge carrier').address;

/** A quote that was given, with what must be known of it once its money has come. */
export type Issued = { requestId: Hex; quoteId: string; ask: Ask; deposited: bigint; promised: bigint };

type Terms = {
  /** What is traded, after the fee. */
  amount: bigint;
  fee: bigint;
  bought: bigint;
  minimum: bigint;
};

/** Quotes from the pools, prices and allowances as they are on the chains now. */
export function createQuoteDesk(world: Surroundings) {
  const prices = world.use(createPrices);
  const issued = new Map<string, Issued>();

  const readAllowance = ({ srcAsset, walletAddress }: Ask, spender: Address) =>
    world.chain(srcAsset.chainId).readContract({
      address: srcAsset.address as Address,
      abi: erc20Abi,
      functionName: 'allowance',
      args: [walletAddress, spender],
    });

  /** Nothing where the account has allowed enough before. */
  const approve = async (ask: Ask, spender: Address): Promise<EvmTransactionData | undefined> => {
    const { srcAsset, walletAddress, total } = ask;
    if (srcAsset.address === ZERO_ADDRESS || (await readAllowance(ask, spender)) >= total) return undefined;
    return {
      chainId: srcAsset.chainId,
      from: walletAddress,
      to: srcAsset.address as Address,
      value: '0x0',
      data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, total] }),
      gasLimit: APPROVAL_GAS,
    };
  };

  const issue = async (
    { ask, terms, id, seconds }: { ask: Ask; terms: Terms; id: string; seconds: number },
    trade: (requestId: Hex) => Pick<EvmTransactionData, 'to' | 'data' | 'value' | 'gasLimit'>,
  ): Promise<QuoteResponseV1> => {
    const { srcAsset, destAsset } = ask;
    const requestId = toHex(randomBytes(32));
    const quoteId = randomUUID();
    const record = { requestId, quoteId, ask, deposited: terms.amount, promised: terms.bought };
    issued.set(requestId, record);
    issued.set(quoteId, record);
    const isSwap = srcAsset.chainId === destAsset.chainId;
    const order = trade(requestId);
    const quote: Quote = {
      requestId,
      bridgeId: id,
      bridges: [id],
      srcChainId: srcAsset.chainId,
      destChainId: destAsset.chainId,
      srcAsset,
      destAsset,
      srcTokenAmount: String(terms.amount),
      destTokenAmount: String(terms.bought),
      minDestTokenAmount: String(terms.minimum),
      feeData: {
        nembrabridge: {
          amount: String(terms.fee),
          asset: srcAsset,
          quoteBpsFee: (ask.fee ?? DEFAULT_FEE_PERCENT) * 100,
        },
      },
      steps: [
        {
          action: isSwap ? 'swap' : 'bridge',
          srcChainId: srcAsset.chainId,
          destChainId: destAsset.chainId,
          srcAsset,
          destAsset,
        },
      ],
      priceData: { priceImpact: findImpact(terms, srcAsset, destAsset) },
    };
    return {
      quoteId,
      quote,
      estimatedProcessingTimeInSeconds: seconds,
      approval: await approve(ask, order.to),
      trade: { chainId: srcAsset.chainId, from: ask.walletAddress, ...order },
    };
  };

  /** In percent of what is traded. */
  const findImpact = ({ amount, bought }: Terms, srcAsset: BridgeAsset, destAsset: BridgeAsset) => {
    const [given, taken] = [dollarsOf(srcAsset, amount), dollarsOf(destAsset, bought)];
    return given && taken ? Number(((1 - taken / given) * 100).toFixed(4)) : undefined;
  };

  const dollarsOf = ({ assetId, decimals }: BridgeAsset, amount: bigint) => {
    const price = prices.dollarsOf(assetId);
    return price && (price * Number(amount)) / 10 ** decimals;
  };

  const findRoute = async (ask: Ask, market: bigint, amount: bigint) => {
    const { srcAsset, destAsset } = ask;
    const [from, to] = [srcAsset.address as Address, destAsset.address as Address];
    const paths = [[from, to], ...(from === ZERO_ADDRESS || to === ZERO_ADDRESS ? [] : [[from, ZERO_ADDRESS, to]])];
    const routes = await Promise.all(
      paths.map(async (path) => ({
        path,
        bought: await world.chain(srcAsset.chainId).readContract({
          address: swapContracts.router,
          abi: routerAbi,
          functionName: 'preview',
          args: [market, path, amount],
        }),
      })),
    );
    return routes.reduce((best, route) => (route.bought > best.bought ? route : best));
  };

  const quoteSwap = async (ask: Ask, { id, market }: (typeof exchanges)[number]) => {
    const { amount, fee } = takeFee(ask);
    const { path, bought } = await findRoute(ask, market, amount);
    if (bought === 0n) return undefined;
    const terms = { amount, fee, bought, minimum: lessSlippage(bought, ask) };
    const { timestamp } = await world.chain(ask.srcChainId).getBlock();
    const order = {
      market,
      path,
      amount,
      cuts: [{ to: feeCollector, amount: fee }],
      lateCuts: [],
      minimum: terms.minimum,
      recipient: ask.destWalletAddress,
      deadline: timestamp + BigInt(LIFETIME_S),
    };
    return issue({ ask, terms, id, seconds: 15 }, () => ({
      to: swapContracts.router,
      value: toHex(ask.srcAsset.address === ZERO_ADDRESS ? ask.total : 0n),
      data: encodeFunctionData({ abi: routerAbi, functionName: 'trade', args: [order] }),
      gasLimit: 180_000 + 70_000 * path.length,
    }));
  };

  const quoteBridge = async (ask: Ask, { id, keepsPercent, carriageWei, seconds }: (typeof bridges)[number]) => {
    const { srcAsset, destAsset } = ask;
    const { amount, fee } = takeFee(ask);
    const [given, taken] = [prices.dollarsOf(srcAsset.assetId), prices.dollarsOf(destAsset.assetId)];
    if (!given || !taken) return undefined;
    const rate = BigInt(Math.round((given / taken) * (1 - keepsPercent / 100) * 1e12));
    const bought = (amount * rate * 10n ** BigInt(destAsset.decimals)) / 10n ** BigInt(srcAsset.decimals + 12);
    if (bought === 0n) return undefined;
    const isCoin = srcAsset.address === ZERO_ADDRESS;
    const carriage = isCoin ? 0n : carriageWei;
    const terms = { amount, fee, bought, minimum: lessSlippage(bought, ask) };
    return issue({ ask, terms, id, seconds }, (requestId) => ({
      to: swapContracts.bridge,
      value: toHex(isCoin ? ask.total : carriage),
      data: encodeFunctionData({
        abi: bridgeAbi,
        functionName: 'deposit',
        args: [requestId, srcAsset.address as Address, amount, fee, feeCollector, carriage, carrier],
      }),
      gasLimit: 220_000,
    }));
  };

  return {
    /** By the id of the quote or of its request. */
    find: (id: string) => issued.get(id),

    /** One by one, each as soon as its provider has answered. */
    async *quote(ask: Ask): AsyncGenerator<QuoteResponseV1> {
      const isSwap = ask.srcChainId === ask.destChainId;
      const isAsked = (asked: string[] = []) => (provider: { id: string }) => asked.length === 0 || asked.includes(provider.id);
      const answers = isSwap
        ? exchanges.filter(isAsked(ask.aggIds)).map((exchange) => quoteSwap(ask, exchange))
        : bridges.filter(isAsked(ask.bridgeIds)).map((bridge) => quoteBridge(ask, bridge));
      for (const answer of answers) {
        const response = await answer;
        if (response) yield response;
      }
    },
  };
}

function takeFee({ total, fee: percent = DEFAULT_FEE_PERCENT }: Ask) {
  const fee = (total * BigInt(Math.round(percent * 1e6))) / 100_000_000n;
  return { fee, amount: total - fee };
}

function lessSlippage(amount: bigint, { slippage = DEFAULT_SLIPPAGE_PERCENT }: Ask): bigint {
  return (amount * BigInt(Math.round((100 - slippage) * 1e6))) / 100_000_000n;
}
