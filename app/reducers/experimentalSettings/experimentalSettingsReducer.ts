/*
 * Stores two switches, each overwritten by its own action without affecting the other. Security
 * alerts start switched on, the debug switch off.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { ExperimentalSettingsState } from './types';

const initialState: ExperimentalSettingsState = { securityAlertsEnabled: true, qxPayDebugEnabled: false };

/**
 * The second member spells out the security alerts action, which gives its handler below a typed
 * boolean.
 */
type ExperimentalSettingsAction =
  | CreatedActions<typeof import('~/actions/experimentalSettings')>
  | { type: 'SET_SECURITY_ALERTS_ENABLED'; securityAlertsEnabled: boolean };

export const experimentalSettingsReducer = createSliceReducer<ExperimentalSettingsState, ExperimentalSettingsAction>(
  initialState,
  {
    SET_SECURITY_ALERTS_ENABLED: ({ securityAlertsEnabled }) => ({ securityAlertsEnabled }),
    SET_QX_PAY_DEBUG_ENABLED: ({ qxPayDebugEnabled }) => ({ qxPayDebugEnabled }),
  },
);
