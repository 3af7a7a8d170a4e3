/*
 * Shows the amount, account and network of a stake or unstake, followed by the expected reward or
 * the unstaking time. The route params drive it all: the chain id selects network, currency and
 * token, and the amount in wei becomes token and fiat text. The provider encloses the footer as
 * well, because the footer takes the functions that create the transaction from its context.
 */
import { HeaderStandard, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatChainIdToDec, fromTokenMinimalUnitString, getNativeTokenAddress, type Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { InfoRow, InfoRowDivider, InfoSection, useNativeCurrency } from '~/screens/Confirmations';
import {
  selectFullAccountGroupName,
  selectSelectedAccountGroupEvmInternalAccount,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { formatPercent } from '~/util/earn';
import { useParams } from '~/util/navigation/navUtils';
import { fixDisplayAmount } from '../staking/banners';
import { StakeSDKProvider } from '../staking/StakeContext';
import { AccountTag } from './AccountTag';
import { ConfirmationFooter, FooterButtonGroupActions } from './ConfirmationFooter';
import { UnstakingTimeSection } from './stakingViews';

export const STAKE_CONFIRMATION_VIEW_BACK_BUTTON_TEST_ID = 'stake-confirmation-header-back-button';

/** Review of a stake or unstake before its transaction is created. */
export function StakeConfirmationView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  // amountWei stays decimal text because a number is exact only up to 2^53, which is about 0.009
  // of a token with 18 decimals. It must be whole, since BigInt throws on text such as '1.5'.
  const { action, amountWei, chainId } = useParams<{
    chainId: Hex;
    amountWei: string;
    action: FooterButtonGroupActions;
  }>();
  const account = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  // This is the name of the selected account group, not of the single account. If it is empty,
  // AccountTag shows the address.
  const accountName = useSelector((state: RootState) =>
    selectFullAccountGroupName(state, selectSelectedAccountGroupId(state)),
  );
  // Undefined for a chain that has no configuration, which leaves the network row without a name.
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const { symbol, toFiatText } = useNativeCurrency(chainId);
  // Picks the title and the last section. As in the footer, anything other than STAKE is an
  // unstake.
  const isStake = action === FooterButtonGroupActions.STAKE;
  // The amount is scaled by 18 decimals for display, so '1500000000000000000' reads as 1.5, while
  // the footer gets the exact wei.
  return (
    <StakeSDKProvider chainId={chainId}>
      <Screen
        header={
          <HeaderStandard
            onBack={goBack}
            backButtonProps={{ testID: STAKE_CONFIRMATION_VIEW_BACK_BUTTON_TEST_ID }}
            title={strings(isStake ? 'stake.confirm.stake' : 'stake.confirm.unstake')}
          />
        }
        footer={<ConfirmationFooter valueWei={amountWei} action={action} />}
      >
        <View style={tw('items-center gap-2 pb-6')}>
          <View>
            <TokenAvatar address={getNativeTokenAddress(chainId)} chainId={chainId} name={symbol} size="lg" />
          </View>
          <Text variant={TextVariant.HeadingLg} testID="stake-confirmation-amount">
            {`${fixDisplayAmount(fromTokenMinimalUnitString(amountWei, 18), 8)} ${symbol}`}
          </Text>
          <Text color={TextColor.TextAlternative}>{toFiatText(BigInt(amountWei))}</Text>
        </View>
        <InfoSection>
          <InfoRow label={strings('stake.confirm.account')}>
            {account ? <AccountTag accountAddress={account.address} accountName={accountName} /> : null}
          </InfoRow>
          <InfoRow label={strings('stake.confirm.network')}>{network}</InfoRow>
        </InfoSection>
        <InfoRowDivider />
        {isStake ? <RewardRows chainId={chainId} amountWei={amountWei} /> : <UnstakingTimeSection />}
      </Screen>
    </StakeSDKProvider>
  );
}

/**
 * Rate and yearly reward for a stake. Both rows are left out while the chain has no averages.
 */
function RewardRows({ chainId, amountWei }: { chainId: Hex; amountWei: string }) {
  // The selector is made for a chain id in decimal form, so the hex id is converted first.
  const averages = useSelector(pooledStakingSelectors.selectVaultApyAveragesForChain(formatChainIdToDec(chainId)));
  const { toShortText } = useNativeCurrency(chainId);
  if (!averages) return null;
  // oneWeek is a percentage, hence the division by 100: 2000000000000000000 wei at 3 percent gives
  // 60000000000000000 wei a year, without compounding. toFixed(0) rounds to whole wei and writes
  // out all digits, as BigInt rejects both fractions and exponents.
  const yearly = new BigNumber(amountWei).times(averages.oneWeek).div(100).toFixed(0);
  return (
    <InfoSection>
      <InfoRow label={strings('stake.confirm.rate')}>{formatPercent(averages.oneWeek)}</InfoRow>
      <InfoRow label={strings('stake.earns_yearly')}>{toShortText(BigInt(yearly))}</InfoRow>
    </InfoSection>
  );
}
