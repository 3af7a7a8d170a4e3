import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AgenticCliApproval } from './AgenticCliApproval';
import { AgenticCliDashboardWebview } from './AgenticCliDashboardWebview';
import { ConnectionDetails } from './ConnectionDetails';
import { ReturnToAppNotification } from './ReturnToAppNotification';
import { SDKConnectV2OtpModal } from './SDKConnectV2OtpModal';
import { SDKDisconnectModal } from './SDKDisconnectModal';
import { SDKFeedbackModal } from './SDKFeedbackModal';
import { SDKLoadingModal } from './SDKLoadingModal';

const { AGENTIC_CLI_APPROVAL, AGENTIC_CLI_DASHBOARD, SDK, SHEET } = RouteNames;

export const SDK_SHEETS: ScreenTable = {
  [SHEET.CONNECTION_DETAILS]: { getComponent: () => ConnectionDetails },
  [SHEET.SDK_CONNECT_V2_OTP]: { getComponent: () => SDKConnectV2OtpModal },
  [SHEET.SDK_DISCONNECT]: { getComponent: () => SDKDisconnectModal },
  [SHEET.SDK_FEEDBACK]: { getComponent: () => SDKFeedbackModal },
  [SHEET.SDK_LOADING]: { getComponent: () => SDKLoadingModal },
  [SDK.RETURN_TO_DAPP_NOTIFICATION]: { getComponent: () => ReturnToAppNotification },
};

export const SDK_SCREENS: ScreenTable = {
  [AGENTIC_CLI_APPROVAL.CONFIRM]: { getComponent: () => AgenticCliApproval },
  [AGENTIC_CLI_DASHBOARD]: { getComponent: () => AgenticCliDashboardWebview },
};
