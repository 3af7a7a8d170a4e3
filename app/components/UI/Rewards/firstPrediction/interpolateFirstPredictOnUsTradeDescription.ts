export const AMOUNT_PLACEHOLDER = '{amount}';
export const OUTCOME_PLACEHOLDER = '{outcome}';

/** Fills the placeholders in the offer's text. A "$&" in a title is not interpreted. */
export const interpolateFirstPredictOnUsTradeDescription = (template: string, amount: string, outcome: string) =>
  template.replaceAll(AMOUNT_PLACEHOLDER, () => amount).replaceAll(OUTCOME_PLACEHOLDER, () => outcome);
