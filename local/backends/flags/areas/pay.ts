const FIAT_TYPES = ['moneyAccountDeposit', 'perpsDeposit', 'predictDeposit'];

const strategies = {
  payStrategies: { across: { enabled: true }, relay: { enabled: true, executeEnabled: true } },
  strategyOrder: ['relay', 'across', 'server'],
};

/** Enables all payment services, and simulates relay quotes before they are shown. */
export const payFlags = {
  confirmations_pay: strategies,
  confirmations_pay_extended: {
    payStrategies: { server: { enabled: true }, relay: { validationEnabled: { default: true } } },
  },
  confirmations_pay_fiat: { enabledTransactionTypes: FIAT_TYPES },
  confirmations_pay_hardware: { default: { enabled: true } },
  confirmations_pay_post_quote: { default: { enabled: true, hyperliquidActivationFee: { enabled: true } } },
};

const first = (...strategyOrder: string[]) => ({ confirmations_pay: { ...strategies, strategyOrder } });

export const payFlagScenarios = {
  'pay-relay-first': first('relay', 'across', 'server'),
  'pay-across-first': first('across', 'relay', 'server'),
  'pay-server-first': first('server', 'relay', 'across'),
};
