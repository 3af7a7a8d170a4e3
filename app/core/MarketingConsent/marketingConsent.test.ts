/*
 * Tests the marketing consent against a local world whose social login server can be switched
 * between failing and normal. The login and the wallet are set up once, so the tests share one
 * store and one server, and each begins by setting the choice it starts from. They then compare
 * the choice on the phone with the one at the server. A test that switches to failing must switch
 * back, or the following tests cannot reach the server.
 */
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { AuthenticationType } from '~/constants/authentication';
import { Authentication } from '~/core/Authentication';
import { EngineService } from '~/core/EngineService';
import { oauthService } from '~/core/OAuthService';
import { clearPhone } from '~/test/clearPhone';
import { logInSocially, pointSocialLoginsTo } from '~/test/socialLogin';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { refreshMarketingConsent, setMarketingConsent, withdrawMarketingConsent } from './index';

let world: LocalWorld;
let wallet: StartedWallet;

beforeAll(async () => {
  world = await startLocalWorld();
  pointSocialLoginsTo(world.url);
  await clearPhone();
  wallet = await startWallet();
  // Without a social login, setMarketingConsent would stop after storing the choice, and nothing
  // would be sent.
  await logInSocially(world.url, 'ada');
  await Authentication.newWalletAndKeychain('correct horse', {
    currentAuthType: AuthenticationType.PASSWORD,
    oauth2Login: true,
  });
  EngineService.flushState();
});
afterAll(async () => {
  await wallet.stop();
  await world.stop();
});

const stored = () => wallet.store.getState().security.dataCollectionForMarketing;
/**
 * Asks the server directly, because refreshMarketingConsent could send or adopt a choice and so
 * change what is being checked.
 */
const atServer = async () => (await oauthService.getMarketingOptInStatus()).is_opt_in;

it('keeps a refusal that did not reach the server, and sends it at the next visit', async () => {
  const control = controlWorld(world.url);
  await setMarketingConsent(true);
  expect(await atServer()).toBe(true);

  await control.setScenario('social-auth', 'failing');
  await expect(setMarketingConsent(false)).rejects.toThrow();
  // The refusal is still marked as unsent, so this tries to send it again instead of adopting the
  // server's old consent. The failure is logged, not thrown.
  await refreshMarketingConsent();
  expect(stored()).toBe(false);
  await control.setScenario('social-auth', 'normal');
  await refreshMarketingConsent();
  expect([stored(), await atServer()]).toEqual([false, false]);

  await control.setScenario('social-auth', 'failing');
  await expect(setMarketingConsent(true, { mustReachServer: true })).rejects.toThrow();
  expect(stored()).toBe(false);
  await control.setScenario('social-auth', 'normal');
});

it('still sends a refusal to the server when a later consent does not reach it either', async () => {
  const control = controlWorld(world.url);
  await setMarketingConsent(true);
  await control.setScenario('social-auth', 'failing');
  await expect(withdrawMarketingConsent()).rejects.toThrow();
  // Restores the refusal together with its unsent mark. Without the mark, the refresh below would
  // adopt the true that the server still holds.
  await expect(setMarketingConsent(true, { mustReachServer: true })).rejects.toThrow();
  await control.setScenario('social-auth', 'normal');
  await refreshMarketingConsent();
  expect([stored(), await atServer()]).toEqual([false, false]);
});

it('returns to a refusal when neither a consent nor its withdrawal reaches the server', async () => {
  const control = controlWorld(world.url);
  await setMarketingConsent(false);
  await control.setScenario('social-auth', 'failing');
  // Both calls store their choice before either request has failed. The first remembers the
  // earlier refusal, and the second keeps that memory instead of the true it finds. As the
  // restored choice equals the last one, the mark stays and the refresh sends false.
  await Promise.allSettled([true, false].map((isGiven) => setMarketingConsent(isGiven, { mustReachServer: true })));
  await control.setScenario('social-auth', 'normal');
  await refreshMarketingConsent();
  expect([stored(), await atServer()]).toEqual([false, false]);
});

it('adopts a choice from another device, but no answer that is older than the choice made here', async () => {
  await setMarketingConsent(false);
  await oauthService.updateMarketingOptInStatus(true);
  // Not awaited on purpose: the refresh has already noted the number of choices when the next line
  // raises it, so its answer, true, is dropped.
  const refreshed = refreshMarketingConsent();
  await setMarketingConsent(false);
  await refreshed;
  expect([stored(), await atServer()]).toEqual([false, false]);

  await oauthService.updateMarketingOptInStatus(true);
  await refreshMarketingConsent();
  expect(stored()).toBe(true);
});

it('also withdraws a consent that only the server knows, while it is still being requested', async () => {
  await setMarketingConsent(false);
  await oauthService.updateMarketingOptInStatus(true);
  const refreshed = refreshMarketingConsent();
  // The phone already holds false, so the withdrawal is sent only because there is a social login.
  await withdrawMarketingConsent();
  await refreshed;
  expect([stored(), await atServer()]).toEqual([false, false]);
});
