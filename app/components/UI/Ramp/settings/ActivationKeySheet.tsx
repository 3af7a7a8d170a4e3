import { type BottomSheetRef, Button, ButtonRow, Input, useTailwind } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { addActivationKey, removeActivationKey, updateActivationKey } from '~/actions/fiatOrders';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { useThunkDispatch } from '~/hooks/useThunkDispatch';
import { strings } from '~/locales/i18n';
import type { ActivationKey } from '~/reducers/fiatOrders/types';

type ActivationKeySheetProps = {
  /** The key to edit; undefined for a new one. */
  edited: ActivationKey | undefined;
  onClose(): void;
};

/** Adds or edits an activation key. The sheet fills its parent. */
export function ActivationKeySheet({ edited, onClose }: ActivationKeySheetProps) {
  const tw = useTailwind();
  const dispatch = useThunkDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const [key, setKey] = useState(edited?.key ?? '');
  const [label, setLabel] = useState(edited?.label ?? '');

  const save = () => {
    const trimmed = { key: key.trim(), label: label.trim() };
    if (edited?.key !== trimmed.key) {
      if (edited) dispatch(removeActivationKey(edited.key));
      dispatch(addActivationKey(trimmed.key, trimmed.label));
    }
    if (edited) dispatch(updateActivationKey({ ...trimmed, active: edited.active }));
    sheet.current?.onCloseBottomSheet();
  };
  const title = edited
    ? 'app_settings.fiat_on_ramp.edit_activation_key'
    : 'app_settings.fiat_on_ramp.add_activation_key';
  const [labelText, keyText] = [strings('app_settings.fiat_on_ramp.label'), strings('app_settings.fiat_on_ramp.key')];
  return (
    <TitledSheet
      ref={sheet}
      title={strings(title)}
      onClose={onClose}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('controls.cancel')}
          </Button>
          <Button isFullWidth isDisabled={!key.trim()} onPress={save}>
            {strings('app_settings.fiat_on_ramp.save')}
          </Button>
        </ButtonRow>
      }
    >
      <View style={tw('gap-4')}>
        <LabeledField label={keyText}>
          <Input
            accessibilityLabel={keyText}
            value={key}
            onChangeText={setKey}
            autoCapitalize="none"
            autoCorrect={false}
          />
        </LabeledField>
        <LabeledField label={labelText}>
          <Input accessibilityLabel={labelText} value={label} onChangeText={setLabel} />
        </LabeledField>
      </View>
    </TitledSheet>
  );
}
