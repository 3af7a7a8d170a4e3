import type { Hex } from '@nembra/primitives';
import { type AtomicBatchSupport, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';
import {
  selectMayUseSmartTransactions,
  selectSmartTransactionsOptInStatus,
} from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { accountSupports7702 } from '~/util/transaction-controller';
import { findDelegationEnvironment, isRelaySupported, isSendBundleSupported } from '~/util/transactions';

export type GaslessRequest = Pick<TransactionMeta, 'chainId' | 'isExternalSign' | 'type'> & { from: Hex | undefined };

export type GaslessContext = {
  getState: () => RootState;
  /** Requests whether the relay for smart transactions works, and stores the answer in the state. */
  fetchLiveness: (request: { chainId: Hex }) => Promise<boolean>;
  getKeyringForAccount: (address: string) => Promise<unknown>;
  isAtomicBatchSupported: (request: { address: Hex; chainIds: Hex[] }) => Promise<AtomicBatchSupport[]>;
};

/**
 * How the account accepts calls that a relay makes through a delegation. Undefined if the account cannot accept them, or
 * no relay makes them. The questions run in parallel, since the user may be waiting.
 */
export async function findDelegationSupport(
  { chainId, from, type }: Omit<GaslessRequest, 'isExternalSign'>,
  { getKeyringForAccount, isAtomicBatchSupported }: DelegationContext,
): Promise<AtomicBatchSupport | undefined> {
  // This transaction removes the code that lets the account accept delegated calls.
  if (type === TransactionType.revokeDelegation) return undefined;
  if (!from || !findDelegationEnvironment(Number(chainId))) return undefined;
  const [isRelayed, canSign, [support]] = await Promise.all([
    isRelaySupported(chainId),
    accountSupports7702(from, { getKeyringForAccount }),
    isAtomicBatchSupported({ address: from, chainIds: [chainId] }),
  ]);
  // An account with another wallet's code does not accept calls of the delegation manager.
  const canAccept = support?.isSupported || (!support?.delegationAddress && support?.upgradeContractAddress);
  return isRelayed && canSign && canAccept ? support : undefined;
}

export type DelegationContext = Pick<GaslessContext, 'getKeyringForAccount' | 'isAtomicBatchSupported'>;

/**
 * Whether a relay can send a transaction for the account through a delegation. Where bundles are available, they are
 * preferred.
 */
export async function isEIP7702GasFeeTokensEnabled(request: GaslessRequest, context: GaslessContext): Promise<boolean> {
  if (!(await findDelegationSupport(request, context))) return false;
  return request.isExternalSign || !(await isGasFeeBundleEnabled(request.chainId, context));
}

/** Whether the fee of the transaction is sponsored. The relay then sends it through a delegation. */
export async function isGasFeeSponsored(
  { chainId, txParams, type }: TransactionMeta,
  context: GaslessContext,
): Promise<boolean> {
  const { from, to } = txParams;
  if (!to || !getGasFeesSponsoredNetworkEnabled(context.getState())(chainId)) return false;
  return isEIP7702GasFeeTokensEnabled({ chainId, from, type, isExternalSign: true }, context);
}

/** Whether the relay accepts a transaction in a bundle with another one that pays both fees in a token. */
export async function isGasFeeBundleEnabled(chainId: Hex, context: LivenessContext): Promise<boolean> {
  return (await shouldUseSmartTransaction(chainId, context)) && isSendBundleSupported(chainId);
}

type LivenessContext = Pick<GaslessContext, 'getState' | 'fetchLiveness'>;

/** Whether the relay for smart transactions gets payments on the chain, if it works. */
export function mayUseSmartTransaction(chainId: Hex, { getState }: Pick<GaslessContext, 'getState'>): boolean {
  const state = getState();
  return selectSmartTransactionsOptInStatus(state) && selectMayUseSmartTransactions(state, chainId);
}

/** An earlier answer does not say whether the relay works now, so it is asked for each payment. */
export async function shouldUseSmartTransaction(chainId: Hex, context: LivenessContext): Promise<boolean> {
  return mayUseSmartTransaction(chainId, context) && context.fetchLiveness({ chainId });
}
