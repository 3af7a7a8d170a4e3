import { Figure, Text, TextColor, useTailwind } from '@nembra/design-system';
import { getVornPositionAvailable } from '@nembra/vorn-protocol';
import { useEffect } from 'react';
import { View } from 'react-native';
import { VornAnnouncementWatch } from '~/components/UI/VornAnnouncements';
import {
  EcosystemSelectorsIDs,
  getVornWorth,
  UNKNOWN_AMOUNT,
  useMaskHeld,
  useMovedBalances,
  useVornWorkflows,
  VornCommerceView,
  writeAmount,
} from '~/components/UI/VornCommerce';
import { VornCommunityPerformance, VornOrderHistory, VornPriceChart } from '~/components/UI/VornMarket';
import { DailyPoolSection, PrivateClaimPanel, useVornDailyPool } from '~/components/UI/VornPool';
import { useVornBalances, useVornFiat, VornPage, type VornPageContext } from '~/components/UI/VornProgramme';
import { StakingSection, useVornStaking } from '~/components/UI/VornStaking';
import { locale, strings } from '~/locales/i18n';
import { getDecimalMark } from '~/util/amounts';
import { SectionErrorBoundary } from '~/util/errorBoundary';

/** Main page of the VORN programme: the wallet's holdings and all actions. */
export function EcosystemPage() {
  return (
    <VornPage testID={EcosystemSelectorsIDs.SCREEN}>
      {(context) => (
        <>
          <VornAnnouncementWatch />
          <Ecosystem {...context} />
        </>
      )}
    </VornPage>
  );
}

function Ecosystem(context: VornPageContext) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  const { config, wallet, isConnected } = context;
  const workflows = useVornWorkflows(context);
  const balances = useMovedBalances(context, workflows);
  // A stake can be withdrawn without a session, so that a user who can no longer sign in does not lose it.
  const stakeContext = { ...context, isConnected: context.hasNetwork };
  const staking = useVornStaking(stakeContext);
  const dailyPool = useVornDailyPool(context);
  const { refetch } = useVornBalances(config, wallet, { enabled: isConnected });
  const moved = `${staking.held?.balanceRaw} ${dailyPool.completed?.action}`;
  useEffect(() => {
    if (isConnected && moved) refetch();
  }, [moved, isConnected, refetch]);

  const inWallet = balances?.[config.vornToken.toLowerCase()];
  const { load: readStake } = staking;
  // When the VORN balance changes, the amount that can be staked changes too.
  useEffect(() => {
    if (inWallet !== undefined) readStake();
  }, [inWallet, readStake]);
  const inPositions = workflows.positions?.reduce((sum, position) => sum + getVornPositionAvailable(position), 0n);
  const staked = config.stakingAddress ? staking.held?.stakedRaw : 0n;
  const isKnown = inWallet !== undefined && inPositions !== undefined && staked !== undefined;
  const held = isKnown ? inWallet + inPositions + staked : undefined;
  const worth = held === undefined ? undefined : toFiat(getVornWorth(held, config));
  return (
    <View style={tw('gap-8')}>
      <View>
        <Figure
          amount={held === undefined ? UNKNOWN_AMOUNT : maskHeld(writeAmount(held, config.vornDecimals))}
          unit="VORN"
          hasQuietDecimals
          decimalMark={getDecimalMark(locale)}
          testID={EcosystemSelectorsIDs.HELD}
        />
        <Text color={TextColor.TextAlternative}>
          {worth ? strings('ecosystem.held', { worth: maskHeld(worth) }) : strings('ecosystem.held_unknown')}
        </Text>
      </View>
      <View>
        <SectionErrorBoundary label="VORN commerce">
          <VornCommerceView {...context} workflows={workflows} balances={balances} />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="VORN staking">
          <StakingSection {...stakeContext} staking={staking} />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="VORN payout">
          {config.accountingMode === 'PRIVATE_POINTS' ? (
            <PrivateClaimPanel {...context} />
          ) : (
            <DailyPoolSection {...context} dailyPool={dailyPool} />
          )}
        </SectionErrorBoundary>
        <SectionErrorBoundary label="VORN price">
          <VornPriceChart />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="VORN community">
          <VornCommunityPerformance {...context} />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="VORN orders">
          <VornOrderHistory {...context} />
        </SectionErrorBoundary>
      </View>
    </View>
  );
}
