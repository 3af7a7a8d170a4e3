import { KeyringTransactionType } from '@nembra/keyring-records';
import type { CaipChainId } from '@nembra/primitives';
import { toErrorMessage } from '@nembra/primitives';
import { useCallback, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { claimTrxRewards, claimUnstakedTrx, type TrxClaimAnswer } from '~/core/Moxels';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { AppLogger } from '~/util/logger';
import { useIsTrxPending } from '../input/useIsWithdrawing';

/** Claims unstaked TRX. The user confirms it. */
export function useTronClaimUnstakedTrx({ chainId }: { chainId: CaipChainId }) {
  const account = useSelector(selectSelectedInternalAccountByScope)(chainId);
  const { run, ...state } = useClaiming('[Tron Claim] Failed to claim unstaked TRX', account?.id);
  const isPending = useIsTrxPending(KeyringTransactionType.StakeClaim, { chainId, accountId: account?.id });
  const handleClaimUnstakedTrx = useCallback(async () => {
    if (!account?.id || !chainId) return;
    const order = { fromAccountId: account.id, assetId: `${chainId}/slip44:195` } as const;
    await run(() => claimUnstakedTrx(account, order));
  }, [account, chainId, run]);
  return { handleClaimUnstakedTrx, isPending, ...state };
}

/** Claims the voting rewards. The user confirms it. */
export function useTronClaimRewards({ chainId }: { chainId: CaipChainId }) {
  const account = useSelector(selectSelectedInternalAccountByScope)(chainId);
  const { run, ...state } = useClaiming('[Tron Claim] Failed to claim rewards', account?.id);
  // Payments from others are confirmed when the wallet first sees them.
  const isPending = useIsTrxPending(KeyringTransactionType.Receive, { chainId, accountId: account?.id });
  const handleClaimRewards = useCallback(async () => {
    if (account?.id) await run(() => claimTrxRewards(account.id));
  }, [account, run]);
  return { handleClaimRewards, isPending, ...state };
}

/** Runs a claim that the Moxel confirms with the user, one at a time. */
export function useClaiming(context: string, accountId: string | undefined) {
  const [isSubmitting, setIsSubmitting] = useState(false);
  const [errors, setErrors] = useState<string[]>();
  const isRunning = useRef(false);
  const run = useCallback(
    async (claim: () => Promise<TrxClaimAnswer | undefined>) => {
      // A second press can come before the button is disabled.
      if (isRunning.current) return;
      isRunning.current = true;
      setIsSubmitting(true);
      setErrors(undefined);
      try {
        const answer = await claim();
        if (!answer?.valid) setErrors(answer?.errors ?? []);
        // Another phone may have claimed it, and then the shown balances are old.
        if (accountId && answer?.errors?.length) refreshBalance(accountId);
      } catch (error) {
        AppLogger.error(error, context);
        setErrors([toErrorMessage(error)]);
      } finally {
        isRunning.current = false;
        setIsSubmitting(false);
      }
    },
    [context, accountId],
  );
  return { run, isSubmitting, errors };
}

function refreshBalance(accountId: string): void {
  EngineHolder.context.MultichainBalancesController.updateBalance(accountId).catch((error) =>
    AppLogger.error(error, 'The staked TRX could not be read'),
  );
}
