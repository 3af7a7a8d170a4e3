export const perpsEvents = {
  PERPS_ERROR: 'Perps Error',
  PERPS_SCREEN_VIEWED: 'Perps Screen Viewed',
  PERPS_SEARCH_QUERY: 'Perps Search Query',
  PERPS_SEARCH_RESULT_TAPPED: 'Perps Search Result Tapped',
  PERPS_TRADE_QUOTE_RECEIVED: 'Perps Trade Quote Received',
  PERPS_TRANSACTION_CONSIDERED: 'Perps Transaction Considered',
  PERPS_UI_INTERACTION: 'Perps Ui Interaction',
} as const;
