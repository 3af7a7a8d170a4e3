/*
 * Shows a page above a checkbox and an accept button, which works only while the page is at its
 * end and the box is checked. `MandatoryPage` reports the reading position through `onEndChange`,
 * and this screen keeps it in state next to the checkbox. Accepting closes the screen and then
 * calls `onAccept` from the route's params.
 */
import { Box, Button, HelpText, Screen, TextColor, useWayOut } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { Checkbox } from '../../Form/Checkbox';
import { MandatoryPage } from './MandatoryPage';

export type ModalMandatoryParams = {
  headerTitle: string;
  body: { source: 'WebView'; uri: string };
  checkboxText: string;
  buttonText: string;
  footerHelpText?: string;
  onAccept: () => void;
  onRender?: () => void;
  /** True if the user can close it without accepting. */
  isClosable?: boolean;
  /**
   * If the object is given, it must name five IDs; only the one for the scroll arrow can be left
   * out.
   */
  testIDs?: Record<'CONTAINER' | 'WEBVIEW' | 'CHECKBOX' | 'ACCEPT_BUTTON' | 'CLOSE_BUTTON', string> & {
    SCROLL_ARROW_BUTTON?: string;
  };
};

export const createModalMandatoryNavDetails = (params: ModalMandatoryParams) =>
  createNavigationDetails(RouteNames.MODAL.ROOT_MODAL_FLOW, RouteNames.MODAL.MODAL_MANDATORY)(params);

/** A text that the user must read to its end and accept. Unless it is closable, the back button does not leave it. */
export function ModalMandatory() {
  const navigation = useNavigation();
  const { headerTitle, body, checkboxText, buttonText, footerHelpText, onAccept, onRender, isClosable, testIDs } =
    useParams<ModalMandatoryParams>();
  // This can become false again, for instance when the user scrolls back up or the page fails to
  // load, and the button is then disabled once more.
  const [isAtEnd, setIsAtEnd] = useState(false);
  const [isChecked, setIsChecked] = useState(false);
  // A ref, so that a second press before the next render does not accept twice.
  const isAccepted = useRef(false);
  // Undefined means that there is no way out. The back handling and the header's close button
  // share this value, so they cannot disagree.
  const close = isClosable ? () => goBackIfFocused(navigation) : undefined;
  useWayOut({ isOpen: true, onLeave: close });

  // The effect event reads the current `onRender` without being a dependency, so the effect below
  // can run on mount alone and not after each new callback.
  const reportShown = useEffectEvent(() => onRender?.());
  useEffect(() => {
    reportShown();
  }, []);

  const accept = () => {
    if (isAccepted.current) return;
    isAccepted.current = true;
    // Closing comes first, so that `onAccept` can open another screen.
    goBackIfFocused(navigation);
    onAccept();
  };

  return (
    <Screen
      testID={testIDs?.CONTAINER}
      title={headerTitle}
      onClose={close}
      closeButtonProps={{ testID: testIDs?.CLOSE_BUTTON }}
      isScrollable={false}
      footer={
        <>
          <Checkbox
            label={checkboxText}
            isChecked={isChecked}
            onPress={() => setIsChecked(!isChecked)}
            testID={testIDs?.CHECKBOX}
          />
          <Button
            isFullWidth
            isDisabled={!isAtEnd || !isChecked}
            onPress={accept}
            twClassName="mt-2"
            testID={testIDs?.ACCEPT_BUTTON}
          >
            {buttonText}
          </Button>
          {footerHelpText ? (
            <HelpText color={TextColor.TextAlternative} twClassName="text-center">
              {footerHelpText}
            </HelpText>
          ) : null}
        </>
      }
    >
      <Box twClassName="flex-1" testID={testIDs?.WEBVIEW}>
        <MandatoryPage url={body.uri} onEndChange={setIsAtEnd} scrollArrowTestID={testIDs?.SCROLL_ARROW_BUTTON} />
      </Box>
    </Screen>
  );
}
