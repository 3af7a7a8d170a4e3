/*
 * Switches on the money account and points it at the vault contracts of the local chain, so
 * addresses here follow the chain's own definitions.
 */
import { kusd, MONEY_CHAIN_ID, moneyContracts } from '../../../chain/moneyPlaces';
import { stablecoins } from '../../../chain/tokens';

const on = { enabled: true, minimumVersion: '0.0.0' };

/**
 * The chain id is written as hexadecimal text: 8453, for instance, would become `0x2105`. The
 * `{world}` placeholder is kept as plain text.
 */
export const moneyFlags = {
  moneyEnableMoneyAccount: on,
  moneyAccountKravoConfig: { baseUrl: '{world}/kravo' },
  moneyAccountVaultConfig: {
    accountantAddress: moneyContracts.accountant,
    boringVault: moneyContracts.vault,
    lensAddress: moneyContracts.lens,
    tellerAddress: moneyContracts.teller,
    chainId: `0x${MONEY_CHAIN_ID.toString(16)}`,
    underlyingToken: kusd.address,
  },
  moneyAccountDepositEnabled: on,
  moneyAccountWithdrawEnabled: on,
  moneyHubEnabled: on,
  moneyFirstTimeDepositAnimationEnabled: on,
  moneyEnableActivityDetailsBlockexplorerLink: on,
  // Shows "Deposit" on a token's page.
  moneyAssetOverviewBalanceCtaEnabled: on,
  moneyAssetOverviewFooterCtaEnabled: on,
  moneyEarnBannerEnabled: on,
  moneyDepositCtaTokens: { '0x1': [stablecoins.usdc.address, stablecoins.usdt.address] },
};
