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
  const given = from.find(isOwn) ?? from[0];
  const got = kind === 'send' ? (to.find((side) => !isOwn(side)) ?? to[0]) : (to.find(isOwn) ?? to[0]);
  const tokens = activation
    ? { token: withoutAmount(toAmount(got, 'in')) }
    : kind === 'swap'
      ? { sourceToken: toAmount(given, 'out'), destinationToken: toAmount(got, 'in') }
      : {
          token:
            kind === 'receive' || kind === 'unstake'
              ? toAmount(got, 'in')
              : (toAmount(got, 'out') ?? toAmount(given, 'out')),
        };
  return {
    type: kind,
    chainId: chain,
    status: STATUSES[status],
    timestamp: timestamp ? timestamp * 1000 : toldAt,
    hash: id,
    data: {
      from: given?.address,
      to: got?.address,
      ...tokens,
      fees: fees.map(({ asset }) => ({ type: 'base', ...toSmallestUnits(asset) })),
    },
  };
}

function toAmount(side: Side | undefined, direction: ActivityDirection): ActivityTokenAmount | undefined {
  return side?.asset ? { direction, ...toSmallestUnits(side.asset) } : undefined;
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
