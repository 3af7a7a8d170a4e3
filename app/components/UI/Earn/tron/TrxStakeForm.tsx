import { type CaipChainId, fromTokenMinimalUnit, toTokenMinimalUnit } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { askWalletMoxel, stakeTrx, type TronResource } from '~/core/Moxels';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import type { EarnToken } from '../earnTokens/types';
import { AmountForm } from '../input/AmountForm';
import { EARN_INPUT_VIEW_ACTIONS } from '../input/actions';
import { RewardsRows } from '../input/RewardsRows';
import { EarnInputSelectorsIDs } from '../input/testIds';
import { useEarnAmountInput } from '../input/useEarnAmountInput';
import { ResourceToggle } from './ResourceToggle';
import { FetchStatus, useTronStakeApy } from './useTronStakeApy';
import { useTrxReview } from './useTrxReview';

/** Covers the fees of a stake and of the vote that follows. */
const KEPT_FOR_FEES = 2_000_000n;

/** Form for staking TRX. */
export function TrxStakeForm({ token }: { token: EarnToken }) {
  const { chainId, decimals, symbol } = token;
  const account = useSelector(selectSelectedInternalAccountByScope)(chainId as CaipChainId);
  const { witness, fetchStatus, retry } = useTronStakeApy();
  const isFindingWitness = fetchStatus === FetchStatus.Fetching;
  const { value: held } = useAsyncResult(async () => {
    if (!account) return undefined;
    const assetId = `${chainId as CaipChainId}/slip44:195` as const;
    const { amount } = await askWalletMoxel(account, 'getSpendable', { accountId: account.id, assetId });
    return toTokenMinimalUnit(amount, decimals);
  }, [account?.id, token.balanceMinimalUnit]);
  const balance = held === undefined ? undefined : held > KEPT_FOR_FEES ? held - KEPT_FOR_FEES : 0n;
  const input = useEarnAmountInput({ ...token, balance });
  const [resource, setResource] = useState<TronResource>('bandwidth');
  const { review, isReviewing, fault } = useTrxReview();
  const units = input.amountTokenMinimalUnit;
  const amount = fromTokenMinimalUnit(units, decimals);
  return (
    <AmountForm
      testID={EarnInputSelectorsIDs.DEPOSIT_VIEW}
      title={strings('earn_amount.stake')}
      token={token}
      action={EARN_INPUT_VIEW_ACTIONS.DEPOSIT}
      input={input}
      balance={balance}
      held={held}
      error={findFault({ units, held, balance, symbol })}
      fault={fault}
      notices={[!witness && !isFindingWitness && strings('stake.tron.no_witness')]}
      isSubmitting={isReviewing || isFindingWitness}
      onQuickAmountPress={(value) => input.onQuickAmountPress({ value })}
      onCurrencySwitch={input.onCurrencySwitch}
      onReview={() => {
        if (!witness) retry();
        else if (account) void review(() => stakeTrx({ accountId: account.id, amount, resource, witness }));
      }}
    >
      <RewardsRows token={token} amount={amount} />
      <ResourceToggle value={resource} onChange={setResource} />
    </AmountForm>
  );
}

function findFault({
  units,
  held,
  balance,
  symbol,
}: {
  units: bigint;
  held?: bigint;
  balance?: bigint;
  symbol: string;
}): string | undefined {
  if (held !== undefined && units > held) return strings('earn_amount.too_much', { symbol });
  return balance !== undefined && units > balance ? strings('earn_amount.needs_fee') : undefined;
}
