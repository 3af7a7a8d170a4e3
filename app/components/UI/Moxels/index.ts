export { InstallMoxelApproval } from './approvals/InstallMoxelApproval';
export { MoxelAccountCustomNameApproval } from './approvals/MoxelAccountCustomNameApproval';
export { MoxelDialogApproval } from './approvals/MoxelDialogApproval';
export { MoxelInsights } from './insights/MoxelInsights';
export { useMoxelInsightAlerts } from './insights/useMoxelInsightAlerts';
export { moxelNameLookUp } from './moxelNameLookUp';
