export const activityFlags = {
  tmcuActivityRedesignEnabled: true,
  tmcuTransactionsRedesignEnabled: true,
};
