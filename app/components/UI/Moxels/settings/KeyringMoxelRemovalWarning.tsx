/*
 * Lists the accounts that go with a Moxel and holds back removal until its name is typed. The
 * caller supplies the name, the addresses and both callbacks, and decides when the sheet is shown;
 * nothing is removed here. Typed text and a failure flag are local state: a press on the continue
 * button either reports a match through `onContinue` or sets the flag, which marks the field until
 * the next edit.
 */
import {
  BottomSheet,
  BottomSheetHeader,
  Button,
  ButtonRow,
  CopyButton,
  FontFamily,
  Input,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { KeyringMoxelRemovalSelectorsIDs as ids } from '../testIds';

/** Warns that removing the Moxel also removes its accounts. The user must type the Moxel's name to continue. */
export function KeyringMoxelRemovalWarning({
  name,
  accounts,
  onContinue,
  onClose,
}: {
  name: string;
  /**
   * Each address is also the React key of its row, so the list must not hold duplicates.
   */
  accounts: string[];
  onContinue: () => void;
  onClose: () => void;
}) {
  const tw = useTailwind();
  const [typed, setTyped] = useState('');
  const [hasFailed, setHasFailed] = useState(false);
  // Compares only on a press, so the user sees no error while still typing. Outer spaces are
  // dropped from the typed text, but case counts: for the name "Foo", " Foo " passes and "foo"
  // sets the error. The button is disabled only for an empty field, so a lone space reaches this
  // check too.
  const tryOn = () => {
    if (typed.trim() === name) onContinue();
    else setHasFailed(true);
  };
  return (
    <BottomSheet onClose={onClose} accessibilityLabel={strings('moxels.remove_title', { name })} testID={ids.CONTAINER}>
      <BottomSheetHeader>{strings('moxels.remove_title', { name })}</BottomSheetHeader>
      <View style={tw('shrink gap-4 px-6')}>
        <Text color={TextColor.TextAlternative}>{strings('moxels.accounts_go')}</Text>
        <ScrollView style={{ maxHeight: 300 }} contentContainerStyle={tw('gap-2')}>
          {accounts.map((address) => (
            <KeyringAccountListItem key={address} address={address} />
          ))}
        </ScrollView>
        <LabeledField
          label={strings('moxels.type_name', { name })}
          error={hasFailed ? strings('moxels.name_differs') : undefined}
        >
          <Input
            value={typed}
            placeholder={name}
            isError={hasFailed}
            autoCapitalize="none"
            autoCorrect={false}
            accessibilityLabel={strings('moxels.type_name', { name })}
            onChangeText={(text) => {
              // Any edit clears the error, which then returns only if another press finds a
              // mismatch.
              setTyped(text);
              setHasFailed(false);
            }}
            testID={ids.INPUT}
          />
        </LabeledField>
        <ButtonRow>
          <Button size="lg" variant="secondary" isFullWidth onPress={onClose} testID={ids.CANCEL}>
            {strings('controls.cancel')}
          </Button>
          <Button size="lg" isDanger isFullWidth isDisabled={!typed} onPress={tryOn} testID={ids.CONTINUE}>
            {strings('moxels.continue')}
          </Button>
        </ButtonRow>
      </View>
    </BottomSheet>
  );
}

/**
 * Shows a shortened address, while the copy button is given the full one.
 */
export function KeyringAccountListItem({ address }: { address: string }) {
  const tw = useTailwind();
  return (
    <View
      testID={ids.ACCOUNT}
      style={tw('min-h-14 flex-row items-center justify-between rounded-xl border border-muted px-4')}
    >
      <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
        {renderShortAddress(address)}
      </Text>
      <CopyButton
        copyText={address}
        onCopy={(text) => ClipboardHelper.setString(text)}
        accessibilityLabel={strings('moxels.copy_address')}
        testID={ids.ACCOUNT_BUTTON}
      />
    </View>
  );
}
