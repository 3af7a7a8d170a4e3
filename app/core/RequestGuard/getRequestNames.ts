import type { PermissionsRequest } from '@nembra/permission-controller';
import type { ApprovalRequest } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** All that leads from a question to the request behind it. */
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
 * The names of all that a Moxel may be at work for. One of the wallet's own says for which request it asks. Any other asks
 * for the sites that call it at the moment, unless the wallet waits for it, too. What it shows tells nothing: a site can
 * bear any name.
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

/** The names of what its Ethereum accounts are to sign. The Moxel is asked for a signature without any of them. */
function listSignaturesOfMoxel(moxelId: string): unknown[][] {
  const { AccountsController, ApprovalController, SignatureController, TransactionController } = EngineHolder.context;
  // The Moxel hears of a signature only after the user has agreed to it.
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
