import { isTimeMs } from '@nembra/primitives';
import type { VornStakingRecord } from '@nembra/vorn-protocol';
import type { VornStakingState } from '~/core/VornEarning';
import { strings } from '~/locales/i18n';

/** Label of a programme's status. */
export function getProgramStatusLabel(status: string | undefined, paused?: boolean): string {
  if (paused || status === 'PAUSED') return strings('ecosystem.program_paused');
  if (status === 'ACTIVE') return strings('ecosystem.program_active');
  if (status === 'ENDED') return strings('ecosystem.program_ended');
  return strings(status === 'INACTIVE' ? 'ecosystem.program_inactive' : 'ecosystem.data_unavailable');
}

type NoticeState = Pick<VornStakingState, 'automationError' | 'pendingTransaction' | 'automationCompleted'>;

/** Result or progress of the last staking action; empty when there is nothing to report. */
export function getStakingNotice({ automationError, pendingTransaction, automationCompleted }: NoticeState): string {
  if (automationError) return strings('ecosystem.auto_compound_action_failed');
  switch (pendingTransaction?.stage) {
    case 'auto-compound':
      return strings('ecosystem.auto_compound_transaction_pending');
    case 'compound':
      return strings('ecosystem.compound_transaction_pending');
    case 'withdraw':
    case 'claim-reward':
    case 'exit':
      return strings('ecosystem.staking_withdrawal_pending');
    default:
  }
  switch (automationCompleted) {
    case 'enable':
      return strings('ecosystem.auto_compound_enabled_success');
    case 'disable':
      return strings('ecosystem.auto_compound_disabled_success');
    case 'compound':
      return strings('ecosystem.compound_success');
    case 'withdraw':
    case 'exit':
      return strings('ecosystem.staking_withdrawal_success');
    case 'claim-reward':
      return strings('ecosystem.staking_claim_success');
    default:
      return '';
  }
}

/**
 * When the reward was last added to the stake, and when it will be next. Another app may have set an interval too long
 * for a date.
 */
export function getCompoundTimes({ isAutomatic, compoundedAt, interval }: NonNullable<VornStakingState['stake']>) {
  const [lastMs, nextMs] = [compoundedAt * 1000, (compoundedAt + interval) * 1000];
  return isAutomatic && interval > 0 && isTimeMs(nextMs) ? { lastMs, nextMs } : undefined;
}

type Live = { stakedRaw?: bigint | string; rewardRaw?: bigint | string };

/**
 * The amounts of a record. The live figures are those of the wallet's current stake, so they apply only to the open
 * record.
 */
export function getRecordFigures(record: VornStakingRecord, live: Live | undefined) {
  if (record.status !== 'ACTIVE') {
    const { totalWithdrawnRaw: amountRaw, rewardClaimedRaw: rewardRaw } = record;
    return {
      label: 'ecosystem.redeemed_amount',
      rewardLabel: 'ecosystem.claimed_reward',
      amountRaw,
      rewardRaw,
    } as const;
  }
  return {
    label: 'ecosystem.staked_amount',
    rewardLabel: 'ecosystem.pending_reward',
    amountRaw: live?.stakedRaw ?? record.currentStakedRaw,
    rewardRaw: live?.rewardRaw ?? record.pendingRewardRaw,
  } as const;
}
