import { getImmersveFundingToken, readCardFeatureFlag } from '@nembra/card-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { awaitTransactionConfirmed } from './awaitTransactionConfirmed';
import { askForApproval, prepareApproval } from './spendingDelegation';

export type ImmersveApproval = {
  /** The contract call that the issuer proposes. Undefined when the user changes the limit on their own. */
  write?: Readonly<Record<string, unknown>>;
  /** The issuer's name for the network. */
  network: string;
  /** The account whose tokens the card may spend. */
  owner: Hex;
  /** In whole tokens, as the user typed it. */
  amount: string;
};

/**
 * Lets the issuer spend exactly this amount of the card's token, and resolves once the approval is confirmed. The
 * issuer's own call is never signed: it is only checked for the expected token and spender.
 */
export async function approveImmersveFunding({ write, network, owner, amount }: ImmersveApproval): Promise<void> {
  const { address: token, decimals, chainId: caipChainId } = getImmersveFundingToken(network);
  const { remoteFeatureFlags } = EngineHolder.context.RemoteFeatureFlagController.state;
  const spender = readCardFeatureFlag(remoteFeatureFlags)?.immersve?.spenderAddress;
  if (!spender) throw new Error('The card programme has no spender');
  if (write && !isApprovalOf(write, token, spender)) {
    throw new Error('The card issuer asks for something else than an approval of its card');
  }
  const approval = await prepareApproval({ token, spender, amount, decimals, caipChainId });
  await awaitTransactionConfirmed(await askForApproval({ ...approval, owner }));
}

function isApprovalOf(
  { contractAddress, method, args }: Readonly<Record<string, unknown>>,
  token: string,
  spender: string,
) {
  const isSame = (one: unknown, other: string) => typeof one === 'string' && isSameAddress(one, other);
  const [proposed] = Array.isArray(args) ? args : [];
  return method === 'approve' && isSame(contractAddress, token) && isSame(proposed, spender);
}
