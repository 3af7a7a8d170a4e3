import { type ApprovalRequest, isObject, requestClearedError } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Takes away what waits for the user and meets the condition. */
export function clearApprovals(isMeant: (approval: ApprovalRequest) => boolean): void {
  // A Moxel's connection may end with the Engine, and its approvals have ended with that.
  if (!EngineHolder.isRunning) return;
  const { ApprovalController } = EngineHolder.context;
  for (const approval of Object.values(ApprovalController.state.pendingApprovals)) {
    if (!isMeant(approval)) continue;
    try {
      ApprovalController.rejectRequest(approval.id, requestClearedError());
    } catch {
      // It has been answered, and only its result is awaited.
    }
  }
}

/** Two remote apps may claim one name, and then share an origin: only the channel tells whose a request is. */
export function isOfChannel({ requestData }: ApprovalRequest, channelId: string | undefined): boolean {
  const pageMeta = isObject(requestData) ? requestData.pageMeta : undefined;
  return channelId === undefined || (isObject(pageMeta) && pageMeta.channelId === channelId);
}
