/*
 * Turns the critical insights on the current approval request into danger alerts, one for each.
 * Insights and Moxels both come from the store, so the alerts follow its changes.
 */
import { useSelector } from 'react-redux';
import { getMoxelName } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { type Alert, AlertKeys, Severity, useCurrentApprovalRequest } from '~/screens/Confirmations';
import { selectMoxelInsights, selectMoxels } from '~/selectors/moxels';
import type { RootState } from '~/store/types';

/** Alerts of Moxels that rate the request as critical. The user must review them before confirming. */
export function useMoxelInsightAlerts(): Alert[] {
  const { approvalRequest } = useCurrentApprovalRequest();
  const insights = useSelector((state: RootState) => selectMoxelInsights(state, approvalRequest?.id));
  const moxels = useSelector(selectMoxels);
  // Only severity decides, so an insight without an interface to show can still raise an alert.
  return insights
    .filter(({ severity }) => severity === 'critical')
    .map(({ moxelId }) => {
      const name = getMoxelName(moxelId, moxels[moxelId]);
      // The id in the key tells alerts of different Moxels apart.
      return {
        key: `${AlertKeys.MoxelInsight}_${moxelId}`,
        severity: Severity.Danger,
        title: strings('moxels.critical_title', { name }),
        message: strings('moxels.critical_message'),
      };
    });
}
