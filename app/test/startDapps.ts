import { Caip25CaveatType, Caip25EndowmentPermissionName, toCaip25Permission } from '@nembra/caip25';
import type { ProviderMessage } from '@nembra/page-provider';
import type { PermissionsRequest } from '@nembra/permission-controller';
import { ApprovalType, type CaipAccountId, type Hex, providerErrors } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { openPage } from './openPage';
import { startAppWorld } from './startAppWorld';

type Answer = 'accept' | 'reject' | 'leave';

/**
 * Starts a wallet without screens, with a simulated user and pages that connect to it. Use the modules that this
 * returns: if a test imported them at the top, they would read the build settings too early and use other back ends.
 */
export async function startDapps() {
  const {
    world,
    chains: [chain],
  } = await startAppWorld(1);
  const { startSignedInWallet } = await import('./startWallet');
  const { Engine } = await import('~/core/Engine');
  const { BackgroundBridge } = await import('~/core/BackgroundBridge');
  const { getRpcMethodMiddleware } = await import('~/core/RPCMethods');
  const { Authentication } = await import('~/core/Authentication');
  const permissions = await import('~/core/Permissions');
  const wallet = await startSignedInWallet();
  const address: Hex = testWallets.funded.addresses[0];
  const user = { answer: 'accept' as Answer, accounts: [address], chains: ['eip155:1'], asked: [] as string[] };

  const seen = new Set<string>();
  Engine.controllerMessenger.subscribe('ApprovalController:stateChange', ({ pendingApprovals }) => {
    for (const { id, type, requestData } of Object.values(pendingApprovals)) {
      if (seen.has(id)) continue;
      seen.add(id);
      user.asked.push(type);
      if (user.answer !== 'leave') setTimeout(() => answer(id, type, requestData as unknown as PermissionsRequest), 5);
    }
  });

  async function answer(id: string, type: string, request: PermissionsRequest): Promise<void> {
    const { ApprovalController, PermissionController } = Engine.context;
    if (!ApprovalController.hasRequest({ id })) return;
    if (user.answer === 'reject') return ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
    if (type !== ApprovalType.RequestPermissions) {
      const value = type === ApprovalType.ShowNameMoxelAccount ? { success: true } : undefined;
      await ApprovalController.acceptRequest(id, value, { waitForResult: true }).catch(() => undefined);
      return;
    }
    const asked = request.permissions[Caip25EndowmentPermissionName]?.caveats?.find(
      ({ type: caveatType }) => caveatType === Caip25CaveatType,
    )?.value as { isMultichainOrigin: boolean; sessionProperties: Record<string, never>; optionalScopes: object };
    const scopes = request.metadata.isIncremental ? Object.keys(asked.optionalScopes) : user.chains;
    const permissions = toCaip25Permission({
      ...asked,
      requiredScopes: {},
      optionalScopes: Object.fromEntries(
        scopes.map((scope) => [
          scope,
          { accounts: user.accounts.map((account): CaipAccountId => `${scope}:${account}` as CaipAccountId) },
        ]),
      ),
    });
    await PermissionController.acceptPermissionsRequest({ ...request, permissions });
  }

  /** Opens a page in its own tab. */
  function open(origin: string, { isTabActive }: { isTabActive?: () => boolean } = {}) {
    const text = (current: string) => ({ current });
    const bridge = new BackgroundBridge({
      url: `${origin}/market?day=1`,
      webview: { injectScript: (script) => page.run(script) },
      isTabActive,
      getRpcMethodMiddleware: ({ getProviderState }) =>
        getRpcMethodMiddleware({
          hostname: origin,
          getProviderState,
          url: text(`${origin}/market?day=1`),
          title: text('Harbor'),
          icon: text(''),
          analytics: {},
        }),
    });
    const page = openPage(origin, (data) => {
      const message = JSON.parse(data) as ProviderMessage;
      queueMicrotask(() => bridge.onMessage(message));
    });
    return { bridge, page, provider: page.window.ethereum };
  }

  return {
    world,
    wallet,
    user,
    Engine,
    Authentication,
    permissions,
    address,
    open,
    chain,
    async stop() {
      await wallet.stop();
      await world.stop();
    },
  };
}
