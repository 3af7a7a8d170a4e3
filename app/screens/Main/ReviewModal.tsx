/*
 * Asks one question in a dialog and swaps it for a support offer when the answer is no.
 * `needsHelp` picks the texts and buttons together, and it only ever turns true, so the first
 * question returns only when the dialog is opened anew. Both links leave through `leaveFor`;
 * dismissing or closing just goes back.
 */
import { Button, ButtonRow, Dialog, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { HelpLinks, QX_PLAY_STORE_LINK } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';

/** Asks for an opinion of the app: satisfied users are sent to the store, the others to support. */
export function ReviewModal() {
  const { goBack } = useNavigation();
  const [needsHelp, setNeedsHelp] = useState(false);

  function leaveFor(url: string): void {
    // The dialog closes first: `goBack` acts on the current route, so after a link that opens a
    // screen it could close that screen instead.
    goBack();
    openHelpLink(url);
  }

  return (
    <Dialog
      title={strings(needsHelp ? 'review_prompt.help_question' : 'review_prompt.question')}
      description={strings(needsHelp ? 'review_prompt.help_description' : 'review_prompt.description')}
      onDismiss={goBack}
    >
      {needsHelp ? (
        <Button isFullWidth startIconName="Help" onPress={() => leaveFor(HelpLinks.SUPPORT)}>
          {strings('review_prompt.contact')}
        </Button>
      ) : (
        <ButtonRow>
          <Button isFullWidth variant="secondary" isDanger startIconName="Chat" onPress={() => setNeedsHelp(true)}>
            {strings('review_prompt.no')}
          </Button>
          <Button isFullWidth startIconName="Heart" onPress={() => leaveFor(QX_PLAY_STORE_LINK)}>
            {strings('review_prompt.yes')}
          </Button>
        </ButtonRow>
      )}
      <TextButton twClassName="self-center" onPress={goBack}>
        {strings('controls.close')}
      </TextButton>
    </Dialog>
  );
}
