import { Button, HelpText, Screen, TextColor, useWayOut } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import Checkbox from '../../Form/Checkbox';
import { MandatoryPage } from './MandatoryPage';

export type ModalMandatoryParams = {
  headerTitle: string;
  body: { source: 'WebView'; uri: string };
  checkboxText: string;
  buttonText: string;
  footerHelpText?: string;
  onAccept: () => void;
  onRender?: () => void;
};

export const createModalMandatoryNavDetails = (params: ModalMandatoryParams) =>
  createNavigationDetails(RouteNames.MODAL.ROOT_MODAL_FLOW, RouteNames.MODAL.MODAL_MANDATORY)(params);

/** A text that has to be read to its end and accepted: Back does not lead past it. */
export default function ModalMandatory() {
  const navigation = useNavigation();
  const { headerTitle, body, checkboxText, buttonText, footerHelpText, onAccept, onRender } =
    useParams<ModalMandatoryParams>();
  const [isAtEnd, setIsAtEnd] = useState(false);
  const [isChecked, setIsChecked] = useState(false);
  const isAccepted = useRef(false);
  useWayOut({ isOpen: true, onLeave: undefined });

  const reportShown = useEffectEvent(() => onRender?.());
  useEffect(() => {
    reportShown();
  }, []);

  const accept = () => {
    if (isAccepted.current) return;
    isAccepted.current = true;
    goBackIfFocused(navigation);
    onAccept();
  };

  return (
    <Screen
      title={headerTitle}
      isScrollable={false}
      footer={
        <>
          <Checkbox label={checkboxText} isChecked={isChecked} onPress={() => setIsChecked(!isChecked)} />
          <Button isFullWidth isDisabled={!isAtEnd || !isChecked} onPress={accept} twClassName="mt-2">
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
      <MandatoryPage url={body.uri} onEndChange={setIsAtEnd} />
    </Screen>
  );
}
