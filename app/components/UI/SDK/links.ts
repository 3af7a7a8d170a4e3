import type { LinkHandler } from '~/core/DeeplinkManager';
import { executeDeeplinkIntent } from '~/core/DeeplinkManager';
import { AgenticCliApprovalService, getSdkConnectV2Registry } from '~/core/SDKConnectV2';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { handOverSecret } from '~/util/secretHandover';
import { openSdkLink } from './openSdkLink';

/** Handles links with which another app or device requests a connection. */
export const connectLink: LinkHandler = {
  destination: () => strings('sdk_connect_v2.link_destination'),
  async open({ actionPath, params, origin }) {
    if (!/^\/mwp(\W|$)/.test(actionPath)) return openSdkLink({ params, origin });
    const registry = getSdkConnectV2Registry();
    await registry.handleMwpDeeplink(`${registry.DEEPLINK_PREFIX}${actionPath.replace(/^\/mwp/, '')}`);
  },
};

/** Handles links of an app that is already connected, or that communicates only through links. */
export const sdkLink: LinkHandler = {
  destination: () => strings('sdk_connect_v2.link_destination'),
  open: openSdkLink,
};

export const agenticApprovalLink: LinkHandler = {
  destination: () => strings('sdk_connect_v2.approval_destination'),
  open: ({ actionPath }) => handleAgenticCliApproval({ actionPath }),
};

function handleAgenticCliApproval({ actionPath }: { actionPath: string }): Promise<void> | undefined {
  const { projectId, approvalId, rudedSignature, operationType, subjectId } =
    AgenticCliApprovalService.parseDeeplinkQuery(actionPath);
  if (!projectId || !approvalId) {
    AppLogger.error(new Error('handleAgenticCliApproval: missing projectId or approvalId param'));
    throw new Error('The link names nothing to approve');
  }
  const signature = AgenticCliApprovalService.decodeDeeplinkParam(rudedSignature);
  const params = {
    projectId,
    approvalId,
    operationType,
    subjectId,
    // Pass a handle instead of the signature: route parameters are stored.
    rudedSignature: signature && handOverSecret(signature),
  };
  return executeDeeplinkIntent({
    target: { type: 'main-stack', routeName: RouteNames.AGENTIC_CLI_APPROVAL.CONFIRM, params },
  });
}
