import { Button, ButtonRow, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { SDKSelectorsIDs as ids } from './testIds';

/** The buttons of a sheet that confirms a removal. */
export function SheetActionView({ onCancel, onConfirm }: { onCancel: () => void; onConfirm: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('py-2')}>
      <ButtonRow>
        <Button variant="secondary" isFullWidth onPress={onCancel}>
          {strings('sdk.disconnect.cancel')}
        </Button>
        <Button isDanger isFullWidth onPress={onConfirm} testID={ids.DISCONNECT_BUTTON}>
          {strings('sdk.disconnect.confirm')}
        </Button>
      </ButtonRow>
    </View>
  );
}
