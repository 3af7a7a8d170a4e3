export { isMoneyAccountEnabled, MONEY_ENABLE_MONEY_ACCOUNT_FLAG_NAME } from './isMoneyAccountEnabled';
