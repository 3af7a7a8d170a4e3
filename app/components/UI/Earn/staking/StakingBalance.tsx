import { undoVaultRounding } from '@nembra/asset-views';
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonRow,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { ExitRequest } from '@nembra/earn-controller';
import { formatChainIdToCaip, fromTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { selectTransactions } from '~/selectors/transactionController';
import { formatPercent } from '~/util/earn';
import { getDecimalChainId } from '~/util/networks';
import { MINIMUM_BALANCE_FOR_EARN_CTA } from '../constants';
import { EarnTokenRow } from '../EarnTokenRow';
import type { EarnToken } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { openLearnMore } from '../learnMore/openLearnMore';
import { openEarnScreen } from '../openEarnScreen';
import { EarnSelectorsIDs } from '../testIds';
import { ClaimBanner, fixDisplayAmount, UnstakingBanner } from './banners';
import { filterExitRequests, getTimeRemaining } from './exitRequests';
import { omitClaimed } from './omitClaimed';
import { useStakePress } from './StakeButton';
import { useClaim } from './useClaim';
import { useRefreshStakes } from './useRefreshStakes';

const ETH_DECIMALS = 18;
const NO_REQUESTS: ExitRequest[] = [];

const toEth = (wei: string) => fixDisplayAmount(fromTokenMinimalUnit(undoVaultRounding(BigInt(wei)), ETH_DECIMALS), 4);

/** The account's staked ether on one chain: the staked amount, pending exits, and what can be claimed. */
export function StakingBalance({ ether }: { ether: EarnToken }) {
  const tw = useTailwind();
  const mask = useMask();
  const chainId = Number(getDecimalChainId(ether.chainId));
  useRefreshStakes(chainId);
  const stakes = useSelector(pooledStakingSelectors.selectPoolStakesForChain(chainId));
  const exchangeRate = useSelector(pooledStakingSelectors.selectExchangeRateForChain(chainId));
  const averages = useSelector(pooledStakingSelectors.selectVaultApyAveragesForChain(chainId));
  const transactions = useSelector(selectTransactions);
  const account = useSelector(selectSelectedInternalAccountByScope)(formatChainIdToCaip(ether.chainId));
  const isEligible = useSelector(pooledStakingSelectors.selectEligibility);
  const { earnToken: staked } = useEarnToken({ ...ether, isStaked: true });
  const { claim, isClaiming, hasFailed } = useClaim(account?.address);

  const { unstakingRequests, claimableRequests } = filterExitRequests(
    omitClaimed(stakes?.exitRequests ?? NO_REQUESTS, transactions, ether.chainId),
    exchangeRate ?? '1',
  );
  const claimable = BigNumber.sum(0, ...claimableRequests.map(({ claimedAssets }) => claimedAssets ?? 0)).toFixed();
  const hasStake = staked !== undefined && staked.balanceMinimalUnit !== '0';
  const isRateInOffer =
    !staked && ether.experience.apr !== undefined && ether.balanceFiatNumber >= MINIMUM_BALANCE_FOR_EARN_CTA;
  return (
    <View style={tw('gap-3 pt-2')}>
      {unstakingRequests.map(({ positionTicket, withdrawalTimestamp, assetsToDisplay }) => (
        <UnstakingBanner
          key={positionTicket}
          amountEth={mask(toEth(new BigNumber(assetsToDisplay).toFixed(0)))}
          timeRemaining={getTimeRemaining(withdrawalTimestamp)}
        />
      ))}
      {claimableRequests.length > 0 ? (
        <ClaimBanner
          amountEth={mask(toEth(claimable))}
          isClaiming={isClaiming}
          onClaim={() => claim(claimableRequests)}
        />
      ) : null}
      {hasFailed ? <BannerAlert severity={BannerAlertSeverity.Danger} description={strings('stake.failed')} /> : null}
      {!hasStake && !isRateInOffer && isEligible && averages ? (
        <StakingCta rate={formatPercent(averages.oneWeek)} onLearnMore={() => openLearnMore(ether)} />
      ) : null}
      {hasStake ? <StakedPosition staked={staked} ether={ether} /> : null}
    </View>
  );
}

function StakingCta({ rate, onLearnMore }: { rate: string; onLearnMore: () => void }) {
  return (
    <View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('stake.cta', { rate })}
      </Text>
      <TextButton onPress={onLearnMore}>{strings('stake.learn_more')}</TextButton>
    </View>
  );
}

function StakedPosition({ staked, ether }: { staked: EarnToken; ether: EarnToken }) {
  const { press, isOpening } = useStakePress(ether);
  const isEligible = useSelector(pooledStakingSelectors.selectEligibility);
  const canStakeMore = isEligible && ether.balanceMinimalUnit !== '0';
  return (
    <View>
      <EarnTokenRow title={strings('stake.staked')} token={staked} testID={EarnSelectorsIDs.STAKED_BALANCE} />
      <ButtonRow>
        <Button
          isFullWidth
          variant="secondary"
          onPress={() => void openEarnScreen(RouteNames.STAKING.UNSTAKE, staked)}
          testID={EarnSelectorsIDs.UNSTAKE_BUTTON}
        >
          {strings('stake.unstake')}
        </Button>
        {canStakeMore ? (
          <Button
            isFullWidth
            variant="secondary"
            isLoading={isOpening}
            onPress={press}
            testID={EarnSelectorsIDs.STAKE_MORE_BUTTON}
          >
            {strings('stake.stake_more')}
          </Button>
        ) : null}
      </ButtonRow>
    </View>
  );
}
