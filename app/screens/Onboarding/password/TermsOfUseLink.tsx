import { TextButton, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { createModalMandatoryNavDetails } from '~/component-library/components/Modals/ModalMandatory';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { AppLogger } from '~/util/logger';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { TermsOfUseModalSelectorsIDs } from '../testIds';

const KEY = StorageKeyNames.TERMS_ACCEPTED_AT;

/**
 * Offers the terms for reading and accepting. They are optional, because they are a web page, and a wallet must be
 * restorable offline.
 */
export function TermsOfUseLink({ isDisabled }: { isDisabled: boolean }) {
  const navigation = useNavigation<NavigationReference>();
  const [isAccepted, setIsAccepted] = useState(() => Boolean(KeyValueStorage.getItemSync(KEY)));

  const accept = () =>
    KeyValueStorage.setItem(KEY, new Date().toISOString()).then(
      () => setIsAccepted(true),
      (error) => AppLogger.error(error, 'The acceptance of the terms could not be stored'),
    );
  const modal = createModalMandatoryNavDetails({
    headerTitle: strings('choose_password.terms'),
    body: { source: 'WebView', uri: HelpLinks.TERMS_OF_USE },
    checkboxText: strings('choose_password.terms_agreement'),
    buttonText: strings('choose_password.terms_accept'),
    onAccept: accept,
    isClosable: true,
    testIDs: TermsOfUseModalSelectorsIDs,
  });

  return (
    <TextButton
      textProps={{ variant: TextVariant.BodySm }}
      isDisabled={isDisabled}
      onPress={() => (isAccepted ? openHelpLink(HelpLinks.TERMS_OF_USE) : navigateWithDetails(navigation, modal))}
    >
      {strings(isAccepted ? 'choose_password.terms_accepted' : 'choose_password.terms')}
    </TextButton>
  );
}
