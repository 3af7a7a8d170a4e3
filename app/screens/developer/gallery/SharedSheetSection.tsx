/*
 * Lists actions that each open one of the app's shared sheets: an explanation, a result, a
 * question or a text to accept. The explanation goes through the tooltip hook, and the others are
 * reached by navigation. The question and the terms are prepared once at module load and reused on
 * each press.
 */
import { ActionListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { createModalConfirmationNavDetails } from '~/component-library/components/Modals/ModalConfirmation';
import { createModalMandatoryNavDetails } from '~/component-library/components/Modals/ModalMandatory';
import { useTooltipModal } from '~/component-library/hooks';
import { buildSettings } from '~/platform/build-settings';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/**
 * No handler for the answer is passed here, as the sample has no contact to remove.
 */
const QUESTION = createModalConfirmationNavDetails({
  title: 'Remove this contact?',
  description: 'You can add Maya Lindqvist again at any time.',
  confirmLabel: 'Remove',
  isDanger: true,
});
/**
 * The address of the text is read from the build settings when the module loads, so a later change
 * to them wouldn't reach this sheet.
 */
const TERMS = createModalMandatoryNavDetails({
  headerTitle: 'Terms of use',
  body: { source: 'WebView', uri: buildSettings.supportUrl },
  checkboxText: 'I have read the terms',
  buttonText: 'Accept',
  footerHelpText: 'Read them to their end first.',
  // Accepting stores nothing, so the sheet can be opened again and again.
  onAccept: () => undefined,
});

export function SharedSheetSection() {
  const navigation = useNavigation();
  const { openTooltipModal } = useTooltipModal();
  // Returns a press handler and doesn't navigate by itself. The rows call it while rendering, so
  // navigating directly here would open both sheets at once, before any press.
  const tell = (type: 'success' | 'error', title: string, description: string) => () =>
    navigateToSuccessErrorSheet(navigation, { type, title, description });
  return (
    <>
      <ActionListItem
        iconName="Info"
        label="Explanation"
        onPress={() => openTooltipModal('Network fee', 'It goes to those who run the network.', 'It can change.')}
      />
      <ActionListItem
        iconName="Confirmation"
        label="Success"
        onPress={tell('success', 'Saved', 'It is in your contacts.')}
      />
      <ActionListItem
        iconName="Error"
        label="Failure"
        onPress={tell('error', 'Not saved', 'Nothing has changed. Try again.')}
      />
      <ActionListItem iconName="Question" label="Question" onPress={() => navigateWithDetails(navigation, QUESTION)} />
      <ActionListItem iconName="Check" label="Text to accept" onPress={() => navigateWithDetails(navigation, TERMS)} />
    </>
  );
}
