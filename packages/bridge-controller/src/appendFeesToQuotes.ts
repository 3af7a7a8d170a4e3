import type { BridgeExchangeRates } from '@nembra/assets-controller';
import { withTimeLimit } from '@nembra/controller-host';
import {
  type CaipChainId,
  formatChainIdToHex,
  type Hex,
  hexWEIToDecGWEI,
  type InternalAccount,
  isNativeAddress,
  isNonEvmChainId,
  QuantitySchema,
  toHex,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import { fetchDecimals } from './balances';
import { computeFeeRequest, fetchMoxelDecimals } from './moxels';
import { isEvmTransactionData } from './quotes/checkQuote';
import { calcQuoteMetadata, toQuoteMetadataV1 } from './quotes/metadata';
import type { QuoteResponse, RateState } from './quotes/types';
import { type BridgeAsset, type EvmTransactionData, FloatStringSchema } from './schemas';
import type { BridgeControllerMessenger } from './types';

export type GetLayer1GasFee = (request: {
  chainId: Hex;
  transactionParams: { from: Hex; to: Hex; data: Hex; value: Hex; gas?: Hex };
}) => Promise<Hex | undefined>;

const EVM_COIN_DECIMALS = 18n;
const LONGEST_WAIT_MS = 3_000;

/** Adds the cost and value of each quote. Quotes without a known fee are left out, as they cannot be compared. */
export async function appendFeesToQuotes(
  chainId: CaipChainId,
  quotes: QuoteResponse[],
  messenger: BridgeControllerMessenger,
  getLayer1GasFee: GetLayer1GasFee,
  account: InternalAccount | undefined,
): Promise<QuoteResponse[]> {
  const [withFees, areTrue] = await Promise.all([
    isNonEvmChainId(chainId)
      ? addNonEvmFees(chainId, quotes, messenger, account)
      : addEvmFees(chainId, quotes, messenger, getLayer1GasFee),
    Promise.all(quotes.map((quote) => hasTrueDecimals(quote, messenger))),
  ]);
  const untrue = new Set(quotes.filter((_quote, index) => !areTrue[index]).map(({ quote }) => quote));
  const rates = readRates(messenger);
  return withFees.flatMap((quote) => {
    if (untrue.has(quote.quote)) return [];
    try {
      return [{ ...quote, ...toQuoteMetadataV1(calcQuoteMetadata(quote, rates)) }];
    } catch {
      return [];
    }
  });
}

/** With wrong decimals, a quote could show a thousand tokens where one arrives. Unknown decimals are accepted. */
async function hasTrueDecimals({ quote }: QuoteResponse, messenger: BridgeControllerMessenger): Promise<boolean> {
  const ask = async ({ address, assetId, chainId }: BridgeAsset) => {
    if (isNonEvmChainId(chainId)) return fetchMoxelDecimals(assetId, messenger);
    if (isNativeAddress(address)) return EVM_COIN_DECIMALS;
    const client = messenger.call('NetworkController:findNetworkClientIdByChainId', formatChainIdToHex(chainId));
    return fetchDecimals(address, messenger.call('NetworkController:getNetworkClientById', client).provider);
  };
  const isTrue = async (asset: BridgeAsset) => {
    const told = await withTimeLimit(ask(asset), LONGEST_WAIT_MS, () => undefined).catch(() => undefined);
    return told === undefined || told === BigInt(asset.decimals);
  };
  return (await Promise.all([quote.srcAsset, quote.destAsset].map(isTrue))).every(Boolean);
}

function readRates(messenger: BridgeControllerMessenger): RateState {
  const known: Partial<BridgeExchangeRates> = messenger.call('AssetsController:getExchangeRatesForBridge');
  return { ...known, assetExchangeRates: messenger.call('BridgeController:getState').assetExchangeRates };
}

async function addEvmFees(
  chainId: CaipChainId,
  quotes: QuoteResponse[],
  messenger: BridgeControllerMessenger,
  getLayer1GasFee: GetLayer1GasFee,
): Promise<QuoteResponse[]> {
  const hexChainId = formatChainIdToHex(chainId);
  const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', hexChainId);
  const { provider } = messenger.call('NetworkController:getNetworkClientById', networkClientId);
  const gasPrice = v.parse(QuantitySchema, await provider.request({ method: 'eth_gasPrice', params: [] }));
  const feePerGasInDecGwei = hexWEIToDecGWEI(gasPrice).toString();
  const sumLayer1Fees = async (calls: EvmTransactionData[]) => {
    const fees = await Promise.all(
      calls.map(({ from, to, data, value, gasLimit }) =>
        getLayer1GasFee({
          chainId: hexChainId,
          transactionParams: { from, to, data, value, gas: gasLimit ? toHex(gasLimit) : undefined },
        }),
      ),
    );
    return fees.some(Boolean) ? toHex(fees.reduce((sum, fee) => sum + BigInt(fee ?? 0), 0n)) : undefined;
  };
  return collectSettled(
    quotes.map(async (quote) => {
      const calls = [quote.resetApproval, quote.approval, quote.quote.intent ? undefined : quote.trade];
      const l1GasFeesInHexWei = await sumLayer1Fees(calls.filter(isEvmTransactionData));
      return { ...quote, feePerGasInDecGwei, ...(l1GasFeesInHexWei && { l1GasFeesInHexWei }) };
    }),
  );
}

const FeesSchema = v.pipe(
  v.array(v.looseObject({ type: v.string(), asset: v.looseObject({ amount: FloatStringSchema }) })),
  v.minLength(1),
);

async function addNonEvmFees(
  chainId: CaipChainId,
  quotes: QuoteResponse[],
  messenger: BridgeControllerMessenger,
  account: InternalAccount | undefined,
): Promise<QuoteResponse[]> {
  const moxelId = account?.metadata.moxel?.id;
  if (!account || !moxelId) return [];
  const fetchFee = async (transaction: string) => {
    const request = computeFeeRequest(moxelId, transaction, account.id, chainId);
    const fees = v.parse(FeesSchema, await messenger.call('MoxelController:handleRequest', request));
    return (fees.find(({ type }) => type === 'base') ?? fees[0]!).asset.amount;
  };
  return collectSettled(
    quotes.map(async (quote) => {
      const steps = [quote.approval, quote.trade].flatMap((step) => (step ? getTradeText(step) : []));
      const fees = await Promise.all(steps.map(fetchFee));
      return { ...quote, nonEvmFeesInNative: BigNumber.sum(...fees).toFixed() };
    }),
  );
}

/** The unsigned transaction of a non-EVM chain, in the format that its Moxel expects. */
export function getTradeText(trade: QuoteResponse['trade']): string {
  if (typeof trade === 'string') return trade;
  for (const key of ['unsignedPsbtBase64', 'raw_data_hex', 'xdrBase64'] as const) {
    const text = (trade as Record<string, unknown>)[key];
    if (typeof text === 'string') return text;
  }
  throw new Error('The quote has no transaction for this chain');
}

async function collectSettled<Value>(tasks: Promise<Value>[]): Promise<Value[]> {
  const outcomes = await Promise.allSettled(tasks);
  return outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? [outcome.value] : []));
}
