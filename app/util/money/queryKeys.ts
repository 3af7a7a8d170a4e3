// Each is the action that answers: a screen that asks for such a key is answered by the service.

export const MoneyAccountBalanceServiceQueryKeys = {
  GET_KUSD_BALANCE: 'MoneyAccountBalanceService:getKusdBalance',
  GET_VKUSD_BALANCE: 'MoneyAccountBalanceService:getVkusdBalance',
  GET_VAULT_APY: 'MoneyAccountBalanceService:getVaultApy',
  GET_KUSD_EQUIVALENT_VALUE: 'MoneyAccountBalanceService:getKusdEquivalentValue',
  GET_EXCHANGE_RATE: 'MoneyAccountBalanceService:getExchangeRate',
  GET_MONEY_ACCOUNT_BALANCE: 'MoneyAccountBalanceService:getMoneyAccountBalance',
  /** What the screens read: with the address as it is. */
  FETCH_BALANCE_WITH_FALLBACK: 'MoneyAccountBalanceService:fetchBalanceWithFallback',
} as const;

/** In these, addresses are in lower case. */
export const MoneyAccountApiDataServiceQueryKeys = {
  FETCH_POSITIONS: 'MoneyAccountApiDataService:fetchPositions',
  FETCH_INTEREST: 'MoneyAccountApiDataService:fetchInterest',
  FETCH_HISTORY: 'MoneyAccountApiDataService:fetchHistory',
} as const;
