import { expect, it } from 'vitest';
import type { VornPublicConfig } from '../config/types';
import { parseVornEarningsLedgerPage, parseVornEarningsSummary } from './earnings';
import { parseVornPrivatePointsAccount, parseVornPrivatePointsLedger } from './privatePoints';
import { parseVornStakingPools, parseVornStakingRecordsPage } from './staking';
import { parseVornTeam, requireDirectReferralWallets } from './team';

const addressOf = (digit: string) => `0x${digit.repeat(40)}` as const;
const hash = `0x${'e'.repeat(64)}`;
const [wallet, vornToken, stakingAddress] = [addressOf('a'), addressOf('b'), addressOf('c')];
const at = '2026-12-01T00:00:00Z';
const config = {
  chainId: 10,
  vornToken,
  vornDecimals: 18,
  stakingAddress,
  accountingMode: 'PRIVATE_POINTS',
  pointsEpoch: 'one',
  pointDecimals: 18,
} as unknown as VornPublicConfig;

type Read = { read: (answer: object) => unknown; answer: object };

const asset = { assetId: 'VORN', address: vornToken, symbol: 'vorn', decimals: 18 };
const pool = {
  poolId: '1',
  name: 'Pool',
  chainId: 10,
  contractAddress: stakingAddress.toUpperCase().replace('X', 'x'),
  stakingAsset: asset,
  rewardAsset: asset,
  rewardModel: 'LINEAR_SHARED_EMISSION',
  autoCompounding: true,
  automationMode: 'OPT_IN_KEEPER',
  status: 'ACTIVE',
  riskDisclosure: 'Risk',
};
const pools: Read = {
  read: (change) => parseVornStakingPools({ items: [{ ...pool, ...change }] }, config),
  answer: {},
};

const record = {
  recordId: '1',
  poolId: '1',
  status: 'EXITED',
  openedAt: at,
  closedAt: at,
  closingTxHash: hash,
  openingTxHash: hash,
  totalDepositedRaw: '1',
  totalWithdrawnRaw: '1',
  rewardClaimedRaw: '0',
  currentStakedRaw: '0',
  pendingRewardRaw: '0',
};
const records: Read = {
  read: parseVornStakingRecordsPage,
  answer: { items: [record], hasMore: false, nextCursor: null },
};

const summary: Read = {
  read: (answer) => parseVornEarningsSummary(answer, config, wallet),
  answer: {
    wallet,
    totalsByAsset: [],
    categories: [],
    valuation: null,
    snapshot: { chainId: 10, blockNumber: 1, asOf: at },
  },
};
const ledger: Read = {
  read: (answer) => parseVornEarningsLedgerPage(answer, config),
  answer: { items: [], hasMore: false, nextCursor: null, ledgerRefreshing: 'yes' },
};

const scope = { accountingMode: 'PRIVATE_POINTS', pointsEpoch: 'one', pointDecimals: 18, chainId: 10 };
const account = {
  epoch: 'one',
  wallet,
  balanceUWad: '5',
  heldUWad: '2',
  availableUWad: '3',
  lifetimeIssuedUWad: '5',
  capLimitUWad: '9',
  lastSettledDay: 20_000,
  status: 'ACTIVE',
};
const points: Read = {
  read: ({ change }: { change?: object }) =>
    parseVornPrivatePointsAccount({ ...scope, account: { ...account, ...change } }, config, wallet),
  answer: {},
};
const pointsLedger: Read = {
  read: (answer) => parseVornPrivatePointsLedger(answer, config, wallet),
  answer: { ...scope, wallet, items: [], hasMore: false, nextCursor: 'later' },
};

const referral = { wallet, principalUsdtRaw: 1000, effective: true };
const referrals: Read = {
  read: (change) => requireDirectReferralWallets([{ ...referral, ...change }], 'team'),
  answer: {},
};

it.each<[string, Read, object, string]>([
  ['pools', pools, { autoCompoundServiceStatus: 'RESTING' }, 'staking pool 0 auto-compound service status'],
  ['pools', pools, { contractAddress: wallet }, 'staking pool 0 contractAddress'],
  ['pools', pools, { stakingAsset: { ...asset, symbol: 'VORM' } }, 'stakingAsset identity'],
  ['records', records, { nextCursor: 'more' }, 'Inconsistent VORN staking records cursor'],
  ['records', records, { items: [{ ...record, closingTxHash: null }] }, 'staking record 0 lifecycle'],
  ['records', records, { items: [{ ...record, status: 'ACTIVE' }] }, 'staking record 0 lifecycle'],
  ['summary', summary, { valuation: undefined, wallet: vornToken }, 'earnings summary wallet'],
  ['summary', summary, { valuation: { rateDenominator: '0' } }, 'earnings valuation denominator'],
  ['summary', summary, { snapshot: { chainId: 1 } }, 'earnings snapshot chain'],
  ['ledger', ledger, { hasMore: true }, 'Inconsistent VORN earnings ledger cursor'],
  ['points', points, { change: { heldUWad: '3' } }, 'reconciliation'],
  ['points', points, { change: { wallet: vornToken } }, 'wallet does not match'],
  ['ledger of points', pointsLedger, { hasMore: true, nextCursor: null }, 'private points ledger cursor'],
  ['ledger of points', pointsLedger, { pointsEpoch: 'two' }, 'Private points scope changed'],
  ['referrals', referrals, { effective: undefined }, 'team[0].effective'],
  ['referrals', referrals, { principalUsdtRaw: 12.5 }, 'team[0].principalUsdtRaw'],
])('parses %s, and refuses it when one field is wrong', (_name, { read, answer }, change, message) => {
  expect(() => read(answer)).not.toThrow();
  expect(() => read({ ...answer, ...change })).toThrow(message);
});

it('reads an empty level or cursor as none', () => {
  const team = { wallet, communityUsdtRaw: '0', directUsdtRaw: '0', usdtDecimals: 6, directReferrals: [] };
  expect(parseVornTeam({ ...team, teamLevel: '' }, wallet)).toEqual(team);
  expect(ledger.read({ ...ledger.answer, nextCursor: '' })).toMatchObject({ nextCursor: null, hasMore: false });
});
