/*
 * Puts together the earning part of a token's page from two lookups with the same address and
 * chain, the plain token and its staked counterpart. Which blocks appear depends on these two, on
 * whether the shown token is a receipt, and on the held token's experience type.
 */
import { Button, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectEarnServiceInterruptedFlag } from '~/selectors/featureFlagController/earn';
import { Earnings } from './earnings/Earnings';
import { EARN_EXPERIENCES, type EarnToken } from './earnTokens/types';
import { useEarnToken } from './earnTokens/useEarnTokens';
import { useReadMissing } from './earnTokens/useReadMissing';
import { openEarnScreen } from './openEarnScreen';
import { EarnMaintenanceBanner } from './staking/banners';
import { StakeButton } from './staking/StakeButton';
import { StakeSDKProvider } from './staking/StakeContext';
import { StakingBalance } from './staking/StakingBalance';
import { EarnSelectorsIDs } from './testIds';
import { TronStaking } from './tron/TronStaking';

/** The section of a token's page that shows how to earn with it, and what is already earning. */
export function EarnTokenSection({ token: { address, chainId, isStaked } }: TokenPage) {
  const tw = useTailwind();
  useReadMissing();
  const isInterrupted = useSelector(selectEarnServiceInterruptedFlag);
  // Both lookups run on either page because the blocks below mix them: the staked page still draws
  // the balance from the held token, and the plain page draws earnings from the staked one.
  const { earnToken: held } = useEarnToken({ address, chainId });
  const { earnToken: staked } = useEarnToken({ address, chainId, isStaked: true });
  // On the staked page shown is the staked token itself, so the stake button, which needs staked
  // to be absent, can't appear there.
  const shown = isStaked ? staked : held;
  // Only the shown token is known to exist past this point, so the blocks for the other one keep
  // their own checks.
  if (!shown) return null;
  return (
    <View style={tw('gap-2')} testID={EarnSelectorsIDs.SECTION}>
      {isInterrupted ? <EarnMaintenanceBanner /> : null}
      {shown.isReceipt && !isStaked ? <LentToken token={shown} /> : null}
      {!staked && !shown.isReceipt ? <StakeButton asset={shown} /> : null}
      {held?.experience.type === EARN_EXPERIENCES.POOLED_STAKING ? (
        <StakeSDKProvider chainId={held.chainId as `0x${string}`}>
          <StakingBalance ether={held} />
        </StakeSDKProvider>
      ) : null}
      {held?.experience.type === EARN_EXPERIENCES.TRX_STAKING ? <TronStaking trx={held} /> : null}
      {staked ? <Earnings asset={staked} /> : null}
    </View>
  );
}

/**
 * Earnings of a receipt token, with a button that opens the unstake screen for it.
 */
function LentToken({ token }: { token: EarnToken }) {
  return (
    <View>
      <Earnings asset={token} />
      <Button
        isFullWidth
        variant="secondary"
        onPress={() => void openEarnScreen(RouteNames.STAKING.UNSTAKE, token)}
        testID={EarnSelectorsIDs.WITHDRAW_BUTTON}
      >
        {strings('stake.withdraw')}
      </Button>
    </View>
  );
}
