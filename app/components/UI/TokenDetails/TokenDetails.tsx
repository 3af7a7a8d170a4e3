import { ButtonIcon, HeaderStandard, Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AssetActivityList } from '~/components/UI/Activity';
import { AddNetworkSheet, toNetworkToApprove } from '~/components/UI/Networks';
import { StockBadge, TokenAvatar, useRWAToken } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { selectIsOffline } from '~/selectors/connectivityController';
import { MarketClosedActionButton } from './actions/MarketClosedActionButton';
import { MoreTokenActionsMenu, useMoreTokenActions } from './actions/MoreTokenActionsMenu';
import { TokenDetailsActions, TokenDetailsActionsSkeleton } from './actions/TokenDetailsActions';
import { useTokenActions } from './actions/useTokenActions';
import { ActivityHeader } from './facts/ActivityHeader';
import { Balance } from './facts/Balance';
import { TokenDetailsSection } from './facts/TokenDetailsSection';
import { TokenNotices } from './facts/TokenNotices';
import { useTokenBalance } from './facts/useTokenBalance';
import { useTokenNetwork } from './facts/useTokenNetwork';
import { Price } from './price/Price';
import { useTokenMarket } from './price/useTokenMarket';
import { ShareTokenBottomSheet } from './share/ShareTokenBottomSheet';
import { TokenOverviewSelectorsIDs as ids } from './testIds';
import { TokenDetailsAction, useTokenDetailsActionTracking, useTokenDetailsOpenedTracking } from './tracking';
import { useToken } from './useToken';

/** One token: its price, how much of it the selected account has, what can be done with it, and what has been. */
export function TokenDetails() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const queryClient = useQueryClient();
  const token = useToken();
  const network = useTokenNetwork(token.chainId);
  const market = useTokenMarket(token);
  const balance = useTokenBalance(token);
  const isOffline = useSelector(selectIsOffline);
  const { isStockToken, isTokenTradingOpen } = useRWAToken();
  const [sheet, setSheet] = useState<'more' | 'share' | 'network'>();
  const closeSheet = () => setSheet(undefined);

  const hasBalance = Number(balance.amount) > 0;
  const track = useTokenDetailsActionTracking({ token, hasBalance });
  const reportOpening = useTokenDetailsOpenedTracking(token);
  useEffect(() => reportOpening({ isMarketInsightsDisplayed: false, severity: undefined, hasPerpsMarket: false }));

  const { onSend, onReceive } = useTokenActions({ token });
  const moreActions = useMoreTokenActions({ asset: token, isListed: balance.isListed, onActionTapped: track });
  const tracked = (action: TokenDetailsAction, act: () => void) => () => {
    track(action);
    act();
  };
  const refresh = () =>
    Promise.allSettled([balance.refresh(), queryClient.invalidateQueries({ queryKey: ['prices'] })]);

  const name = token.name || token.symbol || strings('token.unknown');
  const overview = (
    <View style={tw('px-6')}>
      <Price token={token} market={market} />
      <Balance token={token} balance={balance} market={market} />
      <TokenNotices token={token} network={network} balance={balance} onAddNetwork={() => setSheet('network')} />
      <TokenDetailsSection
        token={token}
        figures={market.figures}
        networkName={network.name}
        onCopied={() => track(TokenDetailsAction.CopyTokenAddress)}
      />
      <ActivityHeader asset={token} />
    </View>
  );

  return (
    <View style={tw('flex-1')} testID={ids.CONTAINER}>
      <Screen
        isScrollable={false}
        hasGutter={false}
        header={
          <HeaderStandard
            onBack={goBack}
            startAccessory={<TokenAvatar {...token} name={name} size="md" hasBadge={false} />}
            title={name}
            subtitle={network.name === name ? undefined : network.name}
            endAccessory={
              <>
                {isStockToken(token) ? <StockBadge token={token} /> : null}
                <ButtonIcon
                  iconName="Share"
                  accessibilityLabel={strings('asset_overview.share.title')}
                  onPress={tracked(TokenDetailsAction.Share, () => setSheet('share'))}
                  twClassName="-mr-2"
                  testID={ids.SHARE_BUTTON}
                />
              </>
            }
          />
        }
        footer={
          <>
            {isTokenTradingOpen(token) ? null : <MarketClosedActionButton />}
            {balance.status === 'loading' ? (
              <TokenDetailsActionsSkeleton />
            ) : (
              <TokenDetailsActions
                onSend={
                  hasBalance && !isOffline && !token.isStaked ? tracked(TokenDetailsAction.Send, onSend) : undefined
                }
                onReceive={network.isInWallet ? tracked(TokenDetailsAction.Receive, onReceive) : undefined}
                onMore={moreActions.length > 0 ? tracked(TokenDetailsAction.More, () => setSheet('more')) : undefined}
              />
            )}
          </>
        }
      >
        <AssetActivityList assetId={token.assetId ?? token.address} header={overview} onRefresh={refresh} />
      </Screen>
      {sheet === 'more' ? <MoreTokenActionsMenu items={moreActions} onClose={closeSheet} /> : null}
      {sheet === 'share' ? (
        <ShareTokenBottomSheet
          token={token}
          // Whoever gets them would take old figures for today's.
          figures={market.isOld ? undefined : market.figures}
          networkName={network.name}
          onClose={closeSheet}
        />
      ) : null}
      {sheet === 'network' && network.popular ? (
        <AddNetworkSheet network={toNetworkToApprove(network.popular)} showPopularNetworkModal onClose={closeSheet} />
      ) : null}
    </View>
  );
}
