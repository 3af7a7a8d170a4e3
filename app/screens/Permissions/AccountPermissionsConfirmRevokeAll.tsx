import { type BottomSheetRef, Button, ButtonRow, Text, TextColor, toast } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { ConnectedAccountsSelectorsIDs as ids } from '~/components/UI/PermissionsSummary/testIds';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { useSite } from './useSite';

export function AccountPermissionsConfirmRevokeAll() {
  const closeScreen = useCloseScreen();
  const { origin = '' } =
    useParams<RouteParams[typeof RouteNames.SHEET.REVOKE_ALL_ACCOUNT_PERMISSIONS]>().hostInfo.metadata;
  const { name } = useSite(origin);
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();

  function revoke(): void {
    EngineHolder.context.PermissionController.revokeAllPermissions(origin);
    toast({ title: strings('toast.disconnected', { site: name }) });
    close();
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('permissions.disconnect_title')}
      onClose={closeScreen}
      footer={
        <ButtonRow>
          <Button variant="secondary" isFullWidth onPress={close}>
            {strings('permissions.cancel')}
          </Button>
          <Button isDanger isFullWidth onPress={revoke} testID={ids.DISCONNECT}>
            {strings('permissions.disconnect')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('permissions.disconnect_description', { site: name })}</Text>
    </TitledSheet>
  );
}
