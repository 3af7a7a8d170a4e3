import type { AddressBookEntry } from '@nembra/address-book-controller';
import { AvatarNetwork, Button, Dialog, HelpText, Input, Screen, TextButton, useTailwind } from '@nembra/design-system';
import { areAddressesEqual } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NetworkListBottomSheet } from '~/components/UI/Networks';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ContactFormParams } from '~/navigation/routes';
import { selectContacts } from '~/selectors/addressBookController';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { getNetworkImageSource } from '~/util/networks';
import { AddContactViewSelectorsIDs as ids } from '../testIds';
import { AddressField } from './AddressField';
import { useAddressCheck } from './useAddressCheck';

/** Adds a contact, or shows one for editing or deleting. */
export function ContactForm() {
  const tw = useTailwind();
  const { goBack } = useNavigation<NavigationReference>();
  const params = useParams<ContactFormParams>();
  const isNew = params.mode !== 'edit';
  const contacts = useSelector(selectContacts);
  const selectedChainId = useSelector(selectEvmChainId);
  const networks = Object.values(useSelector(selectEvmNetworkConfigurationsByChainId));
  const [original] = useState(() => (isNew ? undefined : findContact(contacts, params)));
  const opened = {
    name: original?.name ?? '',
    address: params.address ?? '',
    memo: original?.memo ?? '',
    chainId: original?.chainId ?? params.chainId ?? selectedChainId,
  };
  const [form, setForm] = useState(opened);
  const [isEditable, setIsEditable] = useState(isNew);
  const [open, setOpen] = useState<'networks' | 'delete'>();
  const [hasFailed, setHasFailed] = useState(false);
  const check = useAddressCheck(isEditable ? form.address : '', form.chainId, original);
  const name = form.name.trim();
  const networkName =
    networks.find(({ chainId }) => chainId === form.chainId)?.name ?? strings('network_information.unknown_network');
  const change = (changes: Partial<typeof form>) => setForm((present) => ({ ...present, ...changes }));
  const close = () => setOpen(undefined);

  function write(work: () => void): void {
    // Close at once, or a second press on the dialog would go back twice.
    close();
    try {
      work();
      // While the screen closes, the saved contact would be reported as its own duplicate.
      setIsEditable(false);
      goBack();
    } catch (error) {
      AppLogger.error(error, 'The address book could not be changed');
      setHasFailed(true);
    }
  }

  function saveContact(): void {
    const { AddressBookController } = EngineHolder.context;
    const address = check.readyAddress;
    if (!name || !address) return;
    // Synced contacts ignore upper and lower case: deleting the old spelling would delete the new one too.
    const isSame = original?.chainId === form.chainId && areAddressesEqual(original?.address, address);
    // Delete the old entry only after the new one is saved.
    AddressBookController.set((isSame && original?.address) || address, name, form.chainId, form.memo.trim());
    if (original && !isSame) AddressBookController.delete(original.chainId, original.address);
  }

  function deleteContact(): void {
    if (!original) return;
    EngineHolder.context.AddressBookController.delete(original.chainId, original.address);
    params.onDelete?.();
  }

  function toggleEditing(): void {
    setForm(opened);
    setIsEditable(!isEditable);
  }

  const editTitle = isEditable ? strings('address_book.edit_contact') : opened.name || strings('address_book.contact');
  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        onBack={goBack}
        headerEndAccessory={
          isNew ? undefined : (
            <TextButton testID={ids.EDIT_BUTTON} onPress={toggleEditing}>
              {strings(isEditable ? 'address_book.cancel' : 'address_book.edit')}
            </TextButton>
          )
        }
        footer={
          <>
            {hasFailed ? <HelpText severity="danger">{strings('address_book.change_failed')}</HelpText> : null}
            {isEditable || isNew ? (
              <Button
                isFullWidth
                testID={ids.ADD_BUTTON}
                isDisabled={!name || !check.readyAddress}
                onPress={() => write(saveContact)}
              >
                {strings('address_book.save')}
              </Button>
            ) : null}
            {original && !isEditable ? (
              <Button
                isFullWidth
                testID={ids.DELETE_BUTTON}
                variant="secondary"
                isDanger
                onPress={() => setOpen('delete')}
              >
                {strings('address_book.delete')}
              </Button>
            ) : null}
          </>
        }
      >
        <PageTitle title={isNew ? strings('address_book.add_contact') : editTitle} />
        <View style={tw('gap-5')}>
          <LabeledField label={strings('address_book.name')}>
            <Input
              testID={ids.NAME_INPUT}
              accessibilityLabel={strings('address_book.name')}
              autoCapitalize="words"
              isReadOnly={!isEditable}
              value={form.name}
              onChangeText={(text) => change({ name: text })}
            />
          </LabeledField>
          <AddressField
            value={form.address}
            check={check}
            isEditable={isEditable}
            onChange={(address) => change({ address })}
          />
          <LabeledField label={strings('address_book.network')}>
            <FieldButton
              testID={ids.NETWORK_INPUT}
              label={strings('address_book.network')}
              value={networkName}
              startAccessory={<AvatarNetwork size="sm" name={networkName} src={getNetworkImageSource(form)} />}
              isDisabled={!isEditable}
              onPress={() => setOpen('networks')}
            />
          </LabeledField>
          {isEditable || isNew || form.memo ? (
            <LabeledField label={strings('address_book.memo')}>
              <Input
                testID={ids.MEMO_INPUT}
                accessibilityLabel={strings('address_book.memo')}
                multiline
                isReadOnly={!isEditable}
                value={form.memo}
                onChangeText={(memo) => change({ memo })}
              />
            </LabeledField>
          ) : null}
        </View>
      </Screen>
      {open === 'networks' ? (
        <NetworkListBottomSheet
          networks={networks}
          selectedChainId={form.chainId}
          onSelect={(chainId) => change({ chainId })}
          onClose={close}
        />
      ) : null}
      {open === 'delete' ? (
        <Dialog
          title={strings('address_book.delete_title', { name: opened.name || opened.address })}
          description={strings('address_book.delete_description')}
          onDismiss={close}
        >
          <View style={tw('gap-3')}>
            <Button
              isFullWidth
              testID={ids.DELETE_CONFIRM_ACTION_SHEET_OPTION}
              isDanger
              onPress={() => write(deleteContact)}
            >
              {strings('address_book.delete')}
            </Button>
            <Button isFullWidth variant="secondary" onPress={close}>
              {strings('address_book.cancel')}
            </Button>
          </View>
        </Dialog>
      ) : null}
    </View>
  );
}

function findContact(contacts: readonly AddressBookEntry[], { address, chainId }: ContactFormParams) {
  return contacts.find((contact) => contact.address === address && (!chainId || contact.chainId === chainId));
}
