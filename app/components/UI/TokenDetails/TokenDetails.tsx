import { HeaderStandard, Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AssetActivityList } from '~/components/UI/Activity';
import { AddNetworkSheet, toNetworkToApprove } from '~/components/UI/Networks';
import { isRestrictedHere, useTokenActionGuard, useTokenSecurityData } from '~/components/UI/TokenSecurity';
import { TokenAvatar, useRWAToken } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { selectHasPerpsMarket } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { MarketClosedActionButton } from './actions/MarketClosedActionButton';
import { MoreTokenActionsMenu, useMoreTokenActions } from './actions/MoreTokenActionsMenu';
import { TokenDetailsActions, useFooterButtons } from './actions/TokenDetailsActions';
import { ActivityHeader } from './facts/ActivityHeader';
import { ScamWarningSheet } from './facts/ScamWarning';
import { useTokenBalance } from './facts/useTokenBalance';
import { useTokenNetwork } from './facts/useTokenNetwork';
import { headerButtons, Pieces, sections } from './pieces';
import { useTokenMarket } from './price/useTokenMarket';
import { ShareTokenBottomSheet } from './share/ShareTokenBottomSheet';
import type { TokenPage, TokenPageSheet } from './tables';
import { TokenOverviewSelectorsIDs as ids } from './testIds';
import { TokenDetailsAction, useTokenDetailsActionTracking, useTokenDetailsOpenedTracking } from './tracking';
import { RestrictedTokenSheet } from './trade/RestrictedTokenSheet';
import { usePlaceFor } from './trade/usePlaceFor';
import { useToken } from './useToken';

/** The page of one token: its price, the selected account's balance, actions and activity. */
export function TokenDetails() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const queryClient = useQueryClient();
  const token = useToken();
  const network = useTokenNetwork(token.chainId);
  const market = useTokenMarket(token);
  const balance = useTokenBalance(token);
  const { isTokenTradingOpen } = useRWAToken();
  const [sheet, setSheet] = useState<TokenPageSheet>();
  const closeSheet = () => setSheet(undefined);

  const hasBalance = Number(balance.amount) > 0;
  const security = useTokenSecurityData({ assetId: token.assetId, prefetchedData: token.securityData });
  const severity = security.securityData?.resultType;
  const isRestricted = isRestrictedHere(token, usePlaceFor(token));
  const { guardTokenAction, isChecking } = useTokenActionGuard({
    token,
    security,
    isBlocked: isRestricted,
    onBlocked: () => setSheet('restricted'),
  });
  const track = useTokenDetailsActionTracking({ token, hasBalance, severity });
  const hasPerpsMarket = useSelector((state: RootState) => selectHasPerpsMarket(state, token.symbol));
  const reportOpening = useTokenDetailsOpenedTracking(token);
  const [areInsightsShown, tellInsights] = useState(sections.names().includes('insights') ? undefined : false);
  const page: TokenPage = {
    token,
    network,
    market,
    balance,
    security,
    guardTokenAction,
    track,
    tellInsights,
    openSheet: setSheet,
  };
  const buttons = useFooterButtons(page);
  const stickyButtonsShown = buttons.shown.length > 0;
  useEffect(() => {
    if (security.isLoading || areInsightsShown === undefined) return;
    reportOpening({ isMarketInsightsDisplayed: areInsightsShown, severity, hasPerpsMarket, stickyButtonsShown });
  });
  const moreActions = useMoreTokenActions(page, buttons.hidden);
  const showMore = () => {
    track(TokenDetailsAction.More);
    setSheet('more');
  };
  const refresh = () =>
    Promise.allSettled([balance.refresh(), queryClient.invalidateQueries({ queryKey: ['prices'] })]);

  const name = token.name || token.symbol || strings('token.unknown');
  const overview = (
    <View style={tw('px-6')}>
      <Pieces table={sections} page={page} />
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
            endAccessory={<Pieces table={headerButtons} page={page} />}
          />
        }
        footer={
          <>
            {isTokenTradingOpen(token) ? null : <MarketClosedActionButton />}
            <TokenDetailsActions
              page={page}
              offered={buttons.shown}
              isChecking={isChecking}
              onMore={moreActions.length > 0 ? showMore : undefined}
            />
          </>
        }
      >
        <AssetActivityList assetId={token.assetId ?? token.address} header={overview} onRefresh={refresh} />
      </Screen>
      {sheet === 'more' ? <MoreTokenActionsMenu items={moreActions} onClose={closeSheet} /> : null}
      {sheet === 'share' ? (
        <ShareTokenBottomSheet
          token={token}
          // Outdated figures are not shared: the recipient would take them for current ones.
          figures={market.isOld ? undefined : market.figures}
          networkName={network.name}
          onClose={closeSheet}
        />
      ) : null}
      {sheet === 'oddCoin' ? (
        <ScamWarningSheet token={token.symbol ?? name} network={network.name} onClose={closeSheet} />
      ) : null}
      {sheet === 'restricted' ? <RestrictedTokenSheet token={name} onClose={closeSheet} /> : null}
      {sheet === 'network' && network.popular ? (
        <AddNetworkSheet network={toNetworkToApprove(network.popular)} showPopularNetworkModal onClose={closeSheet} />
      ) : null}
    </View>
  );
}
