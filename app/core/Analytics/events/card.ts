/**
 * Names the card events. Push provisioning has one for its start and one for each outcome:
 * completed, failed or canceled.
 */
export const cardEvents = {
  CARD_ADD_FUNDS_DEPOSIT_CLICKED: 'Card Add Funds Deposit Clicked',
  CARD_BUTTON_CLICKED: 'Card Button Clicked',
  CARD_MONEY_ACCOUNT_LINKING_FAILED: 'Card Money Account Linking Failed',
  CARD_PUSH_PROVISIONING_CANCELED: 'Card Push Provisioning Canceled',
  CARD_PUSH_PROVISIONING_COMPLETED: 'Card Push Provisioning Completed',
  CARD_PUSH_PROVISIONING_FAILED: 'Card Push Provisioning Failed',
  CARD_PUSH_PROVISIONING_STARTED: 'Card Push Provisioning Started',
  CARD_VIEWED: 'Card Viewed',
} as const;
