import { type BottomSheetRef, Text, TextColor, ToastSeverity, toast } from '@nembra/design-system';
import { type Hex, renderShortAddress } from '@nembra/primitives';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { removePermittedAccounts } from '~/core/Permissions';
import { RemoteConnections } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { SheetActionView } from './SheetActionView';

/** Disconnects a remote app, or removes one account from it, after a confirmation. */
export function SDKDisconnectModal() {
  const sheet = useRef<BottomSheetRef>(null);
  const { channelId, account, accountsLength, dapp } = useParams<RouteParams[typeof RouteNames.SHEET.SDK_DISCONNECT]>();
  const close = () => sheet.current?.onCloseBottomSheet();
  const isOne = accountsLength <= 1;

  async function disconnect(): Promise<void> {
    try {
      const connection = RemoteConnections.list().find(({ id }) => id === channelId);
      if (connection && account) removePermittedAccounts(connection.subject, [account as Hex]);
      else {
        if (connection) await RemoteConnections.disconnect(connection);
        toast({ title: strings('sdk.disconnect.done', { app: dapp }) });
      }
      close();
    } catch (error) {
      AppLogger.error(error, 'A remote app could not be disconnected');
      toast({ title: strings('sdk.disconnect.failed'), severity: ToastSeverity.Danger });
    }
  }

  return (
    <TitledSheet
      ref={sheet}
      title={account ? strings('sdk.disconnect.title_account') : strings('sdk.disconnect.title', { app: dapp })}
      onClose={useCloseScreen()}
      footer={<SheetActionView onCancel={close} onConfirm={() => void disconnect()} />}
    >
      <Text color={TextColor.TextAlternative}>
        {account
          ? strings('sdk.disconnect.description_account', { app: dapp, account: renderShortAddress(account) })
          : isOne
            ? strings('sdk.disconnect.description_one')
            : strings('sdk.disconnect.description_many', { count: accountsLength })}
      </Text>
    </TitledSheet>
  );
}
