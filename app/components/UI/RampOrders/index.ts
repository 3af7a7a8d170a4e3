export { RampActivityRow } from './activity/RampActivityRow';
export { useRampActivityItems } from './activity/useRampActivityItems';
export { openOrder } from './list/OrdersList';
export {
  createDepositOrderDetailsNavDetails,
  createOrderDetailsNavDetails,
  createOrdersListNavDetails,
  createRampsOrderDetailsNavDetails,
  createSendTransactionNavDetails,
} from './navigation';
export { getTokenIconUrl, getTokenImageSource, OrderTokenAvatar } from './OrderTokenAvatar';
export { RampSendSelectorsIDs, RampsOrderDetailsSelectorsIDs } from './testIds';
