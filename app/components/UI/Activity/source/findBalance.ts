import type { ActivitySubject } from '@nembra/activity-formatting';
import type { PerpsDepositBridge } from '@nembra/perps-controller';
import { findByAddress, PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { getHexEvmChainId, isSameHex } from '@nembra/primitives';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDCE_ADDRESS } from '@nembra/transaction-pay-controller';
import { createSelector } from 'reselect';
import { createMobileClientConfig } from '~/core/Perps';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectPredictControllerState } from '~/selectors/predictController';
import type { RootState } from '~/store/types';
import { isKusdOnMoneyAccountChain } from '~/util/money';

const PREDICT_TOKENS = [POLYGON_PUSD_ADDRESS, POLYGON_USDCE_ADDRESS];

let perpsBridge: PerpsDepositBridge | undefined;

/** Whether this is the contract for deposits to and withdrawals from the perps exchange. */
function isPerpsBridge(chainId: string, address: string, token: string): boolean {
  perpsBridge ??= createMobileClientConfig().hyperliquid.bridges?.mainnet;
  const bridge = perpsBridge;
  return (
    bridge?.chainId === chainId && isSameHex(bridge.contractAddress, address) && isSameHex(bridge.tokenAddress, token)
  );
}

/**
 * Returns a function that recognises the addresses of an account's balances at perps, at predictions and in the money
 * account. They are the same on each phone with the wallet's recovery phrase.
 */
export const selectCreateFindBalance = createSelector(
  [
    (state: RootState) => selectPredictControllerState(state).accountMeta,
    (state: RootState) => selectPrimaryMoneyAccount(state)?.address,
  ],
  (predictAccounts, moneyAccount) =>
    (owner: string): NonNullable<ActivitySubject['findBalance']> => {
      const tradingWallet = findByAddress(predictAccounts, owner)?.tradingWallet;
      return (caipChainId, address, token) => {
        if (isPerpsBridge(caipChainId, address, token)) return 'perps';
        const chainId = getHexEvmChainId(caipChainId) ?? '';
        const isPredictToken =
          chainId === PREDICT_BALANCE_CHAIN_ID && PREDICT_TOKENS.some((one) => isSameHex(one, token));
        if (isPredictToken && isSameHex(tradingWallet, address)) return 'predictions';
        return isKusdOnMoneyAccountChain(token, chainId) && isSameHex(moneyAccount, address) ? 'money' : undefined;
      };
    },
);
