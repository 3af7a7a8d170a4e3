import type { AreaRoutes } from './AreaRoutes';

const names = {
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
};

export const remoteDappsRouteNames: AreaRoutes<typeof names, Params> = { names };
