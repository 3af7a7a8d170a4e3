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
  /** `channelId` is the connection's id. Without an account, all accounts are disconnected. */
  [names.SHEET.SDK_DISCONNECT]: {
    channelId: string;
    account?: string;
    accountsLength: number;
    dapp: string;
    isV2: boolean;
  };
  /** `dashboardToken` is only the key under which the token was handed over. */
  [names.AGENTIC_CLI_DASHBOARD]: { dashboardUrl: string; dashboardToken: string; requestId: string };
  /** The parameters contain only the key under which the signature was handed over. */
  [names.AGENTIC_CLI_APPROVAL.CONFIRM]: {
    projectId: string;
    approvalId: string;
    rudedSignature?: string;
    operationType?: string;
    subjectId?: string;
  };
};

export const remoteDappsRouteNames: AreaRoutes<typeof names, Params> = { names };
