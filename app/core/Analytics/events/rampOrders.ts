export const rampOrdersEvents = {
  OFFRAMP_PURCHASE_DETAILS_VIEWED: 'Off-ramp Purchase Details Viewed',
  OFFRAMP_QUOTES_EXPANDED: 'Off-ramp Quotes Expanded',
  OFFRAMP_QUOTES_REQUESTED: 'Off-ramp Quotes Requested',
  OFFRAMP_SEND_TRANSACTION_CONFIRMED: 'Off-ramp Send Transaction Confirmed',
  OFFRAMP_SEND_TRANSACTION_INVOKED: 'Off-ramp Send Transaction Invoked',
  OFFRAMP_SEND_TRANSACTION_REJECTED: 'Off-ramp Send Transaction Rejected',
  ONRAMP_EXTERNAL_LINK_CLICKED: 'On-ramp External Link Clicked',
  ONRAMP_PURCHASE_DETAILS_VIEWED: 'On-ramp Purchase Details Viewed',
  ONRAMP_QUOTES_EXPANDED: 'On-ramp Quotes Expanded',
  ONRAMP_QUOTES_REQUESTED: 'On-ramp Quotes Requested',
  RAMP_REGION_SELECTED: 'Ramp Region Selected',
} as const;
