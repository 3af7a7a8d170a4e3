export const SRPListSelectorsIDs = { SRP_LIST: 'srp-list' } as const;

export const SRPListItemSelectorsIDs = {
  SRP_LIST_ITEM: 'srp-list-item',
  SRP_LIST_ITEM_TOGGLE_SHOW: 'srp-list-item-toggle-show',
  SRP_LIST_ITEM_ACCOUNTS_LIST: 'srp-list-item-accounts-list',
} as const;
