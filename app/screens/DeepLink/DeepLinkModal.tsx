import { type BottomSheetRef, Button, Mark, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { setDeepLinkModalDisabled } from '~/actions/settings';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import {
  type DeepLinkAnswer,
  type DeepLinkModalParams,
  executeDeeplinkIntent,
  DeepLinkModalLinkType as Type,
} from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { PageNotFound } from './PageNotFound';
import { DeepLinkModalSelectorsIDs as ids } from './testIds';

const { WALLET, WALLET_VIEW } = RouteNames;

/** Says what a link opens before it is followed, or that it is invalid. */
export function DeepLinkModal() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const params = useParams<DeepLinkModalParams>();
  const { linkType, description, onClose } = params;
  const sheet = useRef<BottomSheetRef>(null);
  const answer = useRef<DeepLinkAnswer>(undefined);
  const [isSilenced, setIsSilenced] = useState(false);
  const leadsNowhere = linkType === Type.INVALID || linkType === Type.UNSUPPORTED;

  // A lock or the next link may replace this one before it is answered.
  useEffect(() => {
    answer.current = undefined;
    return () => onClose(answer.current);
  }, [onClose]);

  function close(given: DeepLinkAnswer, then?: () => void): void {
    answer.current ??= given;
    sheet.current?.onCloseBottomSheet(then);
  }

  function goOn(): void {
    close('accepted', () => {
      if (isSilenced) dispatch(setDeepLinkModalDisabled(true));
      if (leadsNowhere) openHome();
      params.onContinue?.();
    });
  }

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={strings(`deep_link_modal.${linkType}.title`)}
      goBack={() => {
        answer.current ??= 'rejected';
        goBack();
      }}
      footer={
        <>
          <Button isFullWidth testID={ids.CONTINUE_BUTTON} onPress={goOn}>
            {strings(leadsNowhere ? 'deep_link_modal.go_home' : 'deep_link_modal.continue')}
          </Button>
          <Button isFullWidth variant="secondary" testID={ids.NOT_NOW_BUTTON} onPress={() => close('rejected')}>
            {strings('deep_link_modal.not_now')}
          </Button>
        </>
      }
    >
      <View style={tw('items-start gap-4 pb-2')}>
        {linkType === Type.INVALID ? <PageNotFound /> : <Mark size={72} />}
        <Text color={TextColor.TextAlternative}>{description}</Text>
        {linkType === Type.INVALID && 'onOpenNembraStore' in params ? (
          <Text color={TextColor.TextAlternative}>
            <Text
              testID={ids.STORE_LINK}
              accessibilityRole="link"
              color={TextColor.PrimaryDefault}
              twClassName="underline"
              onPress={params.onOpenNembraStore}
            >
              {strings('deep_link_modal.invalid.update_to_store_link')}
            </Text>{' '}
            {strings('deep_link_modal.invalid.well_take_you_to_right_place')}
          </Text>
        ) : null}
        {linkType === Type.PRIVATE ? (
          <Checkbox
            testID={ids.DONT_ASK_AGAIN}
            label={strings('deep_link_modal.dont_ask_again')}
            isChecked={isSilenced}
            onPress={() => setIsSilenced(!isSilenced)}
            style={tw('w-full rounded-lg bg-muted px-4 py-3')}
          />
        ) : null}
      </View>
    </TitledSheet>
  );
}

function openHome(): void {
  const params = { screen: WALLET.TAB_STACK_FLOW, params: { screen: WALLET_VIEW } };
  void executeDeeplinkIntent({ target: { type: 'home-tab', routeName: WALLET.HOME, params } });
}
