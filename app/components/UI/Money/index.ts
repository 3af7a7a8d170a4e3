export { BalanceProjection } from './deposit/BalanceProjection';
export { NoFeeTag } from './deposit/NoFeeTag';
export { useStartDeposit } from './deposit/useStartDeposit';
export { useStartWithdrawal } from './deposit/useStartWithdrawal';
export { moneyLink } from './moneyLink';
export { openMoneyTab } from './navigation';
export { MoneyTokenSection, useMoneyTokenButton } from './tokenPage/MoneyTokenSection';
export { MoneyApyTag } from './walletHome/MoneyApyTag';
export { MoneySection } from './walletHome/MoneySection';
