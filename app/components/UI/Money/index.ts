export { BalanceProjection } from './deposit/BalanceProjection';
export { NoFeeTag } from './deposit/NoFeeTag';
export { moneyLink } from './moneyLink';
export { openMoneyTab } from './navigation';
export { MoneyTokenSection, useMoneyTokenButton } from './tokenPage/MoneyTokenSection';
export { MoneySection } from './walletHome/MoneySection';
