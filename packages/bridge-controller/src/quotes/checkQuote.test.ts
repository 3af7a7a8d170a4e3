/*
 * Tries the batch check and the relayer fee check on made-up quotes, expecting either no error or
 * an error that names the place of the mismatch. The constants and small builders below make up
 * one acceptable sale: an approval, the quoted trade and a fee transfer, encoded with viem as real
 * calldata. The first table changes this sale, its fee or its prices and runs it through
 * `checkBatchSellTransactions`. The second table puts a relayer fee into the trade's `value` and
 * runs it through `checkRelayerFee`, with and without a price for the coin.
 */
import { type Address, encodeFunctionData, erc20Abi, parseAbi, parseEther, toHex, zeroAddress } from 'viem';
import { expect, it } from 'vitest';
import type { BatchSellTradesResponse } from '../schemas';
import { checkBatchSellTransactions, checkRelayerFee } from './checkQuote';
import type { QuoteResponse } from './types';

/**
 * The digit must be hexadecimal, since forty of them form a 20-byte address.
 */
const address = (digit: string): Address => `0x${digit.repeat(40)}`;
const [account, router, sold, bought, relay] = ['a', 'b', 'c', 'd', 'e'].map(address) as [Address, ...Address[]];
const asset = (token = bought!, decimals = 6) => ({
  ...{ address: token, assetId: `eip155:1/erc20:${token}`, chainId: 1, symbol: 'T', name: 'Token', decimals },
});
const call = { from: account, chainId: 1, value: '0x0', maxFeePerGas: '0x1', maxPriorityFeePerGas: '0x1' };
const trade = { ...call, to: router, data: '0x1234', type: 'trade' };
const approve = (amount: bigint) => {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [router!, amount] });
  return { ...call, to: sold, data, type: 'approval' };
};
const transfer = (token = bought, amount = 50n) => {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [relay!, amount] });
  return { ...call, to: token, data, type: 'transfer' };
};
/**
 * Only `data` is replaced; `to` and `type` still come from `approve`. The amount of 100 equals
 * what is sold, so the refusal can't be due to a too high allowance.
 */
const approveAndCall = {
  ...approve(1n),
  data: encodeFunctionData({
    abi: parseAbi(['function approveAndCall(address,uint256,bytes)']),
    args: [router!, 100n, '0x99'],
  }),
};
/**
 * With empty `feeData` the sent amount is exactly 100, the highest sum that approvals may reach.
 * The proceeds count as the guaranteed 900, not the promised 1000.
 */
const quote = {
  ...{ srcChainId: 1, destChainId: 1, srcAsset: asset(sold), destAsset: asset(), feeData: {} },
  ...{ srcTokenAmount: '100', destTokenAmount: '1000', minDestTokenAmount: '900' },
};
/**
 * Must equal the default amount of `transfer`. 50 is less than a quarter of 900, so the fee passes
 * whatever the token's price is.
 */
const fee = { asset: asset(), amount: '50' };
const honest = [approve(100n), trade, transfer()];

// A fee of 450 is more than a quarter of the 900 proceeds, so its value decides. With 6 decimals
// and a price of 1000000 it is worth 450 dollars, above the limit of 100; at a price of 1 it is
// far below a cent and passes.
it.each([
  { name: 'pays the relay from what is bought', transactions: honest, fee },
  {
    name: 'takes the fee in a token that is not traded',
    transactions: honest,
    fee: { ...fee, asset: asset(relay) },
    path: 'fee.asset',
  },
  {
    name: 'shows the fee with false decimals',
    transactions: honest,
    fee: { ...fee, asset: asset(bought, 18) },
    path: 'fee.asset.decimals',
  },
  { name: 'takes all that is bought', transactions: honest, fee: { ...fee, amount: '900' }, path: 'fee.amount' },
  {
    name: 'takes half of a dear sale',
    transactions: [approve(100n), trade, transfer(bought, 450n)],
    fee: { ...fee, amount: '450' },
    price: '1000000',
    path: 'fee.amount',
  },
  {
    name: 'takes half of a few cents',
    transactions: [approve(100n), trade, transfer(bought, 450n)],
    fee: { ...fee, amount: '450' },
  },
  { name: 'takes a fee and calls it sponsored', transactions: honest, fee, gasSponsored: true, path: 'fee' },
  { name: 'takes the fee twice', transactions: [...honest, transfer()], fee, path: 'transfer' },
  { name: 'leaves an allowance behind', transactions: [...honest, approve(100n)], fee, path: 'approval' },
  { name: 'runs code with the approval', transactions: [approveAndCall, trade], path: 'approval' },
])('a batch that $name is refused for: $path', ({ transactions, fee, gasSponsored, path, price = '1' }) => {
  const terms = { accountAddress: account, isAllowedContract: (_: string, to: string) => to.toLowerCase() === router };
  const check = () =>
    checkBatchSellTransactions(
      { transactions, fee, gasSponsored } as unknown as BatchSellTradesResponse,
      [{ quote, trade } as unknown as QuoteResponse],
      terms,
      { assetExchangeRates: { [asset().assetId]: { exchangeRate: price, usdExchangeRate: price } } },
    );
  // Rows without a `path` are batches that must be accepted.
  if (path) expect(check).toThrow(`transactions.${path}`);
  else expect(check).not.toThrow();
});

// 0.01 coins at 2500 dollars are exactly 25 dollars, which is still accepted. Without a price the
// limit is 0.005 coins or the number of coins sent, whichever is higher: 3 pass beside 10, but not
// beside 2.
it.each([
  { coins: '0.01', coinUsd: 2500, isFair: true },
  { coins: '3', coinUsd: 2500, isFair: false },
  { coins: '0.001', coinUsd: null, isFair: true },
  { coins: '3', coinUsd: null, isFair: false },
  { coins: '3', coinUsd: null, sentCoins: '10', isFair: true },
  { coins: '3', coinUsd: null, sentCoins: '2', isFair: false },
])('$coins coins at $coinUsd are a fair fee for $sentCoins sent coins, or a token without a price: $isFair', (fees) => {
  const { coins, coinUsd, isFair, sentCoins = '0' } = fees;
  const sent = parseEther(sentCoins);
  const coin = { ...asset(zeroAddress, 18), assetId: 'eip155:1/slip44:60' };
  // If no coins are sent this is `false`, and spreading it leaves the token as the source.
  const ofCoins = sent > 0n && { srcAsset: coin, srcTokenAmount: String(sent) };
  // `value` holds both parts: with a fee of 3 and 10 sent coins it is 13, from which the sent
  // amount has to be subtracted again.
  const response = {
    quote: { ...quote, ...ofCoins },
    trade: { ...trade, value: toHex(parseEther(coins) + sent) },
  } as unknown as QuoteResponse;
  // Only the coin gets a rate, so the sold token has no price and can't justify a higher fee.
  const rates = { currencyRates: { ETH: { conversionRate: coinUsd, usdConversionRate: coinUsd } } };
  const check = () => checkRelayerFee(response, rates);
  if (isFair) expect(check).not.toThrow();
  else expect(check).toThrow('trade.value');
});
