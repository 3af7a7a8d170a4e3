/** Connects the pay controller with the features that are paid through it. */
export {
  createPolymarketCallbacks,
  getAmountData,
  getPaymentOverrideData,
  resolveSourceAmount,
} from './callbacks';
