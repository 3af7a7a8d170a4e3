import { Button, Dialog, toast, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import {
  selectSelectedAccountGroup,
  selectSelectedAccountGroupEvmInternalAccount,
} from '~/selectors/accountTreeController';
import { Setting } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { AdvancedViewSelectorsIDs as ids } from '../testIds';

/** Clears the selected account's transaction records, except those of payments and trades whose money is on its way. */
export function ResetAccountSetting() {
  const tw = useTailwind();
  const show = useShowOverlay();
  const name = useSelector(selectSelectedAccountGroup)?.metadata.name ?? '';
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  if (!address) return null;

  const ask = () =>
    show((close) => (
      <Dialog
        title={strings('app_settings.reset_account_modal_title', { name })}
        description={strings('app_settings.reset_account_modal_message')}
        onDismiss={close}
      >
        <View style={tw('gap-3')}>
          <Button
            isFullWidth
            testID={ids.RESET_ACCOUNT_CONFIRM_BUTTON}
            isDanger
            onPress={() => {
              const { BridgeStatusController, TransactionController } = EngineHolder.context;
              const keptIds = BridgeStatusController.listUnderWay(address);
              TransactionController.wipeTransactions({ address, keepsSubmitted: true, keptIds });
              BridgeStatusController.wipeAccount(address);
              close();
              toast({ title: strings('app_settings.reset_account_done', { name }), severity: 'success' });
            }}
          >
            {strings('app_settings.reset_account_confirm_button')}
          </Button>
          <Button isFullWidth variant="secondary" onPress={close}>
            {strings('controls.cancel')}
          </Button>
        </View>
      </Dialog>
    ));

  return (
    <Setting title={strings('app_settings.reset_account')} description={strings('app_settings.reset_desc')}>
      <Button isFullWidth variant="secondary" size="md" onPress={ask}>
        {strings('app_settings.reset_account_button')}
      </Button>
    </Setting>
  );
}
