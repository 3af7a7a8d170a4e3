import { type ApprovalRequest, requestClearedError } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Takes away what waits for the user and meets the condition. */
export function clearApprovals(isMeant: (approval: ApprovalRequest) => boolean): void {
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
