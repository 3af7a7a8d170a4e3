import { ActionListItem, type BottomSheetRef } from '@nembra/design-system';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectIsSignedInToNativeProvider } from '~/selectors/rampsController';
import { useRampNavigation } from '../flowNavigation';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { signOutOfNativeProvider } from '../native/signIn';
import { openProviderPage } from '../openProviderPage';
import { getProviderSupportUrl } from '../providerLinks';

const { RAMP } = RouteNames;

/** The purchase's menu, with the region, the orders and support. */
export function SettingsModal() {
  const { goBack, navigate } = useRampNavigation();
  const { userRegion } = useRampsUserRegion();
  const { selectedProvider: provider } = useRampsProviders();
  const isSignedIn = useSelector(selectIsSignedInToNativeProvider);
  const sheet = useRef<BottomSheetRef>(null);
  const close = (then: () => void) => () => sheet.current?.onCloseBottomSheet(then);
  const supportUrl = getProviderSupportUrl(provider);
  return (
    <TitledSheet ref={sheet} title={strings('fiat_on_ramp.settings')} goBack={goBack}>
      <ActionListItem
        iconName="Activity"
        label={strings('fiat_on_ramp.orders')}
        onPress={close(() => navigate(RAMP.ORDERS_LIST))}
      />
      <ActionListItem
        iconName="Location"
        label={strings('fiat_on_ramp.region')}
        description={userRegion?.state?.name ?? userRegion?.country.name}
        onPress={close(() => navigate(RAMP.TOKEN_SELECTION_ROOT, { screen: RAMP.REGION_SELECTOR }))}
      />
      {provider && supportUrl ? (
        <ActionListItem
          iconName="Help"
          label={strings('fiat_on_ramp.contact_support', { provider: provider.name })}
          onPress={close(() => void openProviderPage(supportUrl, provider.name))}
        />
      ) : null}
      {isSignedIn ? (
        <ActionListItem
          iconName="Disconnect"
          label={strings('fiat_on_ramp.sign_out')}
          onPress={close(() => void signOutOfNativeProvider())}
        />
      ) : null}
    </TitledSheet>
  );
}
