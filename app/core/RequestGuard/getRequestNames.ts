import { isMoxelId } from '@nembra/moxel-utils';
import type { PermissionsRequest } from '@nembra/permission-controller';
import type { ApprovalRequest } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** All that leads from a question to the request behind it. */
export function getRequestNames({ id, origin, requestData }: ApprovalRequest): unknown[] {
  const { SignatureController, TransactionController } = EngineHolder.context;
  const transaction = TransactionController.state.transactions.find((candidate) => candidate.id === id);
  const { metadata } = (requestData ?? {}) as Partial<PermissionsRequest>;
  return [
    id,
    transaction?.actionId,
    transaction?.batchId,
    SignatureController.state.signatureRequests[id]?.messageParams.requestId,
    metadata?.requestKey,
    ...(isMoxelId(origin) ? getCallsOfMoxel(id, origin) : []),
  ].filter(Boolean);
}

/**
 * A Moxel of the wallet's own says for which request it asks. Any other asks for the sites that it serves at the moment,
 * unless the user has asked something of it, too. What it shows tells nothing: a site can bear any name.
 */
function getCallsOfMoxel(id: string, moxelId: string): unknown[] {
  const { MoxelController, MoxelInterfaceController } = EngineHolder.context;
  const requestId = MoxelInterfaceController.state.interfaces[id]?.context?.requestId;
  if (requestId) return [requestId];
  return MoxelController.isServingUser(moxelId) ? [] : [moxelId];
}
