export type ExperimentalSettingsState = {
  securityAlertsEnabled: boolean;
  qxPayDebugEnabled: boolean;
};
