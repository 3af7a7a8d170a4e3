import { executeDeeplinkIntent, type LinkHandler, type OpenedLink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { AgenticCliApprovalService, getSdkConnectV2Registry } from '~/core/SDKConnectV2';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { handOverSecret } from '~/util/secretHandover';
import { openSdkLink } from './openSdkLink';

type AppLink = Pick<OpenedLink, 'actionPath' | 'params'>;

const isOfSecondVersion = ({ actionPath }: AppLink) => /^\/mwp(\W|$)/.test(actionPath);

/**
 * With the id of a session, a link connects to nothing. The id is read as `handleMwpDeeplink` reads it: `params` can
 * contain one where that finds none, and then connects.
 */
const hasSessionId = ({ actionPath }: AppLink) =>
  Boolean(new URL(actionPath, 'https://link.invalid').searchParams.get('id'));

/** The links of a connected app bring the wallet to the front, or a request that the user answers there. */
const isOfConnectedApp = ({ params: { channelId } }: AppLink) =>
  channelId !== '' && EngineHolder.isRunning && EngineHolder.context.PermissionController.hasPermissions(channelId);

/** Handles links with which another app or device requests a connection. */
export const connectLink: LinkHandler = {
  destination: () => strings('sdk_connect_v2.link_destination'),
  asksAgain: (link) => (isOfSecondVersion(link) ? hasSessionId(link) : isOfConnectedApp(link)),
  async open({ actionPath, params, origin }) {
    if (!isOfSecondVersion({ actionPath, params })) return openSdkLink({ params, origin });
    const registry = getSdkConnectV2Registry();
    await registry.handleMwpDeeplink(`${registry.DEEPLINK_PREFIX}${actionPath.replace(/^\/mwp/, '')}`);
  },
};

/** Handles links of an app that is already connected, or that communicates only through links. */
export const sdkLink: LinkHandler = {
  destination: () => strings('sdk_connect_v2.link_destination'),
  asksAgain: isOfConnectedApp,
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
