import {
  BannerAlert,
  type BottomSheetRef,
  Button,
  ButtonIcon,
  ButtonRow,
  Input,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { type Hex, toHex } from '@nembra/primitives';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ConfirmationSheet } from './ConfirmationSheet';

export type NonceEditorProps = {
  nonce: number;
  suggestedNonce?: number;
  /** Called with `undefined` when the user keeps the suggested nonce. */
  onSave: (nonce: Hex | undefined) => void;
};

export function NonceEditor({ nonce, suggestedNonce, onSave }: NonceEditorProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [typed, setTyped] = useState(String(nonce));
  const chosen = /^\d{1,9}$/.test(typed) ? Number(typed) : undefined;
  const step = (by: number) => setTyped(String(Math.max(0, (chosen ?? nonce) + by)));
  const close = () => sheet.current?.onCloseBottomSheet();
  const save = () => {
    onSave(chosen === undefined || chosen === suggestedNonce ? undefined : toHex(chosen));
    close();
  };
  const offset = chosen === undefined || suggestedNonce === undefined ? 0 : chosen - suggestedNonce;

  return (
    <ConfirmationSheet ref={sheet} title={strings('confirm.nonce.label')}>
      <View style={tw('gap-4')}>
        <Text color={TextColor.TextAlternative}>{strings('confirm.nonce.description')}</Text>
        <View style={tw('flex-row items-center gap-4')}>
          <ButtonIcon iconName="Minus" accessibilityLabel={strings('confirm.nonce.lower')} onPress={() => step(-1)} />
          <Input
            value={typed}
            onChangeText={setTyped}
            keyboardType="number-pad"
            accessibilityLabel={strings('confirm.nonce.label')}
            isError={chosen === undefined}
            textVariant={TextVariant.HeadingLg}
            twClassName="flex-1"
            inputStyle={{ textAlign: 'center' }}
          />
          <ButtonIcon iconName="Add" accessibilityLabel={strings('confirm.nonce.raise')} onPress={() => step(1)} />
        </View>
        {suggestedNonce === undefined ? null : (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
            {strings('confirm.nonce.suggested', { nonce: suggestedNonce })}
          </Text>
        )}
        {offset === 0 ? null : (
          <BannerAlert
            severity="warning"
            description={strings(offset < 0 ? 'confirm.nonce.too_low' : 'confirm.nonce.too_high')}
          />
        )}
        <ButtonRow>
          <Button size="lg" variant="secondary" isFullWidth onPress={close}>
            {strings('confirm.cancel')}
          </Button>
          <Button size="lg" isFullWidth isDisabled={chosen === undefined} onPress={save}>
            {strings('confirm.save')}
          </Button>
        </ButtonRow>
      </View>
    </ConfirmationSheet>
  );
}
