// Each key is the name of the service's action that fetches the data.

export const MoneyAccountBalanceServiceQueryKeys = {
  GET_KUSD_BALANCE: 'MoneyAccountBalanceService:getKusdBalance',
  GET_VKUSD_BALANCE: 'MoneyAccountBalanceService:getVkusdBalance',
  GET_VAULT_APY: 'MoneyAccountBalanceService:getVaultApy',
  GET_KUSD_EQUIVALENT_VALUE: 'MoneyAccountBalanceService:getKusdEquivalentValue',
  GET_EXCHANGE_RATE: 'MoneyAccountBalanceService:getExchangeRate',
  GET_MONEY_ACCOUNT_BALANCE: 'MoneyAccountBalanceService:getMoneyAccountBalance',
  /** Used by the screens. The address in this key keeps its case. */
  FETCH_BALANCE_WITH_FALLBACK: 'MoneyAccountBalanceService:fetchBalanceWithFallback',
} as const;

/** Addresses in these keys are in lower case. */
export const MoneyAccountApiDataServiceQueryKeys = {
  FETCH_POSITIONS: 'MoneyAccountApiDataService:fetchPositions',
  FETCH_INTEREST: 'MoneyAccountApiDataService:fetchInterest',
  FETCH_HISTORY: 'MoneyAccountApiDataService:fetchHistory',
} as const;
