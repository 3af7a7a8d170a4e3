import { ToastSeverity, toast } from '@nembra/design-system';
import { useRef, useState } from 'react';
import {
  type ApiResponse,
  assertOkResponse,
  createPercentAlert,
  createTargetAlert,
  type NewPercentAlert,
  type NewTargetAlert,
  type PriceAlert,
  type PriceAlertPatch,
  readPriceAlert,
  updateAlertByType,
} from '~/core/PriceAlerts';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { PriceAlertAnalytics, trackPriceAlert } from './analytics';
import { changeCachedAlerts, getCachedAlerts, readAlertsAnew } from './usePriceAlerts';

type Saving = {
  submit(): Promise<ApiResponse>;
  editingAlert?: PriceAlert;
  patch: PriceAlertPatch;
  analyticsProperties: Record<string, string | number | boolean>;
};

/**
 * Saves an alert. Each function resolves to whether it was saved; otherwise the user has seen an error, and the form
 * stays.
 */
export function usePriceAlertSave({ assetId, symbol }: { assetId: string; symbol: string }) {
  const [isSaving, setSaving] = useState(false);
  const isBusy = useRef(false);
  /** The last request may have succeeded: its answer was lost, and the list could not be read since. */
  const isUncertain = useRef(false);

  async function send({ submit, editingAlert, patch }: Saving): Promise<void> {
    // An alert for one time is off once it has fired. A user who then sets a new price wants to hear of that one too.
    const change = { ...patch, active: true };
    const response = await (editingAlert ? updateAlertByType(editingAlert, change) : submit());
    assertOkResponse(response);
    const saved = editingAlert ? ({ ...editingAlert, ...change } as PriceAlert) : readPriceAlert(await response.json());
    changeCachedAlerts(assetId, (alerts) =>
      editingAlert ? alerts.map((one) => (one.id === saved.id ? saved : one)) : [...alerts, saved],
    );
  }

  async function save(saving: Saving): Promise<boolean> {
    if (isBusy.current) return false;
    isBusy.current = true;
    setSaving(true);
    const { editingAlert, patch, analyticsProperties } = saving;
    const others = getCachedAlerts(assetId).filter(({ id }) => id !== editingAlert?.id);
    const isStored = async () => {
      const alerts = await readAlertsAnew(assetId);
      isUncertain.current = !alerts;
      return Boolean(alerts?.some((one) => others.every(({ id }) => id !== one.id) && holds(one, patch)));
    };
    try {
      // Check first whether the alert was stored: sending it again would create a duplicate.
      if (!isUncertain.current || !(await isStored())) {
        await send(saving).catch(async (error) => {
          if (!(await isStored())) throw error;
        });
      }
      const { CREATED, UPDATED } = PriceAlertAnalytics.INTERACTION_TYPE;
      trackPriceAlert(editingAlert ? UPDATED : CREATED, { assetId, symbol }, analyticsProperties);
      return true;
    } catch (error) {
      AppLogger.log('A price alert could not be saved', error);
      toast({ title: strings('price_alerts.save_error'), severity: ToastSeverity.Danger });
      return false;
    } finally {
      isBusy.current = false;
      setSaving(false);
    }
  }

  const savePercentAlert = (alert: Omit<NewPercentAlert, 'asset'>, editingAlert?: PriceAlert): Promise<boolean> =>
    save({
      submit: () => createPercentAlert({ asset: assetId, ...alert }),
      editingAlert,
      patch: alert,
      analyticsProperties: {
        alert_type: PriceAlertAnalytics.TYPE.PERCENT,
        alert_period: alert.period,
        alert_direction: alert.direction,
        alert_value: alert.threshold,
        alert_recurring: alert.recurring,
      },
    });

  const saveTargetAlert = (alert: Omit<NewTargetAlert, 'asset'>, editingAlert?: PriceAlert): Promise<boolean> =>
    save({
      submit: () => createTargetAlert({ asset: assetId, ...alert }),
      editingAlert,
      patch: alert,
      analyticsProperties: {
        alert_type: PriceAlertAnalytics.TYPE.PRICE,
        alert_currency: alert.currency,
        alert_value: alert.threshold,
        alert_recurring: alert.recurring,
      },
    });

  return { savePercentAlert, saveTargetAlert, isSaving };
}

const holds = (alert: PriceAlert, patch: PriceAlertPatch): boolean =>
  Object.entries(patch).every(([name, value]) => alert[name as keyof PriceAlert] === value);
