/*
 * Shows a bell button that leads to the price alerts of a token. The outer component checks the
 * feature flag, the market figures and the asset id, and the inner one checks whether the token's
 * chain is supported.
 */
import { ButtonIcon } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsNotificationsFeatureEnabled } from '~/selectors/notificationServices';
import { PriceAlertSelectorsIDs } from './testIds';
import { useIsPriceAlertsChainSupported } from './useIsPriceAlertsChainSupported';

/** Opens a token's price alerts. Hidden for tokens that do not support them. */
export function PriceAlertBell(page: TokenPage) {
  const isOffered = useSelector(selectIsNotificationsFeatureEnabled);
  // Bell is a component of its own so that its hooks run only once these checks have passed.
  return isOffered && page.market.figures && page.token.assetId ? <Bell {...page} /> : null;
}

function Bell({ token: { assetId, symbol = '', name } }: TokenPage) {
  const { navigate } = useNavigation<NavigationReference>();
  const isSupported = useIsPriceAlertsChainSupported(assetId);
  // The asset id is tested again because its type still allows undefined here.
  if (!isSupported || !assetId) return null;
  return (
    <ButtonIcon
      iconName="Notification"
      accessibilityLabel={strings('price_alerts.open', { token: name || symbol })}
      onPress={() => navigate(RouteNames.MANAGE_PRICE_ALERTS, { assetId, symbol })}
      testID={PriceAlertSelectorsIDs.BELL}
    />
  );
}
