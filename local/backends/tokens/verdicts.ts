/*
 * Looks up a fixed security verdict for an asset id and reshapes it for the API. A native coin
 * gets one shared verdict, while a token is resolved to its symbol first and then looked up in the
 * table by that symbol. A token that is not in the table gets undefined, not a neutral verdict.
 */
import type { TokenSecurityData } from '@nembra/api-platform-client';
import { findSymbol } from '../../chain/findSymbol';

type Verdict = Partial<TokenSecurityData> & { resultType: string; found?: string[] };

/**
 * The keys must equal what findSymbol returns, as the lookup is exact. Partial makes the compiler
 * treat a missing symbol as possible.
 */
const VERDICTS: Partial<Record<string, Verdict>> = {
  LUSD: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'HIGH_REPUTATION_TOKEN', 'NO_TRANSFER_FEE'] },
  LCOIN: {
    resultType: 'Benign',
    found: ['VERIFIED_CONTRACT'],
    fees: { buy: 0, sell: 0, transfer: 0 },
    totalSupply: 1.2e25,
    holdersCount: 41_250,
    links: { website: 'https://coin.example/about', social: 'https://social.example/localcoin' },
  },
  USDC: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'HIGH_REPUTATION_TOKEN', 'LISTED_ON_EXCHANGES'] },
  USDT: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'HIGH_REPUTATION_TOKEN', 'LISTED_ON_EXCHANGES'] },
  LPUDDLE: { resultType: 'Benign', found: ['VERIFIED_CONTRACT'] },
  LSTOCK: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'LISTED_ON_EXCHANGES'] },
  HLDN: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'LISTED_ON_EXCHANGES'] },
  NRVK: { resultType: 'Verified', found: ['VERIFIED_CONTRACT', 'LISTED_ON_EXCHANGES'] },
  LRISKY: {
    resultType: 'Warning',
    found: ['HIGH_SELL_FEE', 'MINTABLE', 'CONCENTRATED_SUPPLY', 'UNLOCKED_LIQUIDITY'],
    fees: { buy: 0.01, sell: 0.125, transfer: 0 },
    totalSupply: 1e24,
    holdersCount: 38,
  },
  LSPAM: { resultType: 'Spam', found: ['AIRDROP_PATTERN', 'SPAM_TEXT'] },
  LTRAP: {
    resultType: 'Malicious',
    found: ['HONEYPOT', 'IMPERSONATOR', 'TRANSFERS_BLOCKED', 'KNOWN_MALICIOUS'],
    fees: { buy: 0.02, sell: 1, transfer: 1 },
    links: { website: 'https://free-trap.example' },
  },
};
/**
 * Native coins have no contract, so this has no contract feature and is kept apart from the table
 * of symbols.
 */
const COIN: Verdict = { resultType: 'Verified', found: ['HIGH_REPUTATION_TOKEN', 'LISTED_ON_EXCHANGES'] };

/** The security verdict on a token. Tokens that were deployed later have none. */
export function findVerdict(assetId: string) {
  // In CAIP-19 asset ids, slip44 is the namespace of native coins. These skip the symbol lookup.
  const verdict = assetId.includes('/slip44:') ? COIN : VERDICTS[findSymbol(assetId) ?? ''];
  if (!verdict) return undefined;
  // The short list of names becomes objects: ['MINTABLE'] turns into [{ featureId: 'MINTABLE' }].
  // The other facts pass through unchanged, and a verdict without findings gets an empty list.
  const { found = [], ...facts } = verdict;
  return { ...facts, features: found.map((featureId) => ({ featureId })) };
}
