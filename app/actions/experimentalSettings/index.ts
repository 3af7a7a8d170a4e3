export const ActionType = {
  SET_SECURITY_ALERTS_ENABLED: 'SET_SECURITY_ALERTS_ENABLED',
  SET_QX_PAY_DEBUG_ENABLED: 'SET_QX_PAY_DEBUG_ENABLED',
} as const;

export const setQxPayDebugEnabled = (qxPayDebugEnabled: boolean) =>
  ({ type: ActionType.SET_QX_PAY_DEBUG_ENABLED, qxPayDebugEnabled }) as const;
