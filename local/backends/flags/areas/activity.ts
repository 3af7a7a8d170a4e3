/**
 * Both redesigns are on by default; each scenario switches one of them off.
 */
export const activityFlags = {
  tmcuActivityRedesignEnabled: true,
  tmcuTransactionsRedesignEnabled: true,
};

export const activityFlagScenarios = {
  'older-activity': { tmcuActivityRedesignEnabled: false },
  'older-transaction-details': { tmcuTransactionsRedesignEnabled: false },
};
