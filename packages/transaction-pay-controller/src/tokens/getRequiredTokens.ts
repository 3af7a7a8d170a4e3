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

/** The tokens that a transaction needs or delivers. Those without known decimals or price are left out. */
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

/** The rate of a dollar token, which may have no price of its own when the wallet does not hold it. */
export function getStableRate(
  messenger: TransactionPayControllerMessenger,
  address: Hex,
  chainId: Hex,
): TokenFiatRate | undefined {
  if (!isStablecoin(messenger, chainId, address) && !findPayToken(messenger, address, chainId)) return undefined;
  // The price of any coin gives the dollar's rate in the user's currency. kUSD may be on a chain whose coin never gets
  // a price, so the mainnet coin is used there. Other chains wait for their own coin's price, which also shows that the
  // coin can be bought.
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

/** The dollar value of one token, from the wallet's own data. */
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

/** The decimals that the wallet knows. A provider that reports others would show a wrong price. */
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

/** A withdrawal can arrive as a token that the wallet has never held; then the user's choice includes its details. */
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

/** The tokens that the transaction's calls transfer. */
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
