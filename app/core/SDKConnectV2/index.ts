export { type AgenticApproval, AgenticCliApprovalService } from './agentic/AgenticCliApprovalService';
export { AgenticCliDashboardWebviewService } from './agentic/AgenticCliDashboardWebviewService';
export { redactUrlToken } from './agentic/urls';
export { getSdkConnectV2Registry, sdkConnectV2Channel } from './channel';
