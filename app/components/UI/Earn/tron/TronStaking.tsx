import { BannerAlert, BannerAlertSeverity, Button, ButtonRow, ListItem, useTailwind } from '@nembra/design-system';
import type { CaipChainId } from '@nembra/primitives';
import { useIsFocused } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { lacksTrxVotes, toClaimAnswer, voteTrx } from '~/core/Moxels';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectTronResourcesBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { selectTronClaimUnstakedTrxButtonEnabled } from '~/selectors/featureFlagController/earn';
import type { EarnToken } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { openEarnScreen } from '../openEarnScreen';
import { fixDisplayAmount } from '../staking/banners';
import { useStakePress } from '../staking/StakeButton';
import { TronStakingButtonsTestIds } from '../testIds';
import { TronErrorsBanner, TronUnstakedBanner, TronUnstakingBanner } from './banners';
import { createStakedTrxAsset } from './createStakedTrxAsset';
import { getApyErrorMessage } from './getApyErrorMessage';
import { useClaiming, useTronClaimRewards, useTronClaimUnstakedTrx } from './useTronClaimUnstakedTrx';
import { useTronStakeApy } from './useTronStakeApy';

/** The account's staked TRX, pending unstakes, and what can be claimed. */
export function TronStaking({ trx }: { trx: EarnToken }) {
  const tw = useTailwind();
  const mask = useMask();
  const chainId = trx.chainId as CaipChainId;
  const resources = useSelector(selectTronResourcesBySelectedAccountGroup);
  const { stakedTrxForBandwidth, stakedTrxForEnergy, totalStakedTrx } = resources;
  const { trxInLockPeriod, trxReadyForWithdrawal, trxStakingRewards } = resources;
  const mayClaim = useSelector(selectTronClaimUnstakedTrxButtonEnabled);
  const { earnToken } = useEarnToken({ ...trx, isStaked: true });
  const staked = totalStakedTrx > 0 ? earnToken : undefined;
  const unstaked = useTronClaimUnstakedTrx({ chainId });
  const rewards = useTronClaimRewards({ chainId });
  const { apr, fetchStatus } = useTronStakeApy({ isEnabled: !trx.experience.isClosed });
  const apyError = getApyErrorMessage({ hasValidApyDecimal: Number(apr) > 0, fetchStatus });
  const errors = [...(unstaked.errors ?? []), ...(rewards.errors ?? [])];
  const row = createStakedTrxAsset(trx, stakedTrxForEnergy?.balance, stakedTrxForBandwidth?.balance);
  const has = (amount: string | undefined): amount is string => Number(amount) > 0;

  return (
    <View style={tw('gap-3')}>
      {has(trxInLockPeriod?.balance) ? (
        <TronUnstakingBanner amount={mask(fixDisplayAmount(trxInLockPeriod.balance, 4))} />
      ) : null}
      {has(trxReadyForWithdrawal?.balance) ? (
        <TronUnstakedBanner
          amount={mask(fixDisplayAmount(trxReadyForWithdrawal.balance, 4))}
          isClaiming={unstaked.isSubmitting || unstaked.isPending}
          onClaim={mayClaim ? () => void unstaked.handleClaimUnstakedTrx() : undefined}
        />
      ) : null}
      {errors.length > 0 ? <TronErrorsBanner messages={errors} /> : null}
      {totalStakedTrx > 0 ? <VoteBanner chainId={chainId} totalStakedTrx={totalStakedTrx} /> : null}
      {apyError ? <BannerAlert severity={BannerAlertSeverity.Neutral} description={apyError} /> : null}
      {staked || has(trxStakingRewards?.balance) ? (
        <View>
          {staked ? (
            <ListItem
              title={strings('stake.tron.staked')}
              value={mask(`${row.balance} ${row.symbol}`)}
              subvalue={staked.balanceFiat && mask(staked.balanceFiat)}
              testID="staked-trx"
            />
          ) : null}
          {has(trxStakingRewards?.balance) ? (
            <ListItem
              isInteractive={false}
              title={strings('stake.tron.rewards')}
              description={mask(`${fixDisplayAmount(trxStakingRewards.balance, 4)} TRX`)}
              endAccessory={
                <Button
                  size="sm"
                  variant="secondary"
                  isLoading={rewards.isSubmitting || rewards.isPending}
                  onPress={() => void rewards.handleClaimRewards()}
                  testID="claim-trx-rewards-button"
                >
                  {strings('stake.claim')}
                </Button>
              }
            />
          ) : null}
          {staked ? <TronStakingButtons trx={trx} staked={staked} /> : null}
        </View>
      ) : null}
    </View>
  );
}

function TronStakingButtons({ trx, staked }: { trx: EarnToken; staked: EarnToken }) {
  const { press, isOpening } = useStakePress(trx);
  const isEligible = useSelector(pooledStakingSelectors.selectEligibility);
  return (
    <ButtonRow>
      <Button
        isFullWidth
        variant="secondary"
        onPress={() => void openEarnScreen(RouteNames.STAKING.UNSTAKE, staked)}
        testID={TronStakingButtonsTestIds.UNSTAKE_BUTTON}
      >
        {strings('stake.unstake')}
      </Button>
      {isEligible && !trx.experience.isClosed ? (
        <Button
          isFullWidth
          variant="secondary"
          isLoading={isOpening}
          onPress={press}
          testID={TronStakingButtonsTestIds.STAKE_MORE_BUTTON}
        >
          {strings('stake.stake_more')}
        </Button>
      ) : null}
    </ButtonRow>
  );
}

/**
 * Offers to vote with a stake that has not voted, which earns nothing: the user declined the vote, or the app was
 * closed before it.
 */
function VoteBanner({ chainId, totalStakedTrx }: { chainId: CaipChainId; totalStakedTrx: number }) {
  const accountId = useSelector(selectSelectedInternalAccountByScope)(chainId)?.id;
  const { witness } = useTronStakeApy();
  const { run, isSubmitting, errors } = useClaiming('The staked TRX could not vote', accountId);
  // Do not check while the amount screen is open: the stake is mined before its vote.
  const isFocused = useIsFocused();
  const { value: lacksVotes } = useAsyncResult(
    async () => isFocused && accountId !== undefined && (await lacksTrxVotes(accountId)),
    [accountId, totalStakedTrx, isSubmitting, isFocused],
  );
  if (!lacksVotes || !accountId || !witness) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Warning}
      description={[strings('stake.tron.not_voted'), ...(errors ?? [])].join(' ')}
      actionButtonLabel={strings('stake.tron.vote')}
      actionButtonProps={{ isLoading: isSubmitting }}
      actionButtonOnPress={() => void run(async () => toClaimAnswer(await voteTrx({ accountId, witness })))}
      testID="tron-vote-banner"
    />
  );
}
