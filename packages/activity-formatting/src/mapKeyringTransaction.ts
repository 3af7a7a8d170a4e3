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

/** What a Moxel tells of a transaction, as an entry of the activity of the account with this address. */
export function mapKeyringTransaction(
  { id, chain, type, status, timestamp, from, to, fees }: KeyringTransaction,
  { address, toldAt }: { address: string; toldAt: number },
): ActivityItem {
  const activation = chain.startsWith('stellar:') ? STELLAR_KINDS[type] : undefined;
  const kind = activation ?? KINDS[type] ?? 'contractInteraction';
  const isOwn = (side: Side) => side.address === address;
  // Of one that goes to several, the account's own part counts; what comes back to the sender is no payment.
  const given = select(from, isOwn);
  const got = select(to, (side) => isOwn(side) !== (kind === 'send'));
  const tokens = activation
    ? { token: withoutAmount(sumUp(got, 'in')) }
    : kind === 'swap'
      ? { sourceToken: sumUp(given, 'out'), destinationToken: sumUp(got, 'in') }
      : {
          token:
            kind === 'receive' || kind === 'unstake' ? sumUp(got, 'in') : (sumUp(got, 'out') ?? sumUp(given, 'out')),
        };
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

function select(sides: Side[], isMeant: (side: Side) => boolean): Side[] {
  const meant = sides.filter(isMeant);
  return meant.length > 0 ? meant : sides.slice(0, 1);
}

/** All that moves of the first one's asset: a transaction can pay several people, or one of them several times. */
function sumUp([first, ...others]: Side[], direction: ActivityDirection): ActivityTokenAmount | undefined {
  if (!first?.asset) return undefined;
  const { type } = first.asset;
  const total = toSmallestUnits(first.asset);
  const parts = others.flatMap(({ asset }) => (asset?.type === type ? BigInt(toSmallestUnits(asset).amount) : []));
  const amount = parts.reduce((sum, part) => sum + part, BigInt(total.amount));
  return { direction, ...total, amount: `${amount}` };
}

// Nothing has moved.
const withoutAmount = (token: ActivityTokenAmount | undefined) => token && { ...token, amount: undefined };

/** All with the same decimals, so that an amount and its fee can be added. */
const DECIMALS = 18;

/** An amount in whole units as an entry of the activity has it. */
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
