import type { PermissionsRequest } from '@nembra/permission-controller';
import type { ApprovalRequest } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** Returns all names by which the request behind a question can be found. */
export function getRequestNames({ id, requestData }: Pick<ApprovalRequest, 'id' | 'requestData'>): unknown[] {
  const { SignatureController, TransactionController } = EngineHolder.context;
  const transaction = TransactionController.state.transactions.find((candidate) => candidate.id === id);
  const { metadata } = (requestData ?? {}) as Partial<PermissionsRequest>;
  return [
    id,
    transaction?.actionId,
    transaction?.batchId,
    SignatureController.state.signatureRequests[id]?.messageParams.requestId,
    metadata?.requestKey,
  ].filter(Boolean);
}

/**
 * Returns the names of the requests that a Moxel may be handling. The wallet's own Moxels say which request a question
 * is for. For others, these are all sites that are calling them, unless the wallet itself is waiting for an answer
 * too. The text of a dialog proves nothing, because it can name any site.
 */
export function getCallsOfMoxel(moxelId: string, questionId = ''): unknown[][] {
  const { MoxelController, MoxelInterfaceController } = EngineHolder.context;
  const requestId = MoxelInterfaceController.state.interfaces[questionId]?.context?.requestId;
  if (requestId && MoxelController.getMoxel(moxelId)?.preinstalled) return [[requestId]];
  const signatures = listSignaturesOfMoxel(moxelId);
  if (signatures.length > 0) return signatures;
  const asked = MoxelController.listWalletRequests(moxelId);
  return (asked.length > 0 ? asked : [moxelId]).map((name) => [name]);
}

/**
 * Returns the names of the pending signatures of its Ethereum accounts, because the signing request to the Moxel
 * contains none of them.
 */
function listSignaturesOfMoxel(moxelId: string): unknown[][] {
  const { AccountsController, ApprovalController, SignatureController, TransactionController } = EngineHolder.context;
  // The Moxel gets a signing request only after the user has approved it.
  const requests = Object.values(SignatureController.state.signatureRequests).filter(
    ({ id }) => !ApprovalController.hasRequest({ id }),
  );
  const payments = TransactionController.state.transactions.filter(
    ({ status }) => status === TransactionStatus.approved,
  );
  return [
    ...requests.map(({ id, messageParams }) => ({ id, from: messageParams.from })),
    ...payments.map(({ id, txParams }) => ({ id, from: txParams.from })),
  ].flatMap(({ id, from }) => {
    const isOfMoxel = AccountsController.getAccountByAddress(from)?.metadata.moxel?.id === moxelId;
    return isOfMoxel ? [getRequestNames({ id, requestData: null })] : [];
  });
}
