/** What the app tells the pay controller of the areas that are paid through it. */
export {
  createPolymarketCallbacks,
  getAmountData,
  getPaymentOverrideData,
  resolveSourceAmount,
} from './callbacks';
