import type { Address, Hex } from 'viem';
import { encodePacked, hexToBigInt, keccak256 } from 'viem/utils';
import { accountOf, localAddress } from './keys';
import { payTokens } from './payPlaces';

/** Contracts of the predictions venue, at their real addresses on the chain with id 137. */
export const polymarketContracts = {
  usdce: payTokens[137]![0]!.address,
  pusd: payTokens[137]![1]!.address,
  /** Converts USDC.e into pUSD. */
  onRamp: '0x93070a847efEf7F70739046A929D47a521F5B8ee',
  /** Converts pUSD into USDC.e. */
  offRamp: '0x2957922Eb93258b93368531d39fAcCA3B4dC5854',
  outcomeTokens: '0x4D97DCd97eC945f40cF65F87097ACe5EA0476045',
  /** For events with several markets, of which one wins. */
  negRiskAdapter: '0xd91E80cF2E7be2e162c6513ceD06f1dD0dA35296',
  exchange: '0xE111180000d2663C0091e4f400237545B87B996B',
  negRiskExchange: '0xe2222d279d744050d28e00520010520000310F59',
  permit2: '0x000000000022D473030F116dDEE9F6B43aC78BA3',
  safeFactory: '0xaacFeEa03eb1561C4e67d661e40682Bd20E3541b',
  safeMasterCopy: '0xE51abdf814f8854941b9Fe8e3A4F65CAB4e7A4a8',
  multiSend: '0xA238CBeb142c10Ef7Ad8442C6D1f9E89e07e7761',
  depositWalletFactory: '0x00000000000Fb5C9ADea0298D729A0CB3823Cc07',
  depositWalletImplementation: '0x58CA52ebe0DadfdF531Cde7062e76746de4Db1eB',
  depositWalletBeacon: localAddress('beacon of deposit wallets'),
} as const satisfies Record<string, Address>;

export const POLYGON = 137;

/** The account that settles orders and resolves markets. */
export const POLYMARKET_KEEPER = 'polymarket';
/** The account that collects the wallet's fees, and their recipient. */
export const predictFees = {
  executor: accountOf('polymarket-fees').address,
  collector: localAddress('collector of prediction fees'),
} as const;

/** The token id of an outcome. Its tokens pay out if the outcome wins. */
export function outcomeTokenId(market: { conditionId: Hex; isNegRisk: boolean }, index: 0 | 1): string {
  const { usdce, negRiskAdapter } = polymarketContracts;
  const collateral = market.isNegRisk ? negRiskAdapter : usdce;
  const packed = encodePacked(['address', 'bytes32', 'uint256'], [collateral, market.conditionId, BigInt(index + 1)]);
  return hexToBigInt(keccak256(packed)).toString();
}
