export { type AgenticApproval, AgenticCliApprovalService } from './agentic/AgenticCliApprovalService';
export { AgenticCliDashboardWebviewService } from './agentic/AgenticCliDashboardWebviewService';
export { subscribeCliLoginPushNudge } from './agentic/pushNudge';
export { redactUrlToken } from './agentic/urls';
export { getSdkConnectV2Registry, sdkConnectV2Channel } from './channel';
