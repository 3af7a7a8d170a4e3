export { InstallMoxelApproval } from './approvals/InstallMoxelApproval';
export { MoxelAccountCustomNameApproval } from './approvals/MoxelAccountCustomNameApproval';
export { MoxelDialogApproval } from './approvals/MoxelDialogApproval';
