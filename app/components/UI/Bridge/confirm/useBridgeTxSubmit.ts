import type { BridgeQuote } from '@nembra/bridge-controller';
import type { SubmittedTrade } from '@nembra/bridge-status-controller';
import { useMemo } from 'react';
import { useStore } from 'react-redux';
import {
  type ActiveABTestAssignment,
  createActiveABTestAssignment,
  mergeActiveAbTestAssignmentLists,
  resolveABTestAssignment,
  SWAPS_AB_TEST_KEYS,
  withPendingTransactionActiveAbTests,
} from '~/core/ABTests';
import { EngineHolder } from '~/core/Engine/holder';
import { selectControllerFields, selectSourceToken, selectSourceWalletAddress } from '~/selectors/bridge';
import { selectFeatureFlagThresholdGroups, selectRemoteFeatureFlags } from '~/selectors/featureFlagController';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { selectDestTokenSecurity } from './destTokenSecurity';

export type BridgeSubmission = {
  quoteResponse: BridgeQuote;
  location?: string;
  transactionActiveAbTests?: readonly ActiveABTestAssignment[];
};

export function useBridgeTxSubmit() {
  const store = useStore<RootState>();
  return useMemo(() => {
    async function submitBridgeTx({
      quoteResponse,
      location,
      transactionActiveAbTests,
    }: BridgeSubmission): Promise<SubmittedTrade> {
      const state = store.getState();
      const accountAddress = selectSourceWalletAddress(state);
      if (!accountAddress) throw new Error('Wallet address is not set');
      const own = listActiveTests(state);
      const activeAbTests = mergeActiveAbTestAssignmentLists(own, transactionActiveAbTests);
      const abTests = Object.fromEntries(own.map(({ key, value }) => [key, value]));
      const tokenSecurityTypeDestination = selectDestTokenSecurity(state).type ?? null;
      const inputPrimaryDenomination = selectControllerFields(state).inputPrimaryDenomination ?? 'token_amount';
      const { BridgeStatusController } = EngineHolder.context;

      return withPendingTransactionActiveAbTests(activeAbTests, () =>
        quoteResponse.quote.intent
          ? BridgeStatusController.submitIntent({
              quoteResponse,
              accountAddress,
              location,
              abTests,
              activeAbTests,
              tokenSecurityTypeDestination,
              inputPrimaryDenomination,
            })
          : BridgeStatusController.submitTx(
              accountAddress,
              quoteResponse,
              selectShouldUseSmartTransaction(state, selectSourceToken(state)?.chainId),
              undefined,
              location,
              abTests,
              activeAbTests,
              tokenSecurityTypeDestination,
              undefined,
              inputPrimaryDenomination,
            ),
      );
    }
    return { submitBridgeTx };
  }, [store]);
}

function listActiveTests(state: RootState): ActiveABTestAssignment[] {
  const [flags, groups] = [selectRemoteFeatureFlags(state), selectFeatureFlagThresholdGroups(state)];
  return SWAPS_AB_TEST_KEYS.flatMap((key) => {
    const { isActive, variantName } = resolveABTestAssignment(flags, key, ['control', 'treatment'], groups);
    return isActive ? [createActiveABTestAssignment(key, variantName)] : [];
  });
}
