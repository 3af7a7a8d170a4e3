import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { type RemoteChannel, RemoteTransport } from '~/core/RemoteConnections';
import { getSdkConnectV2Registry } from '~/core/SDKConnectV2';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { SDK_SHEETS } from './routes';
import { SDKSelectorsIDs as ids, SDKConnectV2OtpModalSelectors as OtpIDs } from './testIds';

const { MODAL, SHEET } = RouteNames;
const openSheet = <Name extends keyof RouteParams & string>(screen: Name, params: RouteParams[Name]) =>
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen, params } as never);
const currentRoute = () => NavigationHolder.navigation?.getCurrentRoute()?.name;

it('shows the code in two groups, and cancels the connection when the sheet closes', async () => {
  await renderFeature({ sheets: SDK_SHEETS });
  const cancelOtp = vi.spyOn(getSdkConnectV2Registry().hostapp, 'cancelOtp');
  openSheet(SHEET.SDK_CONNECT_V2_OTP, { otp: '048213', dappName: 'harbor.example', deadline: Date.now() + 90_000 });
  await expect.element(page.getByTestId(OtpIDs.OTP_CODE)).toHaveTextContent('048 213');
  await expect.element(page.getByTestId(OtpIDs.COUNTDOWN)).toHaveTextContent(/\d+ s left/);
  await page.getByTestId(OtpIDs.CLOSE_BUTTON).click();
  await vi.waitFor(() => expect(cancelOtp).toHaveBeenCalledOnce());
  await vi.waitFor(() => expect(currentRoute()).not.toBe(SHEET.SDK_CONNECT_V2_OTP));
});

it('disconnects only the app that the sheet names', async () => {
  const [meant, other] = [crypto.randomUUID(), crypto.randomUUID()];
  const disconnect = vi.fn(async () => undefined);
  const channel: RemoteChannel = {
    transport: RemoteTransport.QXConnect,
    start: async () => undefined,
    list: () => [other, meant].map((id) => ({ id, subject: id, claim: { name: 'Harbor' } })),
    disconnect,
    reset: async () => undefined,
  };
  await renderFeature({ sheets: SDK_SHEETS, tables: { remote: () => ({ channels: { played: () => channel } }) } });
  openSheet(SHEET.SDK_DISCONNECT, { channelId: meant, accountsLength: 0, dapp: 'Harbor', isV2: true });
  await page.getByTestId(ids.DISCONNECT_BUTTON).click();
  await vi.waitFor(() => expect(disconnect.mock.calls).toEqual([[meant]]));
  await vi.waitFor(() => expect(currentRoute()).not.toBe(SHEET.SDK_DISCONNECT));
});
