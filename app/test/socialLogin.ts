import { controlWorld } from 'local-world/control';
import { expect } from 'vitest';
import { Engine } from '~/core/Engine';
import { socialLoginSettings } from '~/platform/build-settings';

/** Makes wallets that are started later use the social login services of a test's own local back ends. */
export function pointSocialLoginsTo(worldUrl: string): void {
  Object.assign(socialLoginSettings, {
    authServerUrl: `${worldUrl}/social-auth`,
    keyNodeUrls: [1, 2, 3].map((node) => `${worldUrl}/key-network/nodes/${node}`),
    backupStoreUrl: `${worldUrl}/key-network/store`,
  });
}

/** Simulates the result of a provider's login. */
export async function logInSocially(worldUrl: string, userId: string): Promise<{ isNewUser: boolean }> {
  const identity = { userId, connectionId: 'google-android', group: 'google' };
  const tokens = await controlWorld(worldUrl).run('social-auth', 'openSession', identity);
  return Engine.context.SeedlessOnboardingController.authenticate({
    idTokens: [tokens.id_token],
    authConnection: 'google',
    authConnectionId: identity.connectionId,
    groupedAuthConnectionId: identity.group,
    userId,
    socialLoginEmail: 'ada@example.com',
    refreshToken: tokens.refresh_token,
    revokeToken: tokens.revoke_token,
    accessToken: tokens.access_token,
    metadataAccessToken: tokens.metadata_access_token,
  });
}

/** Waits until the tokens of this phone's social login have expired. Those that it gets later live as long as usual. */
export async function letSocialTokensExpire(worldUrl: string): Promise<void> {
  const control = controlWorld(worldUrl);
  const { SeedlessOnboardingController } = Engine.context;
  await control.setScenario('social-auth', 'brief-tokens');
  await SeedlessOnboardingController.refreshAuthTokens();
  await control.setScenario('social-auth', 'normal');
  await expect.poll(() => SeedlessOnboardingController.checkMetadataAccessTokenExpired()).toBe(true);
}
