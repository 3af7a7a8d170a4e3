import { type Hex, isHex, isObject, isSameHex, readAmount } from '@nembra/primitives';
import { parseStandardTokenTransactionData, type TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import {
  ARBITRUM_USDC,
  CHAIN_ID_ARBITRUM,
  CHAIN_ID_HYPERCORE,
  CHAIN_ID_MAINNET,
  CHAIN_ID_POLYGON,
  HYPERCORE_USDC_DECIMALS,
  POLYGON_PUSD,
  POLYGON_USDCE,
  USDC_DECIMALS,
} from '../constants';
import type {
  AmountData,
  TransactionPayControllerMessenger,
  TransactionPayControllerOptions,
  TransactionPayRequiredToken,
} from '../types';
import {
  computeTokenAmounts,
  getKusdAddress,
  getNativeToken,
  getTokenFiatRate,
  getTokenInfo,
  isStablecoin,
  type TokenFiatRate,
} from '../utils/tokens';

type Context = Pick<TransactionPayControllerOptions, 'getAmountData'> & {
  messenger: TransactionPayControllerMessenger;
};
type RequiredAmount = AmountData['tokens'][number];

/** What a transaction needs, or delivers. A token whose decimals or price are not known yet is left out. */
export function getRequiredTokens(
  transaction: TransactionMeta,
  { getAmountData, messenger }: Context,
): TransactionPayRequiredToken[] {
  const amounts = getAmountData?.(transaction)?.tokens ?? readRequiredAssets(transaction) ?? readTransfers(transaction);
  return amounts.flatMap(({ address, amountRaw, chainId, allowUnderMinimum = false, skipIfBalance = false }) => {
    const decimals = getKnownDecimals(messenger, address, chainId);
    const rate = getTokenFiatRate(messenger, address, chainId) ?? getStableRate(messenger, address, chainId);
    if (decimals === undefined || !rate) return [];
    const { human, usd } = computeTokenAmounts(amountRaw, decimals, rate);
    return [{ address, chainId, amountRaw, amountHuman: human, amountUsd: usd, allowUnderMinimum, skipIfBalance }];
  });
}

/** A dollar token that nobody has yet on this phone has no price of its own. */
export function getStableRate(
  messenger: TransactionPayControllerMessenger,
  address: Hex,
  chainId: Hex,
): TokenFiatRate | undefined {
  if (!isStablecoin(messenger, chainId, address) && !findPayToken(messenger, address, chainId)) return undefined;
  // Any coin tells what a dollar is in the user's currency. Where the chain's own may never get a price, another has to.
  // Elsewhere the price that is still to come also tells that the chain's coin can be bought.
  const coin = (isSameHex(address, getKusdAddress(messenger, chainId)) ? [chainId, CHAIN_ID_MAINNET] : [chainId])
    .map((id) => getTokenFiatRate(messenger, getNativeToken(id), id))
    .find((rate) => rate !== undefined);
  return coin && { usdRate: '1', fiatRate: new BigNumber(coin.fiatRate).div(coin.usdRate).toFixed() };
}

/** The tokens that the wallet's own deposits need. */
const PAY_TOKENS: { chainId: Hex; address: Hex; decimals: number; symbol: string }[] = [
  { chainId: CHAIN_ID_ARBITRUM, ...ARBITRUM_USDC },
  { chainId: CHAIN_ID_POLYGON, ...POLYGON_USDCE },
  { chainId: CHAIN_ID_POLYGON, ...POLYGON_PUSD },
];

/** Dollars for one token, by what the wallet itself knows. */
export const getOwnUsdRate = (
  messenger: TransactionPayControllerMessenger,
  address: Hex,
  chainId: Hex,
): string | undefined =>
  chainId === CHAIN_ID_HYPERCORE ||
  isStablecoin(messenger, chainId, address) ||
  findPayToken(messenger, address, chainId)
    ? '1'
    : getTokenFiatRate(messenger, address, chainId)?.usdRate;

export const findPayToken = (messenger: TransactionPayControllerMessenger, address: Hex, chainId: Hex) =>
  isSameHex(address, getKusdAddress(messenger, chainId))
    ? { chainId, address, decimals: USDC_DECIMALS, symbol: 'kUSD' }
    : PAY_TOKENS.find((token) => token.chainId === chainId && isSameHex(token.address, address));

/** As the wallet knows them. A provider that names others would show another price than it takes. */
export const getKnownDecimals = (
  messenger: TransactionPayControllerMessenger,
  address: Hex,
  chainId: Hex,
): number | undefined =>
  chainId === CHAIN_ID_HYPERCORE
    ? HYPERCORE_USDC_DECIMALS
    : (
        getTokenInfo(messenger, address, chainId) ??
        findPayToken(messenger, address, chainId) ??
        findChosenToken(messenger, address, chainId)
      )?.decimals;

/** A withdrawal can arrive as a token that nobody has held here. Then the list that it was chosen from knows it. */
const findChosenToken = (messenger: TransactionPayControllerMessenger, address: Hex, chainId: Hex) =>
  Object.values(messenger.call('TransactionPayController:getState').transactionData)
    .map(({ paymentToken }) => paymentToken)
    .find((token) => token?.chainId === chainId && isSameHex(token.address, address));

function readRequiredAssets({ chainId, requiredAssets }: TransactionMeta): RequiredAmount[] | undefined {
  const amounts = requiredAssets?.flatMap((asset): RequiredAmount[] => {
    const { address, amount, standard } = isObject(asset) ? asset : {};
    const raw = readAmount(amount);
    if (!isHex(address) || raw === undefined || standard !== 'erc20') return [];
    return [{ address, chainId, amountRaw: String(raw) }];
  });
  return amounts?.length ? amounts : undefined;
}

/** The tokens that the calls of the transaction send away. */
function readTransfers({ chainId, nestedTransactions, txParams }: TransactionMeta): RequiredAmount[] {
  const calls = nestedTransactions?.length ? nestedTransactions : [txParams];
  const sums = new Map<Hex, bigint>();
  for (const { to, data } of calls) {
    const transfer = parseStandardTokenTransactionData(data);
    if (!to || transfer?.name !== 'transfer') continue;
    const address = [...sums.keys()].find((known) => isSameHex(known, to)) ?? to;
    sums.set(address, (sums.get(address) ?? 0n) + (transfer.args._value as bigint));
  }
  return [...sums].map(([address, amount]) => ({ address, chainId, amountRaw: String(amount) }));
}
