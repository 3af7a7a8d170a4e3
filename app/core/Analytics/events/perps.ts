/**
 * Names the perps events. The keys say `PERPS` but the collected names say 'Perp', so don't derive
 * one from the other: `PERPS_ERROR` is collected as 'Perp Error'.
 */
export const perpsEvents = {
  PERPS_ERROR: 'Perp Error',
  PERPS_ORDER_CANCEL_TRANSACTION: 'Perp Order Cancel Transaction',
  PERPS_POSITION_CLOSE_TRANSACTION: 'Perp Position Close Transaction',
  PERPS_RISK_MANAGEMENT: 'Perp Risk Management',
  PERPS_SCREEN_VIEWED: 'Perp Screen Viewed',
  PERPS_SEARCH_QUERY: 'Perp Search Query',
  PERPS_SEARCH_RESULT_TAPPED: 'Perp Search Result Tapped',
  PERPS_TRADE_QUOTE_RECEIVED: 'Perp Trade Quote Received',
  PERPS_TRADE_TRANSACTION: 'Perp Trade Transaction',
  PERPS_TRANSACTION_CONSIDERED: 'Perp Transaction Considered',
  PERPS_UI_INTERACTION: 'Perp Ui Interaction',
  PERPS_WITHDRAWAL_TRANSACTION: 'Perp Withdrawal Transaction',
} as const;
