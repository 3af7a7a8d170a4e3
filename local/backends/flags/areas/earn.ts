/**
 * Earning features are on by default; one scenario adds the interruption flag.
 */
const on = { enabled: true, minimumVersion: '0.0.0' };

export const earnFlags = {
  earnStablecoinLendingEnabled: on,
  trxStakingEnabled: on,
  tronClaimUnstakedTrxButtonEnabled: true,
};

export const earnFlagScenarios = {
  'earn-interrupted': { earnServiceInterrupted: on },
};
