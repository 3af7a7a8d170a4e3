import { openRelay, showConnectionError } from '~/core/RelaySessions';
import { connectionsChanged, describeClaim } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { showAlert } from '~/util/alert';
import { closeSheet } from '~/util/navigation/closeSheet';
import type { Connection, ConnectionLine } from './Connection';
import { RELAY_NAME } from './constants';

const { MODAL, SHEET } = RouteNames;

/** The parts of the app that connections need. */
export class HostApplicationAdapter {
  #connecting: Connection | undefined;

  openLine(url: string): Promise<ConnectionLine> {
    return openRelay({ name: RELAY_NAME, url });
  }

  /** The list itself is read from the registry each time. */
  syncConnectionList(_connections: Connection[]): void {
    connectionsChanged();
  }

  showOtp(connection: Connection, { otp, deadline }: { otp: string; deadline: number }): void {
    this.#connecting = connection;
    const dappName = describeClaim(connection.info.metadata.dapp);
    NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: SHEET.SDK_CONNECT_V2_OTP,
      params: { otp, dappName, deadline },
    } as never);
  }

  hideOtp(connection: Connection): void {
    if (this.#connecting !== connection) return;
    this.#connecting = undefined;
    closeSheet(SHEET.SDK_CONNECT_V2_OTP);
  }

  /** The user has closed the sheet with the code, which cancels the connection. */
  async cancelOtp(): Promise<void> {
    const connection = this.#connecting;
    this.#connecting = undefined;
    await connection?.disconnect();
  }

  showLoading(): void {
    NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.SDK_LOADING } as never);
  }

  hideLoading(): void {
    closeSheet(SHEET.SDK_LOADING);
  }

  showNotFoundError(): void {
    showAlert({
      title: strings('sdk_connect_v2.not_found.title'),
      message: strings('sdk_connect_v2.not_found.description'),
    });
  }

  showConnectionError(error: unknown): void {
    showConnectionError(error);
  }
}
