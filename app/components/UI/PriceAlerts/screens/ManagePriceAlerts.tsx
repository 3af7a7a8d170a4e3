import {
  BannerAlert,
  Button,
  ButtonIcon,
  ButtonSize,
  FontWeight,
  Screen,
  Skeleton,
  Switch,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import type { PriceAlert } from '~/core/PriceAlerts';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { formatAlertSubtitle, formatAlertTitle } from '../alertTexts';
import { FeatureNotificationsGate } from '../gate/FeatureNotificationsGate';
import { PriceAlertSelectorsIDs as ids } from '../testIds';
import { usePriceAlertActions } from '../usePriceAlertActions';
import { usePriceAlerts } from '../usePriceAlerts';

/** The user's alerts for one token. */
export function ManagePriceAlerts() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const asset = useParams<RouteParams[typeof RouteNames.MANAGE_PRICE_ALERTS]>();
  const { data: alerts, isError, isFetching, refetch } = usePriceAlerts(asset.assetId);
  const { deletePriceAlert, setPriceAlertActive, deletingIds } = usePriceAlertActions(asset);
  const open = (alertId?: string) => navigate(RouteNames.CREATE_PRICE_ALERT, { ...asset, alertId });

  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={goBack}
        testID={ids.MANAGE_SCREEN}
        footer={
          <Button size={ButtonSize.Lg} isFullWidth isDisabled={!alerts} onPress={() => open()} testID={ids.NEW}>
            {strings('price_alerts.new')}
          </Button>
        }
      >
        <PageTitle title={strings('price_alerts.title', { token: asset.symbol })} />
        {isError ? (
          <BannerAlert
            severity="warning"
            description={strings('price_alerts.load_error')}
            actionButtonLabel={strings('notifications.try_again')}
            actionButtonOnPress={() => void refetch()}
            actionButtonProps={{ isLoading: isFetching }}
          />
        ) : null}
        {alerts || isError ? null : <Skeleton height={72} />}
        {alerts?.length === 0 ? (
          <Text color={TextColor.TextAlternative}>{strings('price_alerts.none', { token: asset.symbol })}</Text>
        ) : null}
        {alerts?.map((alert) => (
          <AlertRow
            key={alert.id}
            alert={alert}
            isDeleting={deletingIds.has(alert.id)}
            onPress={() => open(alert.id)}
            onSwitch={(isActive) => void setPriceAlertActive(alert.id, isActive)}
            onDelete={() => void deletePriceAlert(alert.id)}
          />
        ))}
      </Screen>
      <FeatureNotificationsGate feature="priceAlerts" onClose={goBack} />
    </View>
  );
}

type RowProps = {
  alert: PriceAlert;
  isDeleting: boolean;
  onPress: () => void;
  onSwitch: (isActive: boolean) => void;
  onDelete: () => void;
};

function AlertRow({ alert, isDeleting, onPress, onSwitch, onDelete }: RowProps) {
  const tw = useTailwind();
  const title = formatAlertTitle(alert);
  return (
    <View style={tw('min-h-18 flex-row items-center gap-3', isDeleting && 'opacity-50')}>
      <Touchable
        accessibilityRole="button"
        accessibilityHint={strings('price_alerts.edit')}
        onPress={onPress}
        isDisabled={isDeleting}
        testID={ids.ALERT(alert.id)}
        style={tw('flex-1 justify-center py-2')}
      >
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {formatAlertSubtitle(alert)}
        </Text>
      </Touchable>
      <ButtonIcon
        iconName="Trash"
        accessibilityLabel={strings('price_alerts.delete', { alert: title })}
        onPress={onDelete}
        isDisabled={isDeleting}
        testID={ids.DELETE(alert.id)}
      />
      <Switch
        accessibilityLabel={title}
        isOn={alert.active}
        isDisabled={isDeleting}
        onValueChange={onSwitch}
        testID={ids.TOGGLE(alert.id)}
      />
    </View>
  );
}
