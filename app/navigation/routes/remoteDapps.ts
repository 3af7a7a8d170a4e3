import type { AreaRoutes } from './AreaRoutes';

const names = {
  AGENTIC_CLI_DASHBOARD: 'AgenticCliDashboard',
  AGENTIC_CLI_APPROVAL: {
    CONFIRM: 'AgenticCliApprovalConfirm',
  },
  SDK: {
    RETURN_TO_DAPP_NOTIFICATION: 'SdkReturnToDappNotification',
  },
  SHEET: {
    SDK_CONNECT_V2_OTP: 'SheetSdkConnectV2Otp',
    SDK_DISCONNECT: 'SheetSdkDisconnect',
    SDK_FEEDBACK: 'SheetSdkFeedback',
    SDK_LOADING: 'SheetSdkLoading',
  },
} as const;

type Params = {
  [names.SHEET.SDK_CONNECT_V2_OTP]: { otp: string; dappName: string; deadline: number };
  /** `channelId` is the connection's id. Without an account, all are meant. */
  [names.SHEET.SDK_DISCONNECT]: {
    channelId: string;
    account?: string;
    accountsLength: number;
    dapp: string;
    isV2: boolean;
  };
  /** The token is handed over under a key. */
  [names.AGENTIC_CLI_DASHBOARD]: { dashboardUrl: string; dashboardToken: string; requestId: string };
  /** The signature is handed over under a key. */
  [names.AGENTIC_CLI_APPROVAL.CONFIRM]: {
    projectId: string;
    approvalId: string;
    rudedSignature?: string;
    operationType?: string;
    subjectId?: string;
  };
};

export const remoteDappsRouteNames: AreaRoutes<typeof names, Params> = { names };
