import { Button, Dialog, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { AccountSelectorSelectorsIDs as ids } from './qr/testIds';

type ForgetDeviceDialogProps = { accountNames: readonly string[]; onForget(): void; onDismiss(): void };

/**
 * Asks for confirmation and names the accounts that will be removed: some may belong to another device of the same
 * kind.
 */
export function ForgetDeviceDialog({ accountNames, onForget, onDismiss }: ForgetDeviceDialogProps) {
  const tw = useTailwind();
  const name = accountNames.join(getPunctuation().comma);
  return (
    <Dialog
      title={strings('multichain_accounts.delete_account.question', { name })}
      description={strings('qr_hardware.accounts.forget_description')}
      onDismiss={onDismiss}
    >
      <View style={tw('gap-3')}>
        <Button isFullWidth isDanger onPress={onForget} testID={ids.FORGET_CONFIRM_BUTTON}>
          {strings('qr_hardware.accounts.forget')}
        </Button>
        <Button isFullWidth variant="secondary" onPress={onDismiss}>
          {strings('controls.cancel')}
        </Button>
      </View>
    </Dialog>
  );
}
