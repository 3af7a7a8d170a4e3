import { Icon, IconColor, toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { assertOkResponse, deleteAlertByType, updateAlertByType } from '~/core/PriceAlerts';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { getKindProperties, PriceAlertAnalytics, trackPriceAlert } from './analytics';
import { useInFlightIds } from './useInFlightIds';
import { changeCachedAlerts, getCachedAlerts, readAlertsAnew } from './usePriceAlerts';

const { DELETED, UPDATED } = PriceAlertAnalytics.INTERACTION_TYPE;

const tellFailure = (title: string) =>
  toast({ title, startAccessory: <Icon name="Danger" color={IconColor.ErrorDefault} /> });

/**
 * Actions for the list of an asset's alerts. A second press on the same alert is ignored while the first is in
 * progress.
 */
export function usePriceAlertActions({ assetId, symbol }: { assetId: string; symbol: string }) {
  const { goBack, isFocused } = useNavigation();
  const deleting = useInFlightIds();
  const switching = useInFlightIds();
  const asset = { assetId, symbol };

  const find = (id: string) => {
    const alert = getCachedAlerts(assetId).find((one) => one.id === id);
    if (!alert) throw new Error('Alert not found');
    return alert;
  };

  async function deletePriceAlert(id: string): Promise<void> {
    if (deleting.has(id)) return;
    deleting.add(id);
    try {
      const alert = find(id);
      assertOkResponse(await deleteAlertByType(alert));
      trackPriceAlert(DELETED, asset, {
        ...getKindProperties(alert),
        alert_value: alert.threshold,
        alert_recurring: alert.recurring,
        alert_active: alert.active,
      });
      const left = changeCachedAlerts(assetId, (alerts) => alerts.filter((one) => one.id !== id));
      toast({
        title: strings('price_alerts.delete_success'),
        startAccessory: <Icon name="Trash" color={IconColor.IconDefault} />,
      });
      // Do not close a screen that the user has opened meanwhile.
      if (left.length === 0 && isFocused()) goBack();
    } catch (error) {
      AppLogger.log('A price alert could not be deleted', error);
      tellFailure(strings('price_alerts.delete_error'));
      await readAlertsAnew(assetId);
    } finally {
      deleting.remove(id);
    }
  }

  async function setPriceAlertActive(id: string, active: boolean): Promise<void> {
    if (switching.has(id)) return;
    switching.add(id);
    const show = (isActive: boolean) =>
      changeCachedAlerts(assetId, (alerts) =>
        alerts.map((one) => (one.id === id ? { ...one, active: isActive } : one)),
      );
    try {
      const before = find(id);
      show(active);
      assertOkResponse(await updateAlertByType(before, { active }));
      trackPriceAlert(UPDATED, asset, {
        ...getKindProperties(before),
        alert_value: before.threshold,
        alert_recurring: before.recurring,
        alert_active: active,
        prev_alert_value: before.threshold,
        prev_alert_recurring: before.recurring,
        prev_alert_active: before.active,
      });
    } catch (error) {
      AppLogger.log('A price alert could not be switched', error);
      const alerts = await readAlertsAnew(assetId);
      if (alerts?.find((one) => one.id === id)?.active === active) return;
      if (!alerts) show(!active);
      tellFailure(strings('price_alerts.toggle_error'));
    } finally {
      switching.remove(id);
    }
  }

  return { deletePriceAlert, setPriceAlertActive, deletingIds: deleting.ids, switchingIds: switching.ids };
}
