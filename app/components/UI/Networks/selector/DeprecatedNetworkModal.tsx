/*
 * Draws a sheet with an explanation, a button that leads to the network selector and a link to a
 * help page. It changes no network itself; the choice is made in the selector, and going back is
 * left to the navigation.
 */
import { type BottomSheetRef, Button, Text, TextButton, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openHelpLink } from '~/util/openHelpLink';

/** Explains that a test network has been shut down, and offers to switch to another one. */
export function DeprecatedNetworkModal() {
  const navigation = useNavigation<NavigationReference>();
  const sheet = useRef<BottomSheetRef>(null);
  // The selector is a sheet too, so it is opened from the callback of the close call, not while
  // this one is still up.
  const choose = () => sheet.current?.onCloseBottomSheet(() => navigation.navigate(RouteNames.SHEET.NETWORK_SELECTOR));
  return (
    <TitledSheet
      ref={sheet}
      title={strings('networks.deprecated_title')}
      goBack={navigation.goBack}
      footer={
        <>
          <Button isFullWidth onPress={choose}>
            {strings('networks.deprecated_choose')}
          </Button>
          <TextButton twClassName="self-center" onPress={() => openHelpLink(HelpLinks.DEPRECATED_NETWORKS)}>
            {strings('networks.learn_more')}
          </TextButton>
        </>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('networks.deprecated_description')}</Text>
    </TitledSheet>
  );
}
