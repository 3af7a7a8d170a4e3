import { type ApprovalRequest, isObject, requestClearedError } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Rejects the pending approvals that meet the condition. */
export function clearApprovals(isMeant: (approval: ApprovalRequest) => boolean): void {
  // A Moxel's connection may end after the Engine, whose approvals have ended with it.
  if (!EngineHolder.isRunning) return;
  const { ApprovalController } = EngineHolder.context;
  for (const approval of Object.values(ApprovalController.state.pendingApprovals)) {
    if (!isMeant(approval)) continue;
    try {
      ApprovalController.rejectRequest(approval.id, requestClearedError());
    } catch {
      // The approval was already answered, and only its result is pending.
    }
  }
}

/** Two remote apps may claim the same name and so share an origin. Only the channel tells their requests apart. */
export function isOfChannel({ requestData }: ApprovalRequest, channelId: string | undefined): boolean {
  const pageMeta = isObject(requestData) ? requestData.pageMeta : undefined;
  return channelId === undefined || (isObject(pageMeta) && pageMeta.channelId === channelId);
}
