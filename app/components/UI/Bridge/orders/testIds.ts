export const OrdersTabsSelectorsIDs = {
  CONTAINER: 'bridge-orders-tabs',
  TABS_BAR: 'bridge-orders-tabs-bar',
  OPEN_ORDERS_TAB: 'bridge-orders-open-orders-tab',
  HISTORY_TAB: 'bridge-orders-history-tab',
  NETWORK_FILTER_BUTTON: 'bridge-orders-network-filter-button',
  NETWORK_FILTER_AVATAR: 'bridge-orders-network-filter-avatar',
  EMPTY_STATE: 'bridge-orders-empty-state',
  CONTENT: 'bridge-orders-content',
} as const;

export const OpenOrderRowSelectorsIDs = {
  CONTAINER: 'bridge-open-order-row',
  TITLE: 'bridge-open-order-row-title',
  TITLE_END_ACCESSORY: 'bridge-open-order-row-title-end-accessory',
  SUBTITLE: 'bridge-open-order-row-subtitle',
  PRIMARY: 'bridge-open-order-row-primary',
  SECONDARY: 'bridge-open-order-row-secondary',
} as const;

export const RecurringScheduleFieldsSelectorsIDs = {
  CONTAINER: 'recurring-schedule-fields',
  EVERY_CARD: 'recurring-every-card',
  EVERY_INPUT: 'recurring-every-input',
  EVERY_UNIT_BUTTON: 'recurring-every-unit-button',
  REPEAT_CARD: 'recurring-repeat-card',
  REPEAT_INPUT: 'recurring-repeat-input',
  REPEAT_TIMES_LABEL: 'recurring-repeat-times',
} as const;

export const RecurringIntervalSheetSelectorsIDs = {
  SHEET: 'recurring-interval-sheet',
  CLOSE_BUTTON: 'recurring-interval-sheet-close',
  CONFIRM_BUTTON: 'recurring-interval-sheet-confirm',
  OPTION: (option: string) => `recurring-interval-option-${option}`,
} as const;
