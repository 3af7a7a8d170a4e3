import { Button, Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { copyAddress } from '~/screens/Accounts';
import { selectContacts } from '~/selectors/addressBookController';
import { showAlert } from '~/util/alert';
import { ContactsViewSelectorIDs as ids } from '../testIds';
import { ContactAddressList } from './ContactAddressList';

export function Contacts() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const [search, setSearch] = useState('');
  const isEmpty = useSelector(selectContacts).length === 0;

  return (
    <Screen
      testID={ids.CONTAINER}
      onBack={goBack}
      backButtonProps={{ testID: ids.HEADER_BACK_BUTTON }}
      footer={
        <Button
          isFullWidth
          testID={ids.ADD_BUTTON}
          variant={isEmpty ? 'primary' : 'secondary'}
          onPress={() => navigate(RouteNames.SETTINGS.CONTACT_FORM, { mode: 'add' })}
        >
          {strings('address_book.add_contact')}
        </Button>
      }
    >
      <PageTitle
        titleTestID={ids.HEADER}
        title={strings('app_settings.contacts_title')}
        description={isEmpty ? strings('address_book.empty') : undefined}
      />
      {isEmpty ? null : (
        <>
          <SearchTextField
            value={search}
            onChangeText={setSearch}
            placeholder={strings('multichain_accounts.search')}
          />
          <ContactAddressList
            addressBookOnly
            inputSearch={search}
            onAccountPress={(address, chainId) =>
              navigate(RouteNames.SETTINGS.CONTACT_FORM, { mode: 'edit', address, chainId })
            }
            onAccountLongPress={copyAddress}
            onIconPress={() =>
              showAlert({
                title: strings('address_book.ambiguous_title'),
                message: strings('address_book.ambiguous_description'),
              })
            }
          />
        </>
      )}
    </Screen>
  );
}
