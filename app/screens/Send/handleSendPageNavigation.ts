import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { TokenStandard } from '~/constants/tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import type { SendAsset, SendParams } from './types';

const { SEND } = RouteNames;

/** Starts a send; every screen must use this. It opens the first question that is still unanswered. */
export function handleSendPageNavigation(
  navigate: NavigationReference['navigate'],
  { location, ...payment }: SendParams,
): void {
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.SEND_STARTED).addProperties({ location }).build(),
  );
  navigate(SEND.DEFAULT, { screen: getFirstScreen(payment.asset), params: { ...payment, location } });
}

export function useSendNavigation(): { navigateToSendPage(params: SendParams): void } {
  const { navigate } = useNavigation<NavigationReference>();
  return useMemo(() => ({ navigateToSendPage: (params) => handleSendPageNavigation(navigate, params) }), [navigate]);
}

/** The first question that the choice of the asset leaves open. */
export function getFirstScreen(asset: SendAsset | undefined) {
  if (!asset) return SEND.ASSET;
  // A unique token needs no amount.
  return asset.standard === TokenStandard.ERC721 ? SEND.RECIPIENT : SEND.AMOUNT;
}
