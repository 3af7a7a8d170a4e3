/*
 * Keeps the latest security check result for an id; handlers return the fields to change, and a
 * second result under the same id replaces the first.
 */
import { CLEAR_SECURITY_ALERT_RESPONSE, SET_SECURITY_ALERT_RESPONSE } from '~/actions/securityAlerts';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { SecurityAlertsState } from './types';

type Action = CreatedActions<typeof import('~/actions/securityAlerts')>;

export const securityAlertsReducer = createSliceReducer<SecurityAlertsState, Action>(
  { alerts: {} },
  {
    // Without an id or a result nothing changes, so no entry can appear under the key `undefined`.
    [SET_SECURITY_ALERT_RESPONSE]: ({ id, securityAlertResponse }, { alerts }) =>
      id && securityAlertResponse ? { alerts: { ...alerts, [id]: securityAlertResponse } } : {},
    // The computed key takes one entry out, and the rest becomes the new `alerts`; an unknown id
    // removes nothing.
    [CLEAR_SECURITY_ALERT_RESPONSE]: ({ id }, { alerts: { [id]: _cleared, ...alerts } }) => ({ alerts }),
  },
);
