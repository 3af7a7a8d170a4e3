import { type BottomSheetRef, Button, ButtonRow, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { trackEvent } from '~/core/Ramps';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useRampNavigation } from '../flowNavigation';
import { useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { TOKEN_NOT_AVAILABLE_MODAL_TEST_IDS as ids } from '../testIds';

const { HOME_TABS, RAMP, WALLET } = RouteNames;

/** Says that the selected provider does not sell the token, and offers to change either. */
export function TokenNotAvailableModal() {
  const { goBack, navigate } = useRampNavigation();
  const { assetId, origin } = useParams<{ assetId: string; origin?: string }>();
  const { selectedProvider: provider } = useRampsProviders();
  const { tokens } = useRampsTokens();
  const sheet = useRef<BottomSheetRef>(null);
  const names = {
    provider: provider?.name ?? '',
    symbol: tokens?.allTokens.find((token) => token.assetId === assetId)?.symbol ?? '',
  };

  const openHome = () => navigate(HOME_TABS, { screen: WALLET.HOME }, { pop: true });
  const openTokens = () =>
    navigate(
      RAMP.TOKEN_SELECTION,
      { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.TOKEN_LIST, pop: true } } as object,
      { pop: true },
    );

  const changeToken = () => {
    track('RAMPS_CHANGE_TOKEN_BUTTON_CLICKED', 'Token Unavailable Modal');
    sheet.current?.onCloseBottomSheet(() => {
      if (origin === 'tokenInfo') navigate(WALLET.TOKENS_FULL_VIEW, undefined, { pop: true });
      else if (origin === 'homeTokenList') openHome();
      else openTokens();
    });
  };
  const changeProvider = () => {
    track('RAMPS_CHANGE_PROVIDER_BUTTON_CLICKED', 'Amount Input');
    sheet.current?.onCloseBottomSheet(() =>
      navigate(RAMP.MODALS.ID, { screen: RAMP.MODALS.PROVIDER_SELECTION, params: { assetId, skipQuotes: true } }),
    );
  };
  const track = (event: Parameters<typeof trackEvent>[0], location: string) =>
    trackEvent(event, { current_provider: provider?.name, location, ramp_type: 'UNIFIED_BUY_2' });

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.MODAL}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      title={strings('fiat_on_ramp.token_unavailable.title', names)}
      goBack={goBack}
      onClose={(hasCallback) => {
        if (hasCallback) return;
        if (origin === 'tokenInfo') goBack();
        else if (origin === 'homeTokenList') openHome();
        else openTokens();
      }}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" testID={ids.CHANGE_TOKEN_BUTTON} onPress={changeToken}>
            {strings('fiat_on_ramp.token_unavailable.change_token')}
          </Button>
          <Button isFullWidth testID={ids.CHANGE_PROVIDER_BUTTON} onPress={changeProvider}>
            {strings('fiat_on_ramp.change_provider')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('fiat_on_ramp.token_unavailable.description', names)}</Text>
    </TitledSheet>
  );
}
