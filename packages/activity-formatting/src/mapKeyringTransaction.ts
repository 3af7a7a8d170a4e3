import { type KeyringTransaction, KeyringTransactionType, TransactionStatus } from '@nembra/keyring-records';
import type { ActivityDirection, ActivityItem, ActivityKind, ActivityStatus, ActivityTokenAmount } from './types';

const KINDS: Partial<Record<KeyringTransaction['type'], ActivityKind>> = {
  [KeyringTransactionType.Send]: 'send',
  [KeyringTransactionType.Receive]: 'receive',
  [KeyringTransactionType.Swap]: 'swap',
  [KeyringTransactionType.BridgeSend]: 'send',
  [KeyringTransactionType.BridgeReceive]: 'receive',
  [KeyringTransactionType.StakeDeposit]: 'stake',
  [KeyringTransactionType.StakeWithdraw]: 'unstake',
  [KeyringTransactionType.StakeClaim]: 'stakingClaim',
  [KeyringTransactionType.StakeVote]: 'stakingVote',
};

const STELLAR_KINDS: typeof KINDS = {
  [KeyringTransactionType.TokenApprove]: 'assetActivation',
  [KeyringTransactionType.TokenDisapprove]: 'assetDeactivation',
};

const STATUSES: Record<KeyringTransaction['status'], ActivityStatus> = {
  [TransactionStatus.Submitted]: 'pending',
  [TransactionStatus.Unconfirmed]: 'pending',
  [TransactionStatus.Confirmed]: 'success',
  [TransactionStatus.Failed]: 'failed',
};

type Side = KeyringTransaction['from'][number];

/** Converts a Moxel's transaction into an item, as the account with this address sees it. */
export function mapKeyringTransaction(
  { id, chain, type, status, timestamp, from, to, fees }: KeyringTransaction,
  { address, toldAt }: { address: string; toldAt: number },
): ActivityItem {
  const activation = chain.startsWith('stellar:') ? STELLAR_KINDS[type] : undefined;
  const kind = activation ?? KINDS[type] ?? 'contractInteraction';
  const isOwn = (side: Side) => side.address === address;
  // With several recipients, only the account's own part counts. Change that returns to the sender is left out.
  const given = select(from, isOwn);
  const got = select(to, (side) => isOwn(side) !== (kind === 'send'));
  const tokens = activation
    ? { token: withoutAmount(sumUp(got, 'in')) }
    : kind === 'swap'
      ? { sourceToken: sumUp(given, 'out'), destinationToken: sumUp(got, 'in') }
      : { token: readToken(kind, given, got) };
  return {
    type: kind,
    chainId: chain,
    status: STATUSES[status],
    timestamp: timestamp ? timestamp * 1000 : toldAt,
    hash: id,
    data: {
      from: given[0]?.address,
      to: got[0]?.address,
      ...tokens,
      fees: fees.map(({ asset }) => ({ type: 'base', ...toSmallestUnits(asset) })),
    },
  };
}

function readToken(kind: ActivityKind, given: Side[], got: Side[]): ActivityTokenAmount | undefined {
  if (kind === 'receive' || kind === 'stakingClaim') return sumUp(got, 'in');
  if (kind !== 'unstake') return sumUp(got, 'out') ?? sumUp(given, 'out');
  const unstaked = sumUp(got, 'in');
  return unstaked && { ...unstaked, isAwaited: true };
}

function select(sides: Side[], isMeant: (side: Side) => boolean): Side[] {
  const meant = sides.filter(isMeant);
  return meant.length > 0 ? meant : sides.slice(0, 1);
}

/** Adds up all transfers of the first one's asset, because a transaction can contain several payments. */
function sumUp([first, ...others]: Side[], direction: ActivityDirection): ActivityTokenAmount | undefined {
  if (!first?.asset) return undefined;
  const { type } = first.asset;
  const total = toSmallestUnits(first.asset);
  const parts = others.flatMap(({ asset }) => (asset?.type === type ? BigInt(toSmallestUnits(asset).amount) : []));
  const amount = parts.reduce((sum, part) => sum + part, BigInt(total.amount));
  return { direction, ...total, amount: `${amount}` };
}

// For transactions that moved nothing.
const withoutAmount = (token: ActivityTokenAmount | undefined) => token && { ...token, amount: undefined };

/** The same decimals for all amounts, so that an amount and its fee can be added. */
const DECIMALS = 18;

/** Converts an amount in whole units into the format of an item. */
export function toSmallestUnits({ amount, unit, type }: { amount: string; unit: string; type?: string }) {
  const [whole = '0', fraction = ''] = amount.split('.');
  const digits = fraction.slice(0, DECIMALS).padEnd(DECIMALS, '0');
  return {
    amount: BigInt(whole + digits).toString(),
    decimals: DECIMALS,
    symbol: unit,
    ...(type && { assetId: type }),
  };
}
