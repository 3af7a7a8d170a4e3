const on = { enabled: true, minimumVersion: '0.0.0' };

export const moneyFlags = {
  moneyEnableMoneyAccount: on,
  moneyAccountDepositEnabled: on,
  moneyAccountWithdrawEnabled: on,
  moneyHubEnabled: on,
  moneyFirstTimeDepositAnimationEnabled: on,
  moneyEnableActivityDetailsBlockexplorerLink: on,
};
